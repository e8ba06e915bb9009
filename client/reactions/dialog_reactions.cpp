#include "client/reactions/dialog_reactions.h"

#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "engine/foundation/game_events.h"

namespace Qor::Client {

using namespace Engine;

void DialogReactions::HandleEvent(const InfoEvent& event) {
    if (hub.MetaClient) hub.MetaClient->Dialogs->ShowInfo(event);
    else hub.NotificationHandler->Send(event.NotificationId, {.Variables = event.DescriptionVariables, .Calls = event.Calls});
}

}
