/*
 * Keeps the player's parties in one list with three selected indices, for normal dungeons, PvP and
 * guild bosses, and asks the maze engine where maze parties are concerned. LoadParties fills the
 * list from the player's record, the setters and clamps change it, and SaveParties writes it back.
 * SendParties builds its request from that record rather than from the list, so the record has to
 * be up to date before anything is sent. While a party is being created, the current party is the
 * one under edit and not an entry of the list.
 */
#include "engine/rules/heroes/party_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

#include <algorithm>
#include <stdexcept>

namespace Qor::Engine {

int32_t PartyEngine::MaxPartyHeroCount() const { return conf.globals->PartySize; }

// Leaves a single party of free slots and no lent hero. The list is cleared first, so that index 0
// appends a party instead of overwriting one.
void PartyEngine::SetEmptyParty() {
    parties.clear();
    SetPartyInternal(0, std::vector<HeroId>(size_t(MaxPartyHeroCount())), HeroId(), false);
    currentPartyIndex = currentPvpPartyIndex = currentGuildBossPartyIndex = 0;
}

// An index past the end appends one party, however far past it lies: with two parties, index 7
// makes a third at index 2. A negative index changes nothing, not even the lent hero.
void PartyEngine::SetPartyInternal(int32_t party, std::vector<HeroId> heroes, const HeroId& partyFriend, bool save) {
    if (party < 0) return;
    if (size_t(party) < parties.size()) parties[size_t(party)].Set(std::move(heroes));
    else parties.emplace_back(metagame, std::move(heroes));
    PartyFriendHero = partyFriend;
    if (save) SaveParties();
}

void PartyEngine::HandleAction(const SetPartyAction& action) {
    SetPartyInternal(action.PartyIndex, action.Party, action.PartyFriend, action.Save);
}

// A friend's hero leads in any dungeon, that of a mere guild member only against the guild's boss.
bool PartyEngine::ReinforcementLeads() const {
    auto* dungeon = metagame.DungeonEngine->CurrentDungeon();
    if (PartyFriendHero.IsEmpty() || !dungeon) return false;
    // A hero whom nobody offers any more gives an empty id, and GetFriend turns that into null.
    auto* lender = GetFriend(FindFriendWithHero(PartyFriendHero));
    return lender &&
           (lender->Status == FriendStatus::Friend || (dungeon->IsGuildBossDungeon && lender->Status == FriendStatus::Reinforcement));
}

// Has to follow a change of heroes or of the lent hero. The lent hero's skill is read only while
// he may lead; otherwise "None" replaces what an earlier call left there.
void PartyEngine::RefreshLeaderSkills() {
    for (auto& party : parties) party.RefreshLeaderSkill();
    ReinforcementSkill = ReinforcementLeads() ? metagame.HeroEngine->GetHero(PartyFriendHero).HeroData().LeaderSkill : SkillDataId("None");
    if (metagame.PvPEngine->HasPvpParty()) metagame.PvPEngine->PvpParty().RefreshLeaderSkill();
    metagame.MazeEngine->RefreshLeaderSkills();
}

// --- lists and indices ---

std::vector<Party>& PartyEngine::GetParties(PartyType type) { return type == PartyType::Maze ? metagame.MazeEngine->Parties() : parties; }

// A plain copy of a party shares its slots with the original, so each one is detached; otherwise
// later edits would reach the snapshot too.
std::vector<Party> PartyEngine::PartiesCopy() const {
    std::vector<Party> copies;
    for (auto& party : parties) copies.push_back(party.DetachedCopy());
    return copies;
}

// Gives a reference, so callers can assign through it as well as read. The maze keeps its index in
// its own engine, so asking for it here throws.
int32_t& PartyEngine::CurrentIndex(PartyType type) {
    switch (type) {
    case PartyType::Normal: return currentPartyIndex;
    case PartyType::PvP: return currentPvpPartyIndex;
    case PartyType::GuildBoss: return currentGuildBossPartyIndex;
    default: throw std::invalid_argument(Format("{0} parties have no index here", type));
    }
}

void PartyEngine::ClampIndices() {
    // The three kinds point into the same list, so removing one party can leave several of them
    // past its end.
    for (PartyType type : ListedTypes) CurrentIndex(type) = ClampIndex(CurrentIndex(type), parties.size());
}

// A party under creation counts as the next one.
int32_t PartyEngine::GetCurrentPartyIndex(PartyType type) const {
    if (type == PartyType::Maze) return metagame.MazeEngine->CurrentPartyIndex();
    // CurrentIndex isn't const because it hands out a writable reference. Here it is only read, so
    // the cast changes nothing.
    return const_cast<PartyEngine*>(this)->CurrentIndex(type) + (creatingNewParty ? 1 : 0);
}

Party PartyEngine::GetCurrentParty(PartyType type) {
    if (type == PartyType::Maze) return metagame.MazeEngine->CurrentParty();
    // An index outside the list throws here, which is why ClampIndices has to follow whatever
    // shortens the list.
    if (!creatingNewParty) return parties.at(size_t(CurrentIndex(type)));
    // Until BeginPartyEdit has made its copy, a new party shows as free slots.
    return temporaryEditParty ? *temporaryEditParty : EmptyParty();
}

Party PartyEngine::EmptyParty() const { return Party(metagame, std::vector<HeroId>(size_t(MaxPartyHeroCount()))); }

// A party of four slots gives five entries, the lent hero last. That entry is there even when
// nobody is lent, as an empty id.
std::vector<HeroId> PartyEngine::GetFullParty(PartyType type) {
    auto heroes = GetCurrentParty(type).Heroes();
    if (type != PartyType::Maze) heroes.push_back(PartyFriendHero);
    return heroes;
}

int32_t PartyEngine::HeroesTotalSize(const std::vector<HeroId>& heroes) const {
    int32_t size = 0;
    // Entries beyond the party size cost nothing, such as the lent hero whom GetFullParty puts
    // behind four regular slots.
    for (size_t i = 0; i < std::min(heroes.size(), size_t(MaxPartyHeroCount())); i++)
        if (!heroes[i].IsEmpty() && metagame.HeroEngine->HasHero(heroes[i])) size += metagame.HeroEngine->GetHeroCost(heroes[i]);
    return size;
}

int32_t PartyEngine::GetCurrentPartyCost(PartyType type) { return GetCurrentParty(type).Cost(); }

// --- who is where ---

std::optional<int32_t> PartyEngine::IsPartyMember(PartyType type, const HeroId& hero) {
    // An empty id stands for a free slot, so it must not count as a member of a party that has
    // one.
    auto& list = GetParties(type);
    for (size_t i = 0; i < list.size(); i++)
        if (!hero.IsEmpty() && list[i].Contains(hero)) return int32_t(i);
    return std::nullopt;
}

// The optional is true even when it holds index 0. The normal list also serves PvP and guild
// bosses, so two lookups are enough.
bool PartyEngine::IsPartyMember(const HeroId& hero) { return IsPartyMember(PartyType::Normal, hero) || IsPartyMember(PartyType::Maze, hero); }

bool PartyEngine::IsPartyLeader(const HeroId& hero) {
    auto isLed = [&](const Party& party) { return !hero.IsEmpty() && party.Leader() == hero; };
    return std::ranges::any_of(parties, isLed) || std::ranges::any_of(metagame.MazeEngine->Parties(), isLed);
}

bool PartyEngine::IsCurrentPartyMember(PartyType type, const HeroId& hero) {
    return !hero.IsEmpty() && GetCurrentParty(type).Contains(hero);
}
bool PartyEngine::IsCurrentPartyLeader(PartyType type, const HeroId& hero) {
    return !hero.IsEmpty() && GetCurrentParty(type).Leader() == hero;
}

bool PartyEngine::IsInLockedParty(const HeroId& hero, PartyType type) {
    return type == PartyType::Maze && metagame.MazeEngine->IsInLockedParty(hero);
}
bool PartyEngine::IsDead(const HeroId& hero, PartyType type) { return type == PartyType::Maze && metagame.MazeEngine->IsDead(hero); }
bool PartyEngine::IsReviving(const HeroId& hero, PartyType type) {
    return type == PartyType::Maze && metagame.MazeEngine->IsReviving(hero);
}
bool PartyEngine::IsRevived(const HeroId& hero, PartyType type) {
    return type == PartyType::Maze && metagame.MazeEngine->IsRevived(hero);
}

// --- the player's record ---

std::vector<HeroId> PartyEngine::OwnedHeroes(const Pb::Game::PartyState& saved) const {
    // A lost hero becomes an empty id, so those behind him keep their places. The resize pads but
    // never cuts: with a party size of four, a saved A, B, C without B becomes A, empty, C, empty,
    // while a record of five keeps five slots.
    std::vector<HeroId> heroes;
    for (auto& text : saved.Heroes) heroes.push_back(player.HeroCollection().HasHero(HeroId(text)) ? HeroId(text) : HeroId());
    heroes.resize(std::max(heroes.size(), size_t(MaxPartyHeroCount())));
    return heroes;
}

void PartyEngine::LoadParties() {
    parties.clear();
    for (auto& state : player.GetParties()) parties.emplace_back(metagame, OwnedHeroes(*state));
    // SetEmptyParty also sets the indices to 0, so the saved ones are read after it. They are
    // clamped last, once the list is complete.
    if (parties.empty()) SetEmptyParty();
    for (PartyType type : ListedTypes) CurrentIndex(type) = player.SelectedPartyIndex(type);
    ClampIndices();
}

void PartyEngine::SaveParties() {
    player.SaveParties(parties, GetCurrentPartyIndex(PartyType::Normal), GetCurrentPartyIndex(PartyType::PvP), GetCurrentPartyIndex(PartyType::GuildBoss));
}

// What the server is told of all parties. No answer is awaited.
void PartyEngine::SendParties(std::optional<std::string> before, int32_t selected, int32_t edited) {
    Pb::Messages::C2S_ConfirmParty request;
    request.Parties = player.GetParties();
    request.SelectedPartyIndex = selected;
    request.SelectedPvpPartyIndex = GetCurrentPartyIndex(PartyType::PvP);
    request.SelectedGuildBossPartyIndex = GetCurrentPartyIndex(PartyType::GuildBoss);
    // This is -1 when no single party was edited, or when the edited one was emptied and removed.
    request.EditedPartyIndex = edited;
    SendChange(std::move(before), std::move(request));
}

void PartyEngine::SetPartyIndex(PartyType type, int32_t index, bool sendToServer) {
    if (type == PartyType::Maze) return metagame.MazeEngine->SetPartyIndex(index, sendToServer);
    CurrentIndex(type) = Clamp(index, 0, int32_t(parties.size()) - (creatingNewParty ? 0 : 1));
    // A party under creation isn't in the list yet, so its index stays local until ConfirmParty.
    if (!sendToServer || creatingNewParty) return;
    // Taken before the record is touched, since SendChange gets it as the state from before the
    // change.
    auto before = player.StateBefore();
    ClampIndices();
    for (PartyType kind : ListedTypes) player.SetSelectedPartyIndex(kind, CurrentIndex(kind));
    SendParties(std::move(before), player.SelectedPartyIndex(PartyType::Normal), -1);
}

// --- cost limits: a subscription raises them for a time ---

Party PartyEngine::ClampPartyToMaxSize(const Party& party, bool leaveOne) const {
    // Goes from the last slot to the first, so the leader in slot 0 is the last to be reached.
    // With a limit of 20 and costs of 8, 7, 6 and 5, the 5 and the 6 go and 15 remains. With
    // leaveOne a single hero stays even if he alone is over the limit.
    Party clamped = party.EditCopy();
    auto count = [&] { return std::ranges::count_if(clamped, [](auto& hero) { return !hero.IsEmpty(); }); };
    for (int32_t slot = int32_t(clamped.Heroes().size()) - 1; slot >= 0; slot--) {
        if (clamped.Cost() <= player.MaxPartySize() || (leaveOne && count() < 2)) break;
        clamped.Remove(slot);
    }
    return clamped;
}

void PartyEngine::ClampPartiesToMaxSize(std::vector<Party>& list) const {
    EngineLog.Debug("Clamping parties to max size...");
    std::string original;
    for (size_t i = 0; i < list.size(); i++) original += Format("Party{0}: {1}", i, list[i]);
    auto hasHeroes = [](const Party& party) { return !party.IsEmpty(); };
    bool onlyOne = std::ranges::count_if(list, hasHeroes) == 1;             // it keeps its leader at least
    for (auto& party : list) {
        ClampPartyToMaxSize(party, onlyOne);                                // in the slots that the copy shares with it
        party.RefreshLeaderSkill();
    }
    if (std::ranges::none_of(list, hasHeroes)) EngineLog.Error("Valid party count after clamping is 0! Original parties: {0}", original);
}

void PartyEngine::ClampPartiesToMaxSize() {
    auto before = player.StateBefore();
    ClampPartiesToMaxSize(parties);
    SaveParties();
    SendParties(std::move(before), GetCurrentPartyIndex(PartyType::Normal), -1);
}

// A hero who has left meanwhile leaves his slot free.
void PartyEngine::SetAllParties(std::vector<Party> restored) {
    auto before = player.StateBefore();
    // The inner loop walks over a copy of the slots, because Remove changes the party's own while
    // it runs.
    for (auto& party : restored)
        for (auto& hero : std::vector(party.Heroes()))
            if (!hero.IsEmpty() && !player.HeroCollection().HasHero(hero)) party.Remove(hero);
    parties = std::move(restored);
    // The restored list may be shorter than the old one, so the indices are put right before
    // SaveParties records them.
    ClampIndices();
    SaveParties();
    SendParties(std::move(before), GetCurrentPartyIndex(PartyType::Normal), -1);
}

void PartyEngine::LockCurrentMazeParty() {
    auto& maze = *metagame.MazeEngine;
    maze.Parties().at(size_t(maze.CurrentPartyIndex())).Locked = true;
    maze.SaveParties();
}

}
