#pragma once

#include "core/routine.h"
#include "engine/battle/room.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"
#include "engine/player/party.h"

#include <functional>
#include <optional>
#include <utility>

namespace Qor::Engine {

// The maze: sections of dungeons that a set of parties works through, carrying its wounds along. Dead heroes stay dead until
// the maze is started again or the guild revives them.
class MazeEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    // --- the run ---
    bool MazeUnlocked() const;
    MazeDataId GetCurrentMazeId() const;                                    // empty between mazes
    const MazeData& GetMazeData(const MazeDataId& maze) const;              // of the first maze when there is no such one
    static QorNoise CreateMazeNoise(const MazeData& maze, const DungeonData& dungeon);         // the same for every player
    int32_t SecondsUntilMazeEnd(const MazeDataId& maze) const;              // negative after it
    int32_t SecondsSinceMazeStart(const MazeDataId& maze) const;
    bool IsCurrentMazeValid() const;                                        // the player has begun the maze that is open now
    bool StartingMaze() const { return startingMaze; }
    bool ValidateOrStartMaze();                                             // says why not, when not
    bool CanEnterMazeDungeon();                                             // says why not, when not
    bool RestartAvailable() const;
    int32_t GetResetPrice() const;
    void RestartMaze(std::function<void()> callback);
    void ResetMaze();                                                       // for developers

    // --- its sections (maze_engine_sections.cpp) ---
    std::vector<const SectionData*> GetMazeSections(const MazeDataId& maze) const;  // in the order of play
    std::vector<Elements> GetMazeElements(const MazeDataId& maze, int32_t section) const;
    const MazeRewardData& GetMazeRewards(const MazeDataId& maze, int32_t section) const;
    SectionDataId GetDungeonSectionId(const MazeDataId& maze, const DungeonId& dungeon) const;
    int32_t GetSectionIndex(const MazeDataId& maze, const SectionDataId& section) const;       // -1 when it is not there
    int32_t SectionCurrentDungeonIndex(const SectionDataId& section) const;
    SectionDataId CurrentMazeSectionId() const;                             // the last one when all are done
    int32_t GetCurrentSectionIndex(const MazeDataId& maze) const { return GetSectionIndex(maze, CurrentMazeSectionId()); }
    DungeonId CurrentMazeDungeonId() const;
    int32_t GetCurrentGlobalDungeonIndex() const;                           // over the whole maze
    std::pair<int32_t, int32_t> GetSectionAndDungeonIndex(int32_t dungeonsCompleted) const;
    void IncrementSectionCurrentDungeonIndex(const SectionDataId& section);
    DungeonState GetDungeonState(const MazeDataId& maze, const DungeonId& dungeon) const;

    // --- parties; the party engine adds and removes heroes (maze_engine_parties.cpp) ---
    std::vector<Party>& Parties() { return parties; }
    int32_t CurrentPartyIndex() const { return currentPartyIndex + (creatingNewParty ? 1 : 0); }
    bool CreatingNewParty() const { return creatingNewParty; }
    Party CurrentParty() const;
    void LoadParties();
    void SaveParties();
    void SetEmptyParty();
    void RefreshLeaderSkills();
    void SetPartyInternal(int32_t party, std::vector<HeroId> heroes, bool save);
    void BeginPartyEdit(const Party& party);
    void BeginNewParty();
    bool ConfirmParty();
    void SanitizeParties();                                                 // without the dead
    void SetPartyIndex(int32_t index, bool sendToServer);
    void SetAllParties(const std::vector<Party>& newParties);
    void ClampPartiesToMaxSize();
    bool IsDead(const HeroId& hero) const;
    bool IsInLockedParty(const HeroId& hero) const;

    // --- monsters (maze_engine_monsters.cpp) ---
    RoomMonsters CreateMazeMonsters(const QorNoise& noise, const DungeonData& dungeon, int32_t room) const;
    std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> GetBossStates(const DungeonId& dungeon) const;
    struct BossHealth {
        int32_t Health, MaxHealth;
    };
    std::optional<BossHealth> TryGetMazeBossHealth(const SectionDataId& section, int32_t monster, const MonsterDataId& kind) const;

