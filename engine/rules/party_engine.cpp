/*
 * Keeps the player's parties, the hero borrowed for them and the leader skills that follow from
 * both. SetEmptyParty and HandleAction both end in SetPartyInternal, which writes one party and
 * notes the borrowed hero. RefreshLeaderSkills works the skills out anew, also for the PvP party
 * and the maze.
 */
#include "engine/rules/party_engine.h"

#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/actions.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/rules/dungeon_engine.h"
#include "engine/rules/hero_engine.h"
#include "engine/rules/maze_engine.h"
#include "engine/rules/pvp_engine.h"

namespace Qor::Engine {

int32_t PartyEngine::MaxPartyHeroCount() const { return conf.globals->PartySize; }

void PartyEngine::SetEmptyParty() {
    parties.clear();
    // The list has just been cleared, so this appends party 0 with an empty id in each slot, and
    // doesn't save.
    SetPartyInternal(0, std::vector<HeroId>(size_t(MaxPartyHeroCount())), HeroId(), false);
    currentPartyIndex = currentPvpPartyIndex = currentGuildBossPartyIndex = 0;
}

// A negative index changes nothing, not even the borrowed hero. An index past the end appends:
// with 2 parties, index 7 makes the third.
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
    auto* lender = GetFriend(FindFriendWithHero(PartyFriendHero));
    return lender &&
           (lender->Status == FriendStatus::Friend || (dungeon->IsGuildBossDungeon && lender->Status == FriendStatus::Reinforcement));
}

void PartyEngine::RefreshLeaderSkills() {
    for (auto& party : parties) party.RefreshLeaderSkill();
    ReinforcementSkill = ReinforcementLeads() ? metagame.HeroEngine->GetHero(PartyFriendHero).HeroData().LeaderSkill : SkillDataId("None");
    // PvpParty() may only be called when there is such a party.
    if (metagame.PvPEngine->HasPvpParty()) metagame.PvPEngine->PvpParty().RefreshLeaderSkill();
    metagame.MazeEngine->RefreshLeaderSkills();
}

}
