#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/foundation/services.h"
#include "engine/fwd.h"

#include <deque>
#include <list>
#include <memory>

namespace Qor::Engine {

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

    // --- what the rules and the client reach through it; the last four exist from the login on ---
    IEngineCallbacks& Callbacks;
    IClock& Clock;
    IStore& Store;
    IMessageDispatcher& Dispatcher;
    QorNoise Noise;
    Engine::Metagame& Metagame() { return *metagame; }
    const Engine::Metagame& Metagame() const { return *metagame; }
    QorConfig& Configs() { return *conf; }
    const QorConfig& Configs() const { return *conf; }
    EventQueue& Events() { return *events; }
    Engine::Player& Player() { return *player; }
    const Engine::Player& Player() const { return *player; }
    bool IsLoggedIn() const { return metagame != nullptr; }
    const std::shared_ptr<Engine::BattleEngine>& BattleEngine() const { return battle; }               // null outside a run
    std::deque<std::shared_ptr<GameAction>> ActionQueue;

    // --- dungeons ---
    bool TryEnterDungeon(const DungeonId& dungeon);                         // says why not, when not
    DungeonId GetTutorialDungeonId() const;
    bool IgnoreNoItems = false, IgnoreNoReinforcements = false, IgnoreMazePartyLock = false;           // the player's answers to warnings

    // --- records by id ---
    std::shared_ptr<NotificationData> TryGetNotificationData(const NotificationDataId& id) const;                // in any letter case
    const InfoData* TryGetInfoData(const InfoDataId& id) const;
    const TipData& GetRandomTip();

    // --- timers (timers.cpp) ---
    SecondsTimer GuildBossHideTimer;
    OrderedMap<PortalKeyDataId, SecondsTimer> PortalKeyTimers;
    OrderedMap<PortalEventDataId, SecondsTimer> PortalEventTimers;
    void SkipTime(int64_t seconds);                                         // for developers
    void InitializeTickers();
private:
    Routine GameRoutine();
    Routine WaitServerAuth();                                               // login.cpp
    Routine WaitForPreloadedAssetBundlesDownload();
    Routine UpdateTime();                                                   // timers.cpp
    Routine EnterDungeonRoutine();                                          // dungeon_entry.cpp
    Routine NormalDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<NormalDungeonFinishedEvent> finished, QorNoise noise);
    Routine MazeDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<MazeDungeonFinishedEvent> finished);
    Routine GuildBossDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<GuildBossDungeonFinishedEvent> finished);
    Routine PvPDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<PvPDungeonFinishedEvent> finished);
    bool UnlockNewFeatures(bool wasPvPUnlocked, int32_t previousRank);
    void ResetPartyFriendHero();

    IAssetBundleDownloader& downloader;
    IAssets& assets;
    RandomState random;
    bool started = false, inBattle = false, waitingForResponse = false;
    int32_t prevSeconds = -1, prevDay = 0;
    GuildBossEventDataId prevGuildBossEventId;
    TipDataId previousTipId;

    // destroyed from the last to the first: what runs dies before what it runs on
    std::unique_ptr<QorConfig> conf;
    std::unique_ptr<EventQueue> events;
    std::unique_ptr<Engine::Player> player;
    std::unique_ptr<Engine::Metagame> metagame;
    std::shared_ptr<Engine::BattleEngine> battle;
    std::list<Routine> nested;                                              // what handlers handed back, newest first
    Routine routine;
};

}
