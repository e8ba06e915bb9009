/*
 * Holds the rewards of a battle while they accumulate: plain numbers are set directly, lists grow
 * through the Add methods. Chests stay separate until TotalGold, Items or Runes combines them with
 * the rest.
 */
#pragma once

#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// A chest won in battle.
struct RewardChest {
    RewardChest();                                                          // takes the next number
    std::string Id;
    int32_t Gold = 0;
    std::vector<ItemDataId> Items;
    std::vector<std::shared_ptr<Rune>> Runes;
    std::string ToString() const;
};

// Everything that a run, or one monster of it, has given.
class DungeonRewards {
public:
    explicit DungeonRewards(std::string dungeonName = "") : DungeonName(std::move(dungeonName)) {}

    std::string DungeonName;
    int32_t Gold = 0;                                                       // without the chests
    int32_t PvPPoints = 0, MazePoints = 0;
    int32_t EvolveCurrency = 0, PremiumEvolveCurrency = 0;
    std::vector<int32_t> KilledPvpHeroIndices;
    int32_t PvpHeroDamageDonePercentage = 0;
    int32_t Experience = 0, LevelsGained = 0;
    bool CanCaptureMonster = false;                                         // once a room

    void AddItem(const ItemDataId& item) { items.push_back(item); }
    void AddRune(std::shared_ptr<Rune> rune) { runes.push_back(std::move(rune)); }
    // Fills both lists in step, so a capture index belongs to the hero at the same position.
    void AddHero(const HeroId& hero, int32_t captureIndex);
    // Replaces the heroes but leaves the capture indices alone, so the two lists match only for
    // heroes added through AddHero.
    void SetHeroes(std::vector<HeroId> heroIds) { heroes = std::move(heroIds); }
    void AddChest(RewardChest chest) { chests.push_back(std::move(chest)); }
    void AddHeroPieces(const HeroDataId& hero, int32_t count);
    void AddRandomHeroPieces(int32_t stars, int32_t count);
    void AddUniversalHeroPieces(int32_t stars, int32_t count);

    int32_t TotalGold() const;
    // Builds a new list with each call, so a loop should keep the result rather than ask again.
    std::vector<ItemDataId> Items() const;                                  // with those of the chests
    // The list is new, but its pointers lead to the same runes.
    std::vector<std::shared_ptr<Rune>> Runes() const;                       // with those of the chests
    // Like the getters below, returns a reference into this object, which must outlive its use;
    // adding may invalidate iterators.
    const std::vector<RewardChest>& Chests() const { return chests; }
    const std::vector<HeroId>& Heroes() const { return heroes; }
    const std::vector<int32_t>& CaptureIndices() const { return captureIndices; }
    const std::vector<std::shared_ptr<const HeroPieceRewardData>>& HeroPieces() const { return heroPieces; }
private:
    // Private, because the text has to be in the form that HeroPieceRewardData parses.
    void AddHeroPieces(std::string_view piece, int32_t count);

    std::vector<ItemDataId> items;
    std::vector<std::shared_ptr<Rune>> runes;
    std::vector<int32_t> captureIndices;
    std::vector<HeroId> heroes;
    std::vector<RewardChest> chests;
    // Read-only once added; copies of the rewards share these objects.
    std::vector<std::shared_ptr<const HeroPieceRewardData>> heroPieces;
};

}
