/*
 * Joins one running game to the interface that shows it in a world. The constructor makes the
 * interface and its helpers and starts two routines: PumpEvents runs EventPump, which polls the
 * game and hands events to the reactions and to the battle, and MainLoop does the work of each
 * frame. The two treat failures differently: the first ends and keeps the exception for
 * ThrowFailure, the second logs it and goes on. Requests to refresh the player set a flag, which
 * MainLoop answers once a frame. The destructor stops the routines before it takes down what they
 * use.
 */
#include "client/shell/client_handler.h"

#include "client/battle/battle_client.h"
#include "client/battle/battle_hero.h"
#include "client/battle/field_rewards.h"
#include "client/reactions/chest_reactions.h"
#include "client/reactions/dialog_reactions.h"
#include "client/reactions/dungeon_reactions.h"
#include "client/reactions/guild_reactions.h"
#include "client/reactions/hero_reactions.h"
#include "client/reactions/navigation_reactions.h"
#include "client/reactions/player_reactions.h"
#include "client/reactions/pvp_reactions.h"
#include "client/reactions/quest_reactions.h"
#include "client/reactions/rune_reactions.h"
#include "client/reactions/shop_reactions.h"
#include "client/reactions/start_reactions.h"
#include "client/reactions/unlock_reactions.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_signals.h"
#include "client/shell/event_pump.h"
#include "client/shell/loading_bar.h"
#include "client/shell/local_notifications.h"
#include "client/shell/menu_mix.h"
#include "client/shell/notification_handler.h"
#include "client/shell/power_manager.h"
#include "client/shell/react.h"
#include "client/shell/social_wrapper.h"
#include "client/shell/ui_screen.h"
#include "client/visuals/effect_handler.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/options/account_engine.h"
#include "platform/content/content.h"
#include "platform/ui/input.h"

#include <tuple>

namespace Qor::Client {

using namespace Engine;

struct ClientHandler::Reactions {
    explicit Reactions(ClientHandler& hub) : All(StartReactions(hub), DialogReactions(hub), PlayerReactions(hub), GuildReactions(hub),
                                                 NavigationReactions(hub), PvPReactions(hub), DungeonReactions(hub), ShopReactions(hub),
                                                 HeroReactions(hub), RuneReactions(hub), ChestReactions(hub), QuestReactions(hub),
                                                 UnlockReactions(hub)) {}
    std::tuple<StartReactions, DialogReactions, PlayerReactions, GuildReactions, NavigationReactions, PvPReactions, DungeonReactions,
               ShopReactions, HeroReactions, RuneReactions, ChestReactions, QuestReactions, UnlockReactions> All;

