#include "client/reactions/dialog_reactions.h"

#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "engine/game/game.h"
#include "engine/messages/game_events.h"

namespace Qor::Client {

using namespace Engine;

// The rules ask as soon as the last monster has fallen for them; the player still sees the blow.
static bool IsAboutCompanion(const InfoEvent& event) {
    return event.NotificationId == NotificationDataId("Friends.Invite") || event.NotificationId == NotificationDataId("Friends.Full");
}
static Routine AskAboutCompanion(ClientHandler& hub, InfoEvent event) {
    while (hub.IsInBattle()) co_yield Nothing;
    auto& tutorial = *hub.MetaClient->TutorialClient;
    const TutorialSlideDataId explanation("FriendInvite");
    if (event.NotificationId == NotificationDataId("Friends.Invite")) tutorial.OpenSlide(explanation);
    while (tutorial.CurrentTutorialSlideId() == explanation) co_yield Nothing;
    if (!hub.MetaClient->Dialogs->ShowInfo(event))                          // the server may not know it, but the result waits for an answer
        hub.Game.Events().Post(std::make_shared<FriendInviteSentEvent>());
}

void DialogReactions::HandleEvent(const InfoEvent& event) {
    if (hub.MetaClient && IsAboutCompanion(event)) hub.Start("Ask about the companion", AskAboutCompanion(hub, event));
    else if (hub.MetaClient) hub.MetaClient->Dialogs->ShowInfo(event);
    else hub.NotificationHandler->Send(event.NotificationId, {.Variables = event.DescriptionVariables, .Calls = event.Calls,
                                                              .AllowCancel = event.AllowCancel});
}

}
