#include "client/reactions/start_reactions.h"

#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "client/shell/loading_bar.h"
#include "client/shell/local_notifications.h"
#include "client/shell/remote_notifications.h"
#include "client/shell/social_wrapper.h"
#include "client/shell/ui_screen.h"
#include "engine/foundation/game_events.h"

namespace Qor::Client {

using namespace Engine;

void StartReactions::HandleEvent(const AssetDownloadProgressEvent& event) { hub.LoadingBar->Show("Downloading content", event.Progress); }
void StartReactions::HandleEvent(const AssetPreloadProgressEvent& event) { hub.LoadingBar->Show("Loading assets", event.Progress); }
void StartReactions::HandleEvent(const RetryConnectionEvent&) { hub.RetryConnection(); }
void StartReactions::HandleEvent(const GameStartedEvent& event) { hub.EventPump->RunAfter("StartGame", StartGame(event.TutorialStage)); }

Routine StartReactions::StartGame(TutorialStage stage) {
    hub.World.The<SocialWrapper>().Authenticate(true, [hub = Platform::Ref(hub)](bool success, const auto& id, const auto& name) {
        if (hub) hub->OnAuthenticateComplete(success, id, name);
    });
    hub.TrackSession(false);
    hub.LoadingBar->Message("Initializing Screens");
    co_await hub.ScreenHandler->MakeScreens();
    hub.MetaClient = std::make_unique<MetaClient>(hub);
    co_await hub.MetaClient->MakeControllers();
    for (auto& [name, value] : MembersOf<ScreenType>())
        if (ScreenType(value) != ScreenType::None) co_await hub.ScreenHandler->Screen(ScreenType(value)).Initialize();

    hub.LoadingBar->Message("Getting feeds and guild state...");
    co_await hub.EventPump->WaitFor<GameStartedResponseEvent>();
    hub.EventPump->SortPostponed();
    hub.IsRunning = true;

    hub.LoadingBar->Message("Refreshing Player Stats...");
    co_yield Nothing;
    hub.RefreshPlayerStats();
    hub.LocalNotifications->UpdateAll();
    hub.World.The<RemoteNotifications>().Initialize();
    co_yield Nothing;
    OpenFirstScreen(stage);
    while (hub.ScreenHandler->ScreenChangeInProgress()) co_yield Nothing;
}

void StartReactions::OpenFirstScreen(TutorialStage stage) {
    (void)stage;                                                            // the tutorial's own first screens are still to come
    hub.ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation);
    hub.PlayMenuMusic();
}

}
