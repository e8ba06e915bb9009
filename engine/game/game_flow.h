#pragma once

#include "core/routine.h"
#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"

#include <functional>
#include <optional>

namespace Qor::Engine {

struct Area;

// The course of the game from the login on: the start, then actions and dungeons in turn, with a look at the clock after every step.
class GameFlow : public RuleEngine {
public:
    explicit GameFlow(Engine::Metagame& metagame) : RuleEngine(metagame) {}

    Routine GameRoutine();                                                  // to the end of the login
    bool TryEnterDungeon(const DungeonId& dungeon);                         // dungeon_entry.cpp
    // Paid for, and its end not sent yet. The arena is waited for twice: before the fight has begun, and when it is over.
    bool IsInBattle() const { return inBattle != waitingForResponse; }
    void InitializeTickers();                                               // timers.cpp
    Routine UpdateTime();
    Routine RunNested(Routine outermost);                                   // with the routines that it hands back, and theirs

    // --- of every run, also of one that is simulated ---
    struct Run {
        Run(const DungeonData& dungeon, bool isTutorial);
        const DungeonData& Dungeon;
        PartyType Party;
        bool IsTutorial;
        int32_t PartyIndex = 0, EnergyCost = 0;
        std::optional<QorNoise> Noise;
        std::shared_ptr<Pb::Game::PvPPlayerInfo> PvpOpponent;
        int32_t PvpPartyPower = 0;                                          // the player's own
        std::shared_ptr<Pb::Game::PvPBattle> PvpBattle;                     // null until the server has answered
        const PvPSeasonData* PvpSeason = nullptr;
        const PvPLeagueData* PvpLeague = nullptr;
    };
    Run MakeRun(const DungeonData& dungeon) const;                          // with the party that is selected for it
    std::shared_ptr<BattleEngine> MakeBattle(Run& run) const;
    std::shared_ptr<InfoEvent> NoEntriesLeft(const DungeonId& dungeon, bool simulation) const;
    std::shared_ptr<InfoEvent> EnergyRequired(const DungeonId& dungeon, int32_t energyCost, int32_t lootTickets, bool simulation) const;
    std::string TimeUntilRefillPriceReset() const;
    void GiveDungeonRewards(const DungeonId& dungeon, DungeonRewards& rewards, int32_t experience,
                            const std::string& action = "challenge_complete");
    void GiveDungeonChest(const DungeonData& dungeon, BaseDungeonFinishedEvent& finished, bool oneTimeChestUsed, const QorNoise& noise);
private:
    // --- start and main loop (game_flow.cpp) ---
    void StartProgression();
    void LoadPlayerState();
    void StartGuildBoss();
    void SendGameStarted();
    std::optional<std::string_view> UnlockByDungeon();
    Routine UnlockByDungeons();
    Routine AnnounceStart();
    Routine UnlockByRank();
    void ResumeTutorial();
    void ReportMazeSections();
    Routine MainLoop();
    Routine PlayDungeon();
    static std::shared_ptr<TutorialEvent> Tutorial(std::string_view slide);
    bool GuildBossReached() const;

    // --- every second (timers.cpp) ---
    void RefreshFeatures();
    Routine UnlockTimerChests();
    void UpdateGuildBossHiding();
    void SendGuildBossHiding(std::optional<std::string> before);
    void UpdateGuildBossEvent();
    bool IsFightingGuildBoss() const;
    void FinishPvPSeason();
    void GivePortalKeys();
    void LockPortalEvents();

    // --- into a dungeon (dungeon_entry.cpp) ---
    Routine EnterDungeonRoutine();
    bool PartyFits(const Party& party, std::string_view refusal, std::vector<Value> variables = {});
    bool PvPPartyReady();
    std::shared_ptr<InfoEvent> Reminder(const Run& run);
    std::shared_ptr<InfoEvent> AskToGoOn(std::string_view notification, bool GameFlow::*ignore);
    std::shared_ptr<InfoEvent> Pay(Run& run);
    std::shared_ptr<InfoEvent> PayGuildBoss(Run& run);
    std::shared_ptr<InfoEvent> PayPvP(Run& run);
    std::shared_ptr<InfoEvent> PayMaze(Run& run);
    std::shared_ptr<InfoEvent> PayNormal(Run& run);
    std::shared_ptr<GameEvent> EnergyPaid(const Run& run) const;
    void UseReinforcement(const Run& run);
    void StartBattle(Run& run);
    void TrackStart(const Run& run);
    static std::string ChallengeTypeOf(const Run& run);
    void ForEachKnownHero(const std::vector<HeroId>& heroes, const std::function<void(const EquippedHero&, int32_t slot)>& report) const;

    // --- out of it (dungeon_finish.cpp) ---
    struct WonChest {
        ChestDataId Kind;                                                   // empty for none
        std::vector<RuneSetStat> RuneSets;
        std::vector<int32_t> RuneQualityChances;
        std::string NameKey, Icon;                                          // the icon of its kind when empty
        ChestSource Source = ChestSource::Dungeon;
        TrackingSource Tracking = TrackingSource::challenge;
    };
    Routine FinishRoutine(const Run& run, std::shared_ptr<BaseDungeonFinishedEvent> finished);
    Routine NormalDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<NormalDungeonFinishedEvent> finished, QorNoise noise);
    void ResetPartyFriendHero();
    void SetCompleted(const DungeonId& dungeon, int32_t continuesUsed);
    void CompleteEventDungeon(const DungeonId& dungeon, int32_t continuesUsed);
    bool CompleteCampaignDungeon(const DungeonData& dungeon, int32_t continuesUsed);
    const Area* AreaOf(const DungeonId& dungeon) const;
    void OpenIfLocked(const DungeonId& dungeon);
    bool OpenNextDungeon(const DungeonData& dungeon);
    void GiveRewardChest(const WonChest& won, BaseDungeonFinishedEvent& finished);
    std::string ChestNameKey(const DungeonData& dungeon) const;
    bool UnlockNewFeatures(bool wasPvPUnlocked, int32_t previousRank);
    void BringGuildBossBack(bool announce);

    // --- maze and guild boss (maze_finish.cpp) ---
    Routine MazeDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<MazeDungeonFinishedEvent> finished);
    void BuryMazeParty(int32_t index);
    void GiveMazeRewards(MazeDungeonFinishedEvent& finished, const SectionDataId& section);
    void GiveSectionRewards(MazeDungeonFinishedEvent& finished, const MazeRewardData& tier, int32_t section, const QorNoise& noise);
    Routine GuildBossDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<GuildBossDungeonFinishedEvent> finished);
    void TrackGuildBossKill(const GuildBossEventDataId& event);

    // --- PvP (pvp_run.cpp) ---
    Routine WaitForPvPBattle(Run& run);
    Routine PvPDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<PvPDungeonFinishedEvent> finished);
    void GiveLeagueChest(const PvPLeagueData& league, const DungeonData& dungeon, BaseDungeonFinishedEvent& finished);
    void ReportPvPWin();
    Routine WaitForPvPResult();

    bool inBattle = false, waitingForResponse = false;
    bool ignoreNoItems = false, ignoreNoReinforcements = false, ignoreMazePartyLock = false;           // the player's answers to reminders
    int64_t prevSeconds = -1;
    int32_t prevDay = 0;
    GuildBossEventDataId prevGuildBossEventId;
};

}