    bool Handle(const GameEvent& event) {                                   // false when nobody reacts
        // A single bar is used because || would stop at the first group that reacts; here each one
        // sees the event. The order in which the groups are asked is not fixed by the language, so
        // none may rely on another.
        return std::apply([&](auto&... each) { return (int(React(each, event)) | ...) != 0; }, All);
    }
};

// Where the components of a world find the client that it shows.
struct ShownClient {
    explicit ShownClient(Platform::World&) {}
    // Null before a ClientHandler is built and after it is gone, so whoever asks through Of has to
    // check.
    ClientHandler* Hub = nullptr;
};

ClientHandler* ClientHandler::Of(Platform::World& world) { return world.The<ShownClient>().Hub; }

// The helpers receive this object while it is still being built. Members are initialized in the
// order of their declaration in the class, whatever the order here, so a helper's constructor can
// use only those declared before it.
ClientHandler::ClientHandler(HubNeeds needs)
    : World(needs.World), Game(needs.Game), Preferences(needs.Preferences), Network(needs.Network),
      UI(World.The<Platform::Content>().Make("Client/Interface", World.Root)), DialogCanvas(*UI.Search("Notifications")),
      UrgentCanvas(*UI.Search("UrgentNotifications")),
      EventPump(std::make_unique<Client::EventPump>(Client::EventPump::Ends{
          .Poll = [this] { return Game.PollEvent(); },
          .React = [this](auto& event) { Handle(*event); },
          .Finish = [this](auto& event) { ShowInBattle(event); }})),
      BackKeys(std::make_unique<Client::BackKeys>(*this)), ActionBlocker(std::make_unique<Client::ActionBlocker>(*UI.Search("ActionBlocker"))),
      ScreenHandler(std::make_unique<Client::ScreenHandler>(*this)), LoadingBar(std::make_unique<Client::LoadingBar>(*this)),
      NotificationHandler(std::make_unique<Client::NotificationHandler>(*this)), MarkerManager(std::make_unique<Client::MarkerManager>(*this)),
      HeroHandler(std::make_unique<Client::HeroHandler>(*this)), InfoClient(std::make_unique<Client::InfoClient>(*this)),
      EffectHandler(std::make_unique<Client::EffectHandler>(*this)),
      LocalNotifications(std::make_unique<Client::LocalNotifications>(*this)), reactions(std::make_unique<Reactions>(*this)) {
    // From here on Of finds this client; the helpers above were made before that.
    World.The<ShownClient>().Hub = this;
    World.Focused.Add(*this, [this](bool focused) { if (focused) RefreshTimers(); });
    World.Paused.Add(*this, [this](bool paused) { OnPause(paused); });
    // Connected before the first GoToScreen, so that FollowScreen can hear of this change too.
    ScreenHandler->OnScreenChanged.Add<&ClientHandler::FollowScreen>(*this);
    ScreenHandler->GoToScreen(ScreenType::Loading);
    Start("Events", PumpEvents());
    Start("Main loop", MainLoop());
}

ClientHandler::~ClientHandler() {
    World.The<ShownClient>().Hub = nullptr;
    while (!started.empty()) {                                              // before anything dies that they use
        // Taken out of the list before it is stopped, because Start changes the list and would
        // leave a reference into it dangling.
        auto last = std::move(started.back());
        started.pop_back();
        last.Stop();                                                        // what it leaves behind may start another
    }
    if (BattleClient) BattleClient->Owner().Destroy();
    for (auto* player : {MainMusic, SecondMusic}) World.The<Platform::Audio>().Playlist(player).Change("", false);     // the next login begins in silence
    MetaClient.reset();
    // Helpers that are members die only after this body, so their destructors run after this call.
    UI.Destroy();
}

Platform::Running ClientHandler::Start(std::string name, Routine routine) {
    // Those that have ended are dropped here, so the list does not grow with the session.
    std::erase_if(started, [](auto& running) { return !running; });
    auto running = World.Coroutines.Start(std::move(name), std::move(routine), *this);
    started.push_back(running);
    return running;
}

// --- each frame ---

// What a switch of the developer options asks for appears whether the client's log is on or not.
template<class... Values>
static void Tell(std::string_view format, const Values&... values) { WriteLog(LogLevel::Debug, "client", Format(format, values...)); }

Routine ClientHandler::PumpEvents() {
    try {
        while (true) {
            // In this mode one release of Key::Right lets one pass through, so events can be
            // followed step by step.
            bool waitsForKey = DebugSettings.PollType == PollType::Input && !World.The<Platform::Input>().WasReleased(Platform::Key::Right);
            if (DebugSettings.Loops) Tell("Main Loop Start");
            if (!waitsForKey) co_await EventPump->Pass();
            if (DebugSettings.Loops) Tell("Main Loop End");
            co_yield Nothing;
        }
    } catch (...) {
        // The exception is kept, not thrown, and the loop has ended: no further events are pumped.
        // ThrowFailure passes it on to its caller.
        failure = std::current_exception();
        for (auto& event : EventPump->Latest()) ClientLog.Error("Before the failure: {0}", event);
    }
}

Routine ClientHandler::MainLoop() {
    while (true) {
        try {
            MeasureFrames();
            KeepAwake();
            if (World.The<Platform::Input>().WasReleased(Platform::Key::Back)) BackKeys->Press();
            RefreshTimers();
            // The flag is cleared before the work, so a failure is not repeated each frame and a
            // request made meanwhile counts for the next one. Without a MetaClient the request is
            // used up with no effect.
            if (std::exchange(refreshPlayer, false) && MetaClient) {
                MetaClient->RefreshPlayer();
                MarkerManager->RefreshAllMarkers();
            }
        } catch (...) { Platform::LogCaught("The main loop"); }             // what it shows is tried again with the next change
        // Outside the try block, so that a failed pass also waits for the next frame.
        co_yield Nothing;
    }
}

void ClientHandler::MeasureFrames() {
    constexpr int64_t measured = 60;
    if (World.Time.Frame % measured != 0) return;
    // The time is noted even while the switch is off, so the first figure after switching it on
    // covers 60 frames and no more. Two seconds for them give 30.0 FPS and 33.33 mspf.
    double seconds = World.Time.Real - std::exchange(measuredAt, World.Time.Real);
    if (DebugSettings.Fps && seconds > 0) Tell("FPS: {0:0.0}, mspf: {1:0.00}", measured / seconds, seconds * 1000 / measured);
}

// While the player waits the display stays on; where only the background moves it may rest after a while.
void ClientHandler::KeepAwake() {
    auto& ping = World.The<ClientSignals>().Ping;
    auto screen = ScreenHandler->CurrentScreen();
    if (screen == ScreenType::Loading) ping("loading", WakeState::Active);
    if (ScreenHandler->IsOverlayShown(OverlayTypes::PurchaseInProgress)) ping("purchaseinprogress", WakeState::Active);
    if (ScreenHandler->IsWindowOpen(ScreenType::Events) || screen == ScreenType::HeroSummon) World.The<PowerManager>().PingBgAnim();
}

void ClientHandler::Handle(const GameEvent& event) {
    bool handled = reactions->Handle(event);
    if (DebugSettings.Events) Tell("Event: {0}", event.ToString());
    // Battle events are left out, as they have their own way through ShowInBattle.
    if (!handled && DebugSettings.UnhandledEvents && !dynamic_cast<const BattleEvent*>(&event)) Tell("UnhandledEvent: {0}", event.ToString());
}

void ClientHandler::ThrowFailure() {
    // Emptied before it is thrown, so each failure is thrown once.
    if (failure) std::rethrow_exception(std::exchange(failure, nullptr));
}

// --- the battle ---

bool ClientHandler::IsInBattle() const { return bool(BattleClient); }

void ClientHandler::ShowInBattle(const std::shared_ptr<GameEvent>& event) {
    if (!BattleClient) return;
    // Battle events alone go on; the cast shares ownership, so the event lives as long as the
    // battle keeps it.
    if (auto shown = std::dynamic_pointer_cast<const BattleEvent>(event)) BattleClient->Post(std::move(shown));
}

void ClientHandler::OpenBattleChests() {
    if (BattleClient && BattleClient->FieldRewards) BattleClient->FieldRewards->OpenAll();
}

Platform::Ref<Platform::Object> ClientHandler::HeroInBattle(size_t place) const {
    if (!BattleClient || !BattleClient->HeroField) return {};               // it may still be loading
    auto& heroes = BattleClient->Rules().Heroes();
    return place < heroes.size() ? Platform::Ref(BattleClient->Hero(heroes[place]).Owner()) : Platform::Ref<Platform::Object>();
}

// --- refreshing ---

void ClientHandler::RefreshTimers(bool force) {
    if (!IsRunning || !MetaClient) return;
    int64_t second = Game.Clock.SecondsSinceEpoch();
    bool isMainMenuActive = ScreenHandler->Screen(ScreenType::MainMenu).IsActive();
    if (!force) {
        // MainLoop calls this each frame, but once a second is enough; opening or leaving the main
        // menu counts as a change as well.
        if (second == lastSecond && isMainMenuActive == wasMainMenuActive) return;
        auto screen = ScreenHandler->CurrentScreen();
        // lastSecond keeps its old value, so the first call after the battle refreshes at once.
        if (screen == ScreenType::Battle || screen == ScreenType::BattlePause) return;
    }
    lastSecond = second;
    wasMainMenuActive = isMainMenuActive;
    MetaClient->RefreshTimers();
    World.The<ClientSignals>().RefreshTimers();
}

static Routine RefreshLater(ClientHandler& hub, float delay) {
    co_yield WaitSeconds(delay);
    hub.RefreshPlayerStats();
}

void ClientHandler::RefreshPlayerStats(float delay) {
    // With a delay the flag is set later by a routine, which the destructor stops in time; without
    // one, several requests in a frame become a single refresh.
    if (delay > 0) Start("Refresh player", RefreshLater(*this, delay));
    else refreshPlayer = true;
}

// --- the rest of the session ---

void ClientHandler::TrackSession(bool ends) {
    constexpr int64_t longestBreak = 300;                                   // seconds; after a longer one a new session begins
    if (!Game.IsLoggedIn()) return;
    int64_t now = Game.Clock.SecondsSinceEpoch();
    // The exchange stands first so that a pause records the time too. Paused at 1000 and resumed
    // at 1200 the session goes on; resumed at 1400 the break is 400 and a new one begins.
    if (now - std::exchange(sessionSeen, now) <= longestBreak || ends) return;
    Game.Metagame().AccountEngine->TrackSessionStart("", "");               // this device has no number for advertisers
    ClientLog.Debug("Track session start idfa= googleAdId=");
}

void ClientHandler::OnPause(bool paused) {
    TrackSession(paused);
    if (paused) return;
    RefreshPlayerStats();
    RefreshTimers();
}

void ClientHandler::VerifyServerConnectionAndDoAction(Action action) {
    // The engine receives what ActionBlocker makes of the action, not the action itself.
    Game.Metagame().AccountEngine->VerifyServerConnectionAndDoAction(ActionBlocker->Until(std::move(action)), [] {});
}

void ClientHandler::OnAuthenticateComplete(bool success, const std::string& id, const std::string& name) {
    if (!success) return ClientLog.Debug("Social authentication failed");
    ClientLog.Debug("Social authentication succeeded {0} {1}", id, name);
    Game.Metagame().AchievementEngine->OnExternalAuthenticated();
    auto action = std::make_shared<ExternalLocalAuthenticatedAction>();
    action->ExternalId = id;
    action->ExternalName = name;
    action->Service = SocialWrapper::Service;
    Game.SendAction(std::move(action));
}

}
