/*
 * Copies the player's parties from the engine's Party objects into the saved state and keeps the
 * progress of the current maze run. Normal parties share one list with three selected indices, for
 * normal play, PvP and the guild boss, while a run keeps parties, dead heroes and section records
 * of its own in CurrentMazeState. SetNewMazeState has to start a run first: the other maze writers
 * reach it through RunningMaze, which logs an error and returns null when there is none. Maze
 * getters read without that check and log nothing.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/player/party.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/heroes/party_engine.h"

// The saved parties, and the run through the maze.
namespace Qor::Engine {

// Builds a fresh record with the hero ids in party order, so the state shares nothing with the
// Party it was made from. Health and locks aren't part of it; SaveMazeParties stores those beside
// it.
static std::shared_ptr<Pb::Game::PartyState> CreatePartyState(const Party& party) {
    auto saved = std::make_shared<Pb::Game::PartyState>();
    for (auto& hero : party) saved->Heroes.push_back(hero.StringValue());
    return saved;
}

// --- normal parties ---

void Player::SaveParties(const std::vector<Party>& parties, int32_t selected, int32_t selectedPvp, int32_t selectedGuildBoss) {
    EngineLog.Debug("<color=red>SAVE PARTIES</color>");
    state.Parties.clear();
    for (auto& party : parties) state.Parties.push_back(CreatePartyState(party));
    // Clamped against the new list, because an index that fitted the old parties may lie past the
    // end of a shorter list.
    state.SelectedPartyIndex = ClampIndex(selected, parties.size());
    state.SelectedPvpPartyIndex = ClampIndex(selectedPvp, parties.size());
    state.SelectedGuildBossPartyIndex = ClampIndex(selectedGuildBoss, parties.size());
}

// Gives a pointer to the member instead of its value, so that the getter and the setter below
// share one mapping from type to field.
static int32_t Pb::Game::PlayerState::*SelectedParty(PartyType type) {
    switch (type) {
    case PartyType::Normal:
        return &Pb::Game::PlayerState::SelectedPartyIndex;
    case PartyType::PvP:
        return &Pb::Game::PlayerState::SelectedPvpPartyIndex;
    case PartyType::GuildBoss:
        return &Pb::Game::PlayerState::SelectedGuildBossPartyIndex;
    case PartyType::Maze:
        break;
    }
    // Reached for Maze and, as the switch has no default, for a number outside the enum too.
    throw std::invalid_argument("The maze has parties of its own");
}
int32_t Player::SelectedPartyIndex(PartyType type) const { return state.*SelectedParty(type); }
// Stores the index as given, without the clamp of SaveParties, so the caller has to pass one that
// fits the saved list.
void Player::SetSelectedPartyIndex(PartyType type, int32_t index) { state.*SelectedParty(type) = index; }

// The config gives the base for the level, and each running subscription adds to it. With a base
// of 30 and two running subscriptions worth 5 each, the result is 40.
int32_t Player::MaxPartySize(int32_t level) const {
    int32_t size = GetPlayerLevelProgressionData(level).MaxPartyCost;
    for (auto& status : state.SubscriptionStatus) size += PartySizeSubscriptionIncrease(*status);
    return size;
}

int32_t Player::PartySizeSubscriptionIncrease(const Pb::Game::SubscriptionStatus& status) const {
    auto product = conf.TryGetProduct(ProductId(status.ItemId.Get()));
    // A product the config doesn't know and a subscription that has run out both add 0. A negative
    // RewardPartySize is raised to 0, so a subscription can't shrink the party.
    return product && IsSubscriptionRunning(status) ? std::max(product->RewardPartySize, 0) : 0;
}

// --- the party that defends in PvP ---

void Player::SavePvpParty(const Party& party) { state.PvpParty = CreatePartyState(party); }

// Not const, because the first call fills in a missing PvP party from the first normal one. That
// choice is then saved: later changes to the normal parties don't reach it, and an empty party
// stored for want of any other stays until SavePvpParty. Don't keep the reference across
// SavePvpParty, which replaces the object behind it.
const Pb::Game::PartyState& Player::GetPvpParty() {
    auto& parties = Metagame().PartyEngine->Parties();
    if (!state.PvpParty) state.PvpParty = parties.empty() ? std::make_shared<Pb::Game::PartyState>() : CreatePartyState(parties.front());
    return *state.PvpParty;
}

// --- maze ---

// Writes without a run have nowhere to go.
Pb::Game::MazeState* Player::RunningMaze() {
    if (!state.CurrentMazeState) EngineLog.Error("There is no current maze");
    // The state stays the owner. The pointer must not be kept across SetNewMazeState or
    // RestartMazeState, since both put a new object in its place.
    return state.CurrentMazeState.get();
}

// Replaces a run that is still going, along with its parties, dead heroes and sections.
void Player::SetNewMazeState(const MazeDataId& maze) {
    state.CurrentMazeState = std::make_shared<Pb::Game::MazeState>();
    state.CurrentMazeState->MazeId = maze.StringValue();
    state.CurrentMazeState->LastReviveRequested = CreateTimestamp(0);
}

// Starts from an empty record and copies over only what outlives a restart; parties, dead heroes
// and section states are dropped by being left out. A new field that should survive has to be
// copied here as well. A RestartCount of 2 becomes 3.
void Player::RestartMazeState() {
    auto* former = RunningMaze();
    if (!former) return;
    auto restarted = std::make_shared<Pb::Game::MazeState>();
    restarted->MazeId = former->MazeId;
    restarted->ReceivedSectionRewardCount = former->ReceivedSectionRewardCount;
    restarted->RestartCount = former->RestartCount + 1;
    restarted->LastReviveRequested = former->LastReviveRequested;
    restarted->MaxDungeonsCompleted = former->MaxDungeonsCompleted;
    state.CurrentMazeState = restarted;
}

int32_t Player::SelectedMazePartyIndex() const { return ValueOf(state.CurrentMazeState, &Pb::Game::MazeState::SelectedPartyIndex); }
void Player::SetSelectedMazePartyIndex(int32_t index) {
    if (auto* maze = RunningMaze()) maze->SelectedPartyIndex = index;
}

void Player::SaveMazeParties(const std::vector<Party>& parties, int32_t selected) {
    auto* maze = RunningMaze();
    if (!maze) return;
    maze->Parties.clear();
    for (auto& party : parties) {
        auto& saved = *maze->Parties.emplace_back(std::make_shared<Pb::Game::MazePartyState>());
        // CreatePartyState takes only the hero ids, so health and lock are saved on the maze
        // record around it.
        saved.Party = CreatePartyState(party);
        saved.Health = party.Health;
        saved.Locked = party.Locked;
        saved.MaxHealth = party.MaxHealth;
    }
    maze->SelectedPartyIndex = ClampIndex(selected, parties.size());
}

// The vector is a copy, but its pointers lead to the saved records, so a change made through them
// changes the state.
std::vector<std::shared_ptr<Pb::Game::MazePartyState>> Player::GetMazeParties() const {
    return ValueOf(state.CurrentMazeState, &Pb::Game::MazeState::Parties);
}

std::vector<HeroId> Player::GetMazeDeadHeroes() const {
    std::vector<HeroId> heroes;
    for (auto& id : ValueOf(state.CurrentMazeState, &Pb::Game::MazeState::DeadHeroIds))
        if (!id.empty()) heroes.emplace_back(id);
    return heroes;
}

// Ids are appended without a look for duplicates, so a hero reported dead twice is listed twice.
void Player::SetMazeHeroesDead(const std::vector<HeroId>& heroes) {
    auto* maze = RunningMaze();
    if (!maze) return;
    for (auto& hero : heroes)
        if (!hero.IsEmpty()) maze->DeadHeroIds.push_back(hero.StringValue());
}
void Player::SetMazeHeroesAlive(const std::vector<HeroId>& heroes) {
    auto* maze = RunningMaze();
    if (!maze) return;
    // Removes every entry equal to the id, so one revival is enough even for a hero who was listed
    // twice.
    for (auto& hero : heroes) std::erase(maze->DeadHeroIds, hero.StringValue());
}

void Player::SetMazeReceivedSectionRewardCount(int32_t count) {
    if (auto* maze = RunningMaze()) maze->ReceivedSectionRewardCount = count;
}
int32_t Player::MazeMaxDungeonsCompleted() const { return ValueOf(state.CurrentMazeState, &Pb::Game::MazeState::MaxDungeonsCompleted); }
void Player::SetMazeMaxDungeonsCompleted(int32_t count) {
    if (auto* maze = RunningMaze()) maze->MaxDungeonsCompleted = count;
}

int64_t Player::MazeReviveLastRequested() const {
    return TimeOf(ValueOf(state.CurrentMazeState, &Pb::Game::MazeState::LastReviveRequested));
}
void Player::SetMazeReviveLastRequested(int64_t time) {
    if (auto* maze = RunningMaze()) maze->LastReviveRequested = CreateTimestamp(time);
}
void Player::MarkMazeReviveLastRequested() { SetMazeReviveLastRequested(Now()); }

// --- sections of the maze ---

std::shared_ptr<Pb::Game::SectionState> Player::GetSectionState(const SectionDataId& section) const {
    // Without a run, or without a record for the section, the caller gets a blank record that
    // isn't part of the state. What is written to it is lost unless GetOrAddSectionState has
    // stored it.
    if (state.CurrentMazeState)
        if (auto known = FindRecord(state.CurrentMazeState->SectionStates, &Pb::Game::SectionState::SectionId, section)) return known;
    auto blank = std::make_shared<Pb::Game::SectionState>();
    blank->SectionId = section.StringValue();
    return blank;
}

std::shared_ptr<Pb::Game::SectionState> Player::GetOrAddSectionState(const SectionDataId& section) {
    auto found = GetSectionState(section);
    auto* maze = RunningMaze();
    // Shared pointers compare by address, so a record that came from the list is found again and
    // only a blank one is added. Without a run nothing is added, and the caller still gets a
    // record to write to, whose changes are dropped.
    if (maze && std::ranges::find(maze->SectionStates, found) == maze->SectionStates.end()) maze->SectionStates.push_back(found);
    return found;
}

void Player::SetCurrentMazeDungeon(const SectionDataId& section, int32_t dungeonIndex) {
    GetOrAddSectionState(section)->CurrentDungeonIndex = dungeonIndex;
}
void Player::IncrementSectionCurrentDungeonIndex(const SectionDataId& section) { GetOrAddSectionState(section)->CurrentDungeonIndex++; }

std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> Player::GetMazeBossStates(const SectionDataId& section) const {
    return GetSectionState(section)->BossStates;
}
// Replaces the whole list of bosses and keeps the passed records themselves, not copies of them.
void Player::SetMazeBossStates(const SectionDataId& section, std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> bosses) {
    GetOrAddSectionState(section)->BossStates = std::move(bosses);
}

}
