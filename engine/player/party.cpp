/*
 * Keeps a party's hero slots and derives its cost and leader skill from them. The slots sit behind
 * a shared pointer, so the two Set methods differ: one writes into the list that copies share, the
 * other gives this party a new list and leaves earlier copies on the old one. The changes to slots
 * made here end in RefreshLeaderSkill, which looks the first hero up in the metagame's hero
 * engine.
 */
#include "engine/player/party.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"

#include <algorithm>

namespace Qor::Engine {

Party::Party(Metagame& metagame, std::vector<HeroId> heroes) : metagame(&metagame) { Set(std::move(heroes)); }

Party Party::EditCopy() const {
    Party copy(*metagame, {});
    // Replaces the empty list from the constructor with the shared one. The skill was worked out
    // for that empty list, hence the refresh.
    copy.heroes = heroes;
    copy.RefreshLeaderSkill();
    return copy;
}

Party Party::DetachedCopy() const {
    Party copy = *this;
    copy.heroes = std::make_shared<std::vector<HeroId>>(*heroes);
    return copy;
}

// --- slots ---

HeroId Party::Leader() const { return heroes->empty() ? HeroId() : heroes->front(); }

void Party::Set(std::vector<HeroId> newHeroes) {
    heroes = std::make_shared<std::vector<HeroId>>(std::move(newHeroes));
    RefreshLeaderSkill();
}

void Party::Set(int32_t index, const HeroId& hero) {
    if (index < 0 || size_t(index) >= heroes->size()) return;
    (*heroes)[size_t(index)] = hero;
    RefreshLeaderSkill();
}

void Party::Remove(int32_t index) { Set(index, HeroId()); }
void Party::Remove(const HeroId& hero) { Remove(IndexOf(hero)); }

bool Party::Contains(const HeroId& hero) const { return std::ranges::find(*heroes, hero) != heroes->end(); }

int32_t Party::IndexOf(const HeroId& hero) const {
    auto found = std::ranges::find(*heroes, hero);
    // An empty id gives -1 even though free slots hold one. Remove passes that -1 on to Set, where
    // the range check ignores it.
    return hero.IsEmpty() || found == heroes->end() ? -1 : int32_t(found - heroes->begin());
}

bool Party::IsEmpty() const { return std::ranges::all_of(*heroes, &HeroId::IsEmpty); }

std::optional<int32_t> Party::TryGetFreeSlot() const {
    if (heroes->empty()) return 0;
    auto slots = CountedSlots();
    // A slot whose id the hero engine doesn't know counts as free too, so it can be offered
    // although the id isn't empty.
    auto free = std::ranges::find_if(slots, [&](auto& hero) { return !IsTaken(hero); });
    return free == slots.end() ? std::nullopt : std::optional(int32_t(free - slots.begin()));
}

std::optional<Party::ForcedLeader> Party::ForcePartyLeader() {
    if (heroes->empty() || !Leader().IsEmpty()) return std::nullopt;
    auto next = std::ranges::find_if_not(*heroes, &HeroId::IsEmpty);
    if (next == heroes->end()) return std::nullopt;
    std::swap(heroes->front(), *next);
    RefreshLeaderSkill();
    // After the swap, next points to the slot that the hero left. Slots of empty, A, B become A,
    // empty, B, and PreviousIndex is 1.
    return ForcedLeader{Leader(), int32_t(next - heroes->begin())};
}

// --- what its heroes cost and give ---

// Slots beyond the configured number don't count.
std::span<const HeroId> Party::CountedSlots() const {
    return std::span(*heroes).first(std::min(heroes->size(), size_t(metagame->Conf.globals->PartySize)));
}

bool Party::IsTaken(const HeroId& hero) const { return !hero.IsEmpty() && metagame->HeroEngine->HasHero(hero); }

int32_t Party::Cost() const {
    int32_t cost = 0;
    for (auto& hero : CountedSlots())
        if (IsTaken(hero)) cost += metagame->HeroEngine->GetHero(hero).Cost();
    return cost;
}

bool Party::HeroCostFits(const HeroId& hero) const {
    return Cost() + metagame->HeroEngine->GetHero(hero).Cost() <= metagame->Player.MaxPartySize();
}

void Party::RefreshLeaderSkill() {
    auto leader = Leader();
    LeaderSkill = leader.IsEmpty() ? SkillDataId("None") : metagame->HeroEngine->GetHero(leader).HeroData().LeaderSkill;
}

std::string Party::ToString() const {
    std::string text = Format("Party - Size: {0}, Heroes:", Cost());
    for (size_t i = 0; i < heroes->size(); i++) text += (i == 0 ? " " : ", ") + (*heroes)[i].StringValue();
    return text;
}

}
