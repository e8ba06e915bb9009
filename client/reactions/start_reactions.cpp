/*
 * Takes the client from the first progress bar to the first screen. GameStartedEvent hands the
 * StartGame routine to the event pump; it builds the screens, then MetaClient and its controllers,
 * initializes each screen and waits for GameStartedResponseEvent. Only then does it set IsRunning
 * and open the screen that fits the tutorial stage. The order matters, because the later steps use
 * hub.MetaClient and the screens without checking that they exist.
 */
#include "client/reactions/start_reactions.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/developer_options.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/deep_link.h"
#include "client/shell/event_pump.h"
#include "client/shell/loading_bar.h"
#include "client/shell/local_notifications.h"
#include "client/shell/remote_notifications.h"
#include "client/shell/social_wrapper.h"
#include "client/shell/ui_screen.h"
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/options/account_engine.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Engine;

void StartReactions::HandleEvent(const AssetDownloadProgressEvent& event) { hub.LoadingBar->Show("Downloading content", event.Progress); }
void StartReactions::HandleEvent(const AssetPreloadProgressEvent& event) { hub.LoadingBar->Show("Loading assets", event.Progress); }
void StartReactions::HandleEvent(const RetryConnectionEvent&) { hub.RetryConnection(); }
void StartReactions::HandleEvent(const GameStartedEvent& event) {
    ClientLog.Debug("GameStart: {0}", event.ToString());
    hub.IdentifyPlayer(event.PlayerId.StringValue(), event.PlayerName);
    hub.EventPump->RunAfter("StartGame", StartGame(event.TutorialStage));
}

Routine StartReactions::StartGame(TutorialStage stage) {
    // Signing in is started but not awaited, so the answer may come at any point of the start or
    // after it. The callback therefore tests its reference to the hub first.
    hub.World.The<SocialWrapper>().Authenticate(true, [hub = Platform::Ref(hub)](bool success, const auto& id, const auto& name) {
        if (hub) hub->OnAuthenticateComplete(success, id, name);
    });
    hub.TrackSession(false);
    if (stage != TutorialStage::Finished) hub.LoadingBar->Message("Initializing Intro");
    hub.LoadingBar->Message("Initializing Screens");
    co_await hub.ScreenHandler->MakeScreens();
    hub.MetaClient = std::make_unique<MetaClient>(hub);
    co_await hub.MetaClient->MakeControllers();
    // Goes through the members of the enum, so a new ScreenType is initialized without a change
    // here, but needs a screen behind it. None is skipped because it stands for no screen.
    for (auto& [name, value] : MembersOf<ScreenType>())
        if (ScreenType(value) != ScreenType::None) co_await hub.ScreenHandler->Screen(ScreenType(value)).Initialize();

    hub.LoadingBar->Message("Getting feeds and guild state...");
    auto wait = hub.ActionBlocker->Block();
    co_await hub.EventPump->WaitFor<GameStartedResponseEvent>();
    // Lets go of the block as soon as the response is in; otherwise it would last until the
    // routine ends.
    wait = {};
    hub.EventPump->SortPostponed();
    // ScreenCallbacks::IsRunning reports this flag to the engine, so it turns true only when
    // controllers, screens and the response are there.
    hub.IsRunning = true;

    hub.LoadingBar->UpdateMessage("{1:P0}", "Refreshing Player Stats...", 1);
    // Gives up the turn so that the message can be seen before the refresh runs.
    co_yield Nothing;
    hub.RefreshPlayerStats();
    hub.LocalNotifications->UpdateAll();
    hub.World.The<RemoteNotifications>().Initialize();
    co_yield Nothing;
    OpenFirstScreen(stage);
    FollowReferer(hub);
    while (hub.ScreenHandler->ScreenChangeInProgress()) co_yield Nothing;
    // Waits for the loop above, so that a test doesn't start in the middle of a screen change.
    hub.MetaClient->DeveloperOptions->RunTest(ConfigurationOverride::Instance().RunTestOnGameStart);
}

void StartReactions::OpenFirstScreen(TutorialStage stage) {
    auto& screens = *hub.ScreenHandler;
    auto& meta = *hub.MetaClient;
    auto& tutorial = *meta.TutorialClient;
    // The call is added before the screen change; added afterwards, it could miss the moment the
    // screen is enabled. It may run after this method has returned, so the lambdas below must use
    // nothing but tutorial and screens, which refer to objects that outlive the method. Capturing
    // stage or another local by reference would leave them dangling.
    auto openWith = [&](ScreenType screen, std::function<void()> call) {
        screens.Screen(screen).EnabledOnce.Add(std::move(call));
        screens.GoToScreen(screen);
    };
    tutorial.CheckRankDependentUnlocks();
    if (stage != TutorialStage::Intro && stage != TutorialStage::TutorialDungeon) hub.PlayMenuMusic();           // these have their own
    switch (stage) {
        case TutorialStage::Intro: screens.GoToScreen(ScreenType::Intro); break;
        case TutorialStage::PlayerCreation:
            openWith(ScreenType::MainMenuNavigation, [&] {
                auto createPlayer = [&screens] { screens.GoToScreen(ScreenType::PlayerCreation, {.Force = true, .Instant = true}); };
                // Player creation is reached either way: the slide gets createPlayer to go on
                // with, and if no slide opens it is called directly.
                if (!tutorial.OpenSlide(TutorialSlideDataId("Name"), {}, {createPlayer})) createPlayer();
            });
            break;
        case TutorialStage::InitialHeroSelection:
            openWith(ScreenType::InitialHeroSelection, [&] { tutorial.OpenSlide(TutorialSlideDataId("storyslide3")); });
            break;
        case TutorialStage::TutorialDungeon: break;                         // the rules lead there
        case TutorialStage::FirstDungeon:
            meta.HeroCollection->GoToHeroCollection();
            break;
        case TutorialStage::SecondDungeon:
            openWith(ScreenType::MainMenuNavigation, [&] {
                if (tutorial.IsMapNext()) tutorial.OpenSlide(TutorialSlideDataId("Map1"));
            });
            break;
        // Finished has no case of its own and ends here, as does any other stage not listed.
        default: OpenMainMenu();
    }
}

void StartReactions::OpenMainMenu() {
    auto& tutorial = *hub.MetaClient->TutorialClient;
    auto& metagame = hub.Game.Metagame();
    int32_t completed = metagame.DungeonEngine->GetCompletedDungeonsCount();
    TutorialSlideDataId scrolls("Scrolls");
    // Empty slots are ruled out first, so GetChest is asked only about slots that hold a chest.
    bool isToldByChest = std::ranges::any_of(hub.Game.Player().TimerChests(), [&](auto& chest) {       // when that has been opened
        return !chest.IsEmpty() && metagame.InventoryEngine->GetChest(chest).ChestData.PostOpenTutorialId == scrolls;
    });
    // The count and the chest check are copied as they stand now, since the call may run after
    // this method has returned. With 0 completed dungeons nothing opens. With 1 the training is
    // tried, but never the scrolls. With 2 the scrolls follow if no training opened and no chest
    // is going to tell of them.
    hub.ScreenHandler->Screen(ScreenType::MainMenuNavigation).EnabledOnce.Add([=, &tutorial] {
        if (completed > 0 && tutorial.OpenFirstTraining()) return;
        if (completed > 1 && !isToldByChest) tutorial.OpenMainMenuSlide(scrolls);
    });
    hub.ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation);
}

}
