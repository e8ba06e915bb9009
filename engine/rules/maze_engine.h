/*
 * Declares the rules of a maze run and keeps the state they share. The party methods work on a
 * list of parties, an index into it and a separate party for editing; the guild methods work on
 * lists of revive requests, guild rewards and statistics, and on a leaderboard. A new engine holds
 * no party and no leaderboard, so parties have to be loaded or set before the current index points
 * at anything. Results that may be missing come back as an empty optional, a null pointer or -1,
 * and callers have to test for them.
 */
#pragma once

#include "core/routine.h"
#include "engine/battle/room.h"
#include "engine/foundation/noise.h"
#include "engine/foundation/party.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// The maze: sections of dungeons that a set of parties works through, carrying its wounds along. Dead heroes stay dead until
// the maze is started again or the guild revives them.
class MazeEngine : public RuleEngine {
public:
    explicit MazeEngine(Engine::Metagame& metagame);
    // Defaulted in the source file, not here. Declaring it at all also means that the class gets
    // no implicit move operations.
    ~MazeEngine();

    // --- the run ---
    MazeDataId GetCurrentMazeId() const;                                    // empty between mazes
    const MazeData& GetMazeData(const MazeDataId& maze) const;
    // Static, so it can draw on its two arguments but on no engine instance, and through that on
    // no player's state.
    static QorNoise CreateMazeNoise(const MazeData& maze, const DungeonData& dungeon);         // the same for every player
    int32_t SecondsUntilMazeEnd(const MazeDataId& maze) const;
    int32_t SecondsSinceMazeStart(const MazeDataId& maze) const;
    bool IsCurrentMazeValid() const;
    bool StartingMaze() const;
    bool ValidateOrStartMaze();
    bool CanEnterMazeDungeon();                                             // says why not, when not
    std::vector<const SectionData*> GetMazeSections(const MazeDataId& maze) const;  // in the order of play
    std::vector<Elements> GetMazeElements(const MazeDataId& maze, int32_t section) const;
    SectionDataId GetDungeonSectionId(const MazeDataId& maze, const DungeonId& dungeon) const;
    // Test for -1 before using the result as an index: converted to size_t it becomes a huge
    // number, not an invalid one.
    int32_t GetSectionIndex(const MazeDataId& maze, const SectionDataId& section) const;       // -1 when it is not there
    int32_t SectionCurrentDungeonIndex(const SectionDataId& section) const;
    SectionDataId CurrentMazeSectionId() const;
    DungeonId CurrentMazeDungeonId() const;
    int32_t GetCurrentGlobalDungeonIndex() const;
    std::pair<int32_t, int32_t> GetSectionAndDungeonIndex(int32_t dungeonsCompleted) const;
    void IncrementSectionCurrentDungeonIndex(const SectionDataId& section);
    DungeonState GetDungeonState(const MazeDataId& maze, const DungeonId& dungeon) const;
    std::pair<int32_t, int32_t> GetPitCoinAmount(const MazeDataId& maze, int32_t section) const;
    std::pair<int32_t, int32_t> GetHeroPieceAmount(const MazeDataId& maze, int32_t section) const;
    int32_t GetHeroPieceStars(const MazeDataId& maze, int32_t section) const;
    int32_t GetGuildRewardGems(const MazeDataId& maze, int32_t section) const;
    int32_t GetGuildRewardMazePoints(const MazeDataId& maze, int32_t section) const;
    bool RestartAvailable() const;
    int32_t GetResetPrice() const;
    void RestartMaze(std::function<void()> callback);

