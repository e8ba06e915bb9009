/*
 * Collects what a run has given and merges the contents of its chests when asked for totals.
 * Chests keep their gold, items and runes to themselves, so adding one changes no other list and
 * nothing is counted twice.
 */
#include "engine/battle/dungeon_rewards.h"

#include "engine/config/reward_data.h"

namespace Qor::Engine {

// Increased without a lock, so chests have to be created on one thread at a time.
static int32_t nextChestId = 0;                                             // unique in this process, over all battles

// Only this constructor takes a number; a copied or moved chest keeps the Id of its source.
RewardChest::RewardChest() : Id(Format("{0}", nextChestId++)) {}

std::string RewardChest::ToString() const {
    return Format("[RewardChest '{3}': Gold={0}, Items={1}, Runes={2}]", Gold, Items.size(), Runes.size(), Id);
}

void DungeonRewards::AddHero(const HeroId& hero, int32_t captureIndex) {
    heroes.push_back(hero);
    captureIndices.push_back(captureIndex);
}

void DungeonRewards::AddHeroPieces(std::string_view piece, int32_t count) {
    // The three public variants end here, each with its own text: 3 stars become "random3" or
    // "universal3", a hero is named by its id.
    heroPieces.push_back(std::make_shared<HeroPieceRewardData>(HeroPieceRewardData::ParseFromSheetValue(piece, count)));
}
void DungeonRewards::AddHeroPieces(const HeroDataId& hero, int32_t count) { AddHeroPieces(hero.StringValue(), count); }
void DungeonRewards::AddRandomHeroPieces(int32_t stars, int32_t count) { AddHeroPieces(Format("random{0}", stars), count); }
void DungeonRewards::AddUniversalHeroPieces(int32_t stars, int32_t count) { AddHeroPieces(Format("universal{0}", stars), count); }

int32_t DungeonRewards::TotalGold() const {
    // Gold of 100 with chests of 20 and 30 gives 150.
    int32_t total = Gold;
    for (auto& chest : chests) total += chest.Gold;
    return total;
}

// The run's own come first, then those of each chest.
template<class T>
static std::vector<T> WithChests(std::vector<T> all, const std::vector<RewardChest>& chests, std::vector<T> RewardChest::*content) {
    // The list was passed by value, so the run's own stays unchanged.
    for (auto& chest : chests) all.insert(all.end(), (chest.*content).begin(), (chest.*content).end());
    return all;
}
std::vector<ItemDataId> DungeonRewards::Items() const { return WithChests(items, chests, &RewardChest::Items); }
std::vector<std::shared_ptr<Rune>> DungeonRewards::Runes() const { return WithChests(runes, chests, &RewardChest::Runes); }

}