    // --- heroes revived by the guild (maze_engine_revives.cpp) ---
    std::vector<std::shared_ptr<Pb::Game::MazeReviveRequest>> GetReviveRequests() const;       // open ones of guild members
    std::shared_ptr<Pb::Game::MazeReviveRequest> GetActiveReviveRequest() const;    // the player's own; null when there is none
    static bool IsReviveRequestCompleted(const Pb::Game::MazeReviveRequest& request);
    void ClearReviveRequests() { reviveRequests.clear(); }
    bool IsReviving(const HeroId& hero) const;
    bool IsRevived(const HeroId& hero) const;
    std::pair<int32_t, int32_t> ReviveProgress(const HeroId& hero) const;   // received and required
    int32_t HeroReviveHealRequired(const HeroDataId& hero) const;
    bool TryRequestHeroRevive(const HeroId& hero, std::function<void()> callback, bool force = false);
    bool TryDonateToReviveRequest(const PlayerId& requester, const ItemDataId& item);
    bool TryClaimHeroRevive();

    // --- guild rewards, leaderboard, statistics (maze_engine_guild.cpp) ---
    Routine HandleMazeAction(const MazeAction& action);
    std::vector<std::shared_ptr<Pb::Game::MazeGuildReward>> GetGuildRewards() const;           // that the player may claim
    std::vector<std::vector<std::shared_ptr<Pb::Game::MazeGuildReward>>> GetBundledGuildRewards() const;       // by who earned them
    bool TryClaimMazeGuildReward(const PlayerId& rewarder, const MazeDataId& maze, const SectionDataId& section);
    bool IsLeaderboardValid() const;
    const std::shared_ptr<Pb::Game::MazeLeaderboard>& Leaderboard() const { return leaderboard; }      // null until it has come
    int32_t LeaderboardRank() const { return leaderboardRank; }
    void LoadLeaderboard();
    std::shared_ptr<Pb::Game::MazeStats> GetStats(const SectionDataId& section) const;         // null until they have come
    void LoadStats(const SectionDataId& section);
private:
    // How far the player has come: a section in the order of play and a dungeon in it, which is past the last one when all are done.
    struct Place {
        const SectionData* Section = nullptr;
        int32_t SectionIndex = 0, DungeonIndex = 0, GlobalIndex = 0;
    };
    Place CurrentPlace() const;
    void BeginAfresh();

    Party EmptyParty() const;
    std::string_view WhyNotInMaze(const Party& edited) const;
    void EndPartyEdit();
    void SendParties(std::optional<std::string> before, int32_t selected, int32_t edited);

    std::vector<MonsterDataId> OfElements(std::vector<MonsterDataId> monsters, const std::vector<Elements>& elements) const;

    void RefuseWithWayToGuild();
    std::string NameOfPlayer(const std::string& id) const;
    void AnnounceDonations(const Pb::Game::MazeReviveRequest& request, size_t known) const;

    void Handle(const MazeReviveRequestsInitAction& action);
    void Handle(const MazeReviveRequestUpdateAction& action);
    void Handle(const MazeReviveRequestResultAction& action);
    void Handle(const MazeGuildRewardsInitAction& action);
    void Handle(const MazeGuildRewardUpdateAction& action);
    void Handle(const MazeLeaderboardUpdateAction& action);
    void Handle(const MazeStatsUpdateAction& action);

    int64_t mazeStartTime = 0;                                              // when this client may send the start that it holds back
    bool startingMaze = false;
    std::vector<Party> parties;
    int32_t currentPartyIndex = 0, previousPartyIndex = -1, editedPartyIndex = -1;
    bool creatingNewParty = false;
    std::vector<std::shared_ptr<Pb::Game::MazeReviveRequest>> reviveRequests;
    std::shared_ptr<Pb::Game::MazeReviveRequest> sentReviveRequest;         // until the server has answered
    int64_t previousMazeReviveLastRequested = 0;
    std::vector<std::shared_ptr<Pb::Game::MazeGuildReward>> guildRewards;
    std::shared_ptr<Pb::Game::MazeLeaderboard> leaderboard;
    int32_t leaderboardRank = 0;
    std::vector<std::shared_ptr<Pb::Game::MazeStats>> stats;
};

}
