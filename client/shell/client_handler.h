#pragma once

#include "client/fwd.h"
#include "client/shell/debug_settings.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "platform/scene/object.h"
#include "platform/scene/routines.h"

#include <exception>
#include <limits>
#include <string>
#include <vector>

namespace Qor::Client {

struct HubNeeds {
    Platform::World& World;
    Engine::QorGame& Game;
    Platform::Preferences& Preferences;
    Platform::NetworkAccess& Network;
};

// The client of one login: everything that the player sees stands below it, and whatever happens passes through it.
// Everybody knows this header. Its source knows everybody, and so lies in client/game/.
class ClientHandler : public Platform::Living {
public:
    explicit ClientHandler(HubNeeds needs);
    ~ClientHandler() override;
    static ClientHandler* Of(Platform::World& world);                       // for components of content; null where no client runs

    Platform::World& World;
    Engine::QorGame& Game;
    Platform::Preferences& Preferences;
    Platform::NetworkAccess& Network;
    Platform::Object& UI;                                                   // the root of all that this login shows
    Platform::Object& DialogCanvas;                                         // above all screens
    Platform::Object& UrgentCanvas;                                         // even above what takes all touches while the player waits
    Client::DebugSettings DebugSettings;
    const std::unique_ptr<Client::EventPump> EventPump;
    const std::unique_ptr<Client::BackKeys> BackKeys;
    const std::unique_ptr<Client::ActionBlocker> ActionBlocker;
    const std::unique_ptr<Client::ScreenHandler> ScreenHandler;
    const std::unique_ptr<Client::LoadingBar> LoadingBar;
    const std::unique_ptr<Client::NotificationHandler> NotificationHandler;
    const std::unique_ptr<Client::MarkerManager> MarkerManager;
    const std::unique_ptr<Client::HeroHandler> HeroHandler;
    const std::unique_ptr<Client::InfoClient> InfoClient;
    const std::unique_ptr<Client::EffectHandler> EffectHandler;
    const std::unique_ptr<Client::LocalNotifications> LocalNotifications;
    std::unique_ptr<Client::MetaClient> MetaClient;                         // from the login on
    Platform::Ref<Client::BattleClient> BattleClient;                       // while a battle runs; screens, which may not know it, ask these:
    bool IsInBattle() const;
    void ShowInBattle(const std::shared_ptr<Engine::GameEvent>& event);     // what isn't a battle's passes by
    void OpenBattleChests();                                                // nobody waits for a finger
    Platform::Ref<Platform::Object> HeroInBattle(size_t place) const;       // his card; null when nobody stands there
    bool IsRunning = false;                                                 // the first screen is there: timers refresh
    std::function<void()> RetryConnection = [] {};                          // asks the player whether to connect again
    std::function<void()> RestartGame = [] {};                              // logs in anew
    std::function<void()> LoseConnection = [] {};                           // for developers
    std::function<void(const std::string& id, const std::string& name)> IdentifyPlayer = [](auto&, auto&) {};          // to those who track the game
    std::function<Routine(std::string bundle)> OpenBundle;                  // brings content that is no part of the program; yields Progress
    std::string RefererId;                                                  // who has brought this player; followed once the game runs

    Platform::Running Start(std::string name, Routine routine);             // whatever takes several frames; ends with the login
    void Handle(const Engine::GameEvent& event);                            // as if the rules had told it
    void RefreshTimers(bool force = false);                                 // once a second, not during a battle
    void RefreshPlayerStats(float delay = 0);                               // after every change of the player; badges too
    void VerifyServerConnectionAndDoAction(Action action);                  // the player waits for the server's answer
    void OnAuthenticateComplete(bool success, const std::string& id, const std::string& name);
    void PlayMenuMusic();                                                   // from its start
    void ResumeMenuMusic();                                                 // fades back
    void TrackSession(bool ends);                                           // the game starts, goes to the background or comes back
    void ThrowFailure();                                                    // what has ended the loop
private:
    struct Reactions;
    Routine MainLoop();
    Routine PumpEvents();
    void MeasureFrames();
    void KeepAwake();
    void OnPause(bool paused);
    void FollowScreen(Engine::ScreenType screen);                           // with the music

    std::vector<Platform::Running> started;
    std::unique_ptr<Reactions> reactions;
    std::exception_ptr failure;
    int64_t lastSecond = std::numeric_limits<int64_t>::min();
    int64_t sessionSeen = -1;
    double measuredAt = 0;
    Engine::ScreenType shownScreen = {};
    bool wasMainMenuActive = false, refreshPlayer = false;
};

}
