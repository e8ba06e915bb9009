#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/foundation/services.h"
#include "engine/fwd.h"
#include "engine/game/callbacks.h"
#include "engine/game/store.h"

#include <deque>
#include <memory>
#include <optional>

namespace Qor::Engine {

class GameFlow;

// The world around the rules, given to the game for one login.
struct GameServices {
    IEngineCallbacks& Callbacks;
    IClock& Clock;
    IStore& Store;
    IAssetBundleDownloader& Downloader;
    IAssets& Assets;
    IMessageDispatcher& Dispatcher;
};

// Hosts the rules for one login. The client sends actions and polls events; every poll advances the rules by one step.
class QorGame {
public:
    explicit QorGame(GameServices services);
    ~QorGame();

    void SendAction(std::shared_ptr<GameAction> action);
    std::shared_ptr<GameEvent> PollEvent();                                 // null when the step brought none

    void ServerTime(int64_t time);
    void ServerAuthenticated(std::shared_ptr<Pb::Messages::S2C_Authenticated> reply, std::shared_ptr<Pb::Config::GameConfig> config,
                             std::shared_ptr<Pb::Config::L10N> texts);
    void ServerReconnected(std::shared_ptr<Pb::Messages::S2C_Reconnected> message);
    void ServerShutdown(const Pb::Messages::S2C_ShutdownNotification& message);

    // --- what the rules and the client reach through it; the last five exist from the login on ---
    IEngineCallbacks& Callbacks;
    IClock& Clock;
    IStore& Store;
    IMessageDispatcher& Dispatcher;
    QorNoise Noise;                                                         // another one at every login: nothing that the server repeats
    RandomState Random;
    Engine::Metagame& Metagame() { return *metagame; }
    const Engine::Metagame& Metagame() const { return *metagame; }
    QorConfig& Configs() { return *conf; }
    const QorConfig& Configs() const { return *conf; }
    EventQueue& Events() { return *events; }
    Engine::Player& Player() { return *player; }
    const Engine::Player& Player() const { return *player; }
    Engine::GameFlow& Flow() { return *flow; }
    bool IsLoggedIn() const { return metagame != nullptr; }
    const std::shared_ptr<Engine::BattleEngine>& BattleEngine() const { return battle; }               // null outside a run
    std::deque<std::shared_ptr<GameAction>> ActionQueue;

    // Configuration, player and rules of a login, without the flow of the game: all that a test or a tool needs which calls them itself.
    void BuildRules(const ServerAuthenticatedAction& login);

    // --- dungeons ---
    bool TryEnterDungeon(const DungeonId& dungeon);                         // says why not, when not
    DungeonId GetTutorialDungeonId() const;

    // --- records by id ---
    std::shared_ptr<NotificationData> TryGetNotificationData(const NotificationDataId& id) const;                // in any letter case
    const InfoData* TryGetInfoData(const InfoDataId& id) const;
    const TipData& GetRandomTip();
    void LogPvpGlobals() const;                                             // for developers

    // --- timers, made at login ---
    std::optional<SecondsTimer> GuildBossHideTimer;
    OrderedMap<PortalKeyDataId, SecondsTimer> PortalKeyTimers;
    OrderedMap<PortalEventDataId, SecondsTimer> PortalEventTimers;
    void SkipTime(int64_t seconds);                                         // for developers
private:
    friend class GameFlow;
    Routine GameRoutine();
    Routine WaitForPreloadedAssetBundlesDownload();                         // login.cpp
    Routine WaitServerAuth();

    IAssetBundleDownloader& downloader;
    IAssets& assets;
    bool started = false;
    std::optional<int32_t> shutdownMinutes;                                 // told before there was anybody to tell
    TipDataId previousTipId;

    // destroyed from the last to the first: what runs dies before what it runs on
    std::unique_ptr<QorConfig> conf;
    std::unique_ptr<EventQueue> events;
    std::unique_ptr<Engine::Player> player;
    std::unique_ptr<Engine::Metagame> metagame;
    std::shared_ptr<Engine::BattleEngine> battle;
    std::unique_ptr<GameFlow> flow;
    Routine routine;
};

}
