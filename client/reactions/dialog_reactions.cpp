#include "client/reactions/dialog_reactions.h"

#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "engine/foundation/game_events.h"

namespace Qor::Client {

using namespace Engine;

void DialogReactions::HandleEvent(const InfoEvent& event) {
    Showing showing;
    showing.Variables = event.DescriptionVariables;
    showing.Calls = event.Calls;
    showing.Texts = event.AdditionalDescriptions;
    showing.HeroId = event.HeroId;
    showing.HeroIds = event.HeroIds;
    hub.NotificationHandler->Send(event.NotificationId, std::move(showing));
}

}