    // --- parties (maze_engine_parties.cpp) ---
    std::vector<Party>& Parties() { return parties; }
    int32_t CurrentPartyIndex() const;
    // Returns a Party by value, unlike Parties(), which hands out the stored list itself.
    Party CurrentParty();
    void LoadParties();
    void SaveParties();
    // Replaces the whole list with a single party of PartySize default hero ids and puts the index
    // back to 0. Both have to change together: an index of 2, fine with three parties, would point
    // past the end of a list of one.
    void SetEmptyParty();
    // Covers every party in the list, not just the current one. The party held in
    // temporaryEditParty is not touched.
    void RefreshLeaderSkills();
    void SetPartyInternal(int32_t party, std::vector<HeroId> heroes, bool save);
    void BeginPartyEdit(const Party& party);
    // The default of -1 lies outside the slot numbers, so it names no particular slot.
    bool TryAddToParty(const HeroId& hero, int32_t slot = -1);
    bool TryRemoveFromParty(const HeroId& hero);
    void ForcePartyLeader();
    void CreateNewParty();
    bool ConfirmParty();
    void SanitizeParties();                                                 // without the dead
    void SetPartyIndex(int32_t index, bool sendToServer);
    void SetAllParties(std::vector<Party> newParties);
    void ClampPartiesToMaxSize();
    bool IsDead(const HeroId& hero) const;
    // Gives a number or nothing, in spite of its name. In a condition, an optional that holds 0
    // still counts as true, so don't compare the number itself to find out about membership.
    std::optional<int32_t> IsPartyMember(const HeroId& hero) const;
    bool IsPartyLeader(const HeroId& hero) const;
    bool IsInLockedParty(const HeroId& hero) const;
    int32_t GetCurrentPartyCost();

    // --- monsters (maze_engine_monsters.cpp) ---
    RoomMonsters CreateMazeMonsters(const QorNoise& noise, const DungeonData& dungeon, int32_t room);
    std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> GetBossStates(const DungeonId& dungeon);
    struct BossHealth { int32_t Health, MaxHealth; };
    // An empty result is not the same as a health of 0, so callers must keep the two apart.
    std::optional<BossHealth> TryGetMazeBossHealth(const SectionDataId& section, int32_t monster, const MonsterDataId& kind) const;

    // --- revives, guild rewards, leaderboard (maze_engine_guild.cpp) ---
    Routine HandleMazeAction(const MazeAction& action);
    std::vector<std::shared_ptr<Pb::Game::MazeReviveRequest>> GetReviveRequests() const;
    std::shared_ptr<Pb::Game::MazeReviveRequest> GetActiveReviveRequest() const;    // the player's own; null when there is none
    // Static, so the answer has to come from the request alone.
    static bool IsReviveRequestCompleted(const Pb::Game::MazeReviveRequest& request);
    void ClearReviveRequests();
    bool IsReviving(const HeroId& hero) const;
    bool IsRevived(const HeroId& hero) const;
    std::pair<int32_t, int32_t> ReviveProgress(const HeroId& hero) const;   // received and required
    bool TryRequestHeroRevive(const HeroId& hero, std::function<void()> callback, bool force = false);
    bool TryDonateToReviveRequest(const PlayerId& requester, const ItemDataId& item);
    bool TryClaimHeroRevive();
    std::vector<std::vector<std::shared_ptr<Pb::Game::MazeGuildReward>>> GetBundledGuildRewards() const;
    bool TryClaimMazeGuildReward(const PlayerId& rewarder, const MazeDataId& maze, const SectionDataId& section);
    bool IsLeaderboardValid() const;
    // Hands out the member by reference, and it is null until a leaderboard has been stored. Copy
    // the pointer to keep the same leaderboard alive across a later load.
    const std::shared_ptr<Pb::Game::MazeLeaderboard>& Leaderboard() const { return leaderboard; }
    int32_t LeaderboardRank() const { return leaderboardRank; }
    void LoadLeaderboard();
    std::shared_ptr<Pb::Game::MazeStats> GetStats(const SectionDataId& section) const;         // null until they have come
    void LoadStats(const SectionDataId& section);
private:
    // Empty after construction, since the constructor only passes the metagame on to the base.
    std::vector<Party> parties;
    // Kept outside the list, so an edit can go on without changing the stored party. Empty at the
    // start.
    std::optional<Party> temporaryEditParty;
    // Index into parties. Whatever shortens that list has to keep this in range, as SetEmptyParty
    // does.
    int32_t currentPartyIndex = 0;
    bool creatingNewParty = false;
    std::vector<std::shared_ptr<Pb::Game::MazeReviveRequest>> reviveRequests;
    std::vector<std::shared_ptr<Pb::Game::MazeGuildReward>> guildRewards;
    std::shared_ptr<Pb::Game::MazeLeaderboard> leaderboard;
    int32_t leaderboardRank = 0;
    std::vector<std::shared_ptr<Pb::Game::MazeStats>> stats;
};

}
