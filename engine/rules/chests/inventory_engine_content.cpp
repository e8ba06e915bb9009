/*
 * Draws what a chest contains and writes it into the Chest. GenerateChestContent goes through the
 * tiers, lets each chance decide whether there is a card, picks a pool for it and leaves the card
 * to AddPoolItemToChest, which draws a category and has ChestCard add the reward. Gold and the
 * other amounts, summons and fixed scrolls follow without a pool. Each draw is taken under a name,
 * often with an index, and these belong to the result: renaming one changes what chests contain.
 * BoostChest uses the same card drawing for an extra chest.
 */
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"

#include <array>
#include <cmath>

// What is in a chest. All draws come from the player's noise and the chest's number, so the server finds the same.
namespace Qor::Engine {

// --- one card ---

static bool HasRange(const std::vector<int32_t>& range) { return range.size() > 1 && range[1] != 0; }

// The card being drawn: from which pool, with which runes.
struct ChestCard {
    // The card holds references only, so it must not outlive the chest, pool, lists and noise it
    // was made from. AddPoolItemToChest keeps it as a local for a single draw.
    Chest& Into;
    const ChestPoolData& Pool;
    const std::vector<RuneSetStat>& Sets;
    const std::vector<int32_t>& RuneQualityChances;
    const QorNoise& Noise;
    Metagame& Game;

    // Reads both ends of the range unchecked, so HasData must have accepted the category before.
    // The extra is added to the upper end handed to Between: {2, 5} with 1 asks for Between(2, 6).
    int32_t Within(std::string_view name, const std::vector<int32_t>& range, int32_t extra) const {
        return Noise[name].Between(range[0], range[1] + extra);
    }
    template<class List>
    auto* Pick(std::string_view name, const List& list) const {             // null from an empty list
        if (!list.empty()) return &Noise[name].PickOne(list);
        EngineLog.Error("Chest pool {0} has nothing for '{1}'", Pool.Id, name);
        // Both returns have to give the same pointer type for auto*, hence the cast of the null.
        return static_cast<typename List::const_pointer>(nullptr);
    }

    bool HasData(ChestCategory category) const;
    void Add(ChestCategory category) const;
    std::shared_ptr<Rune> DrawRune() const;
    std::shared_ptr<const HeroPieceRewardData> DrawHeroPiece() const;
};

// Tells whether the pool can supply the category at all; on false AddPoolItemToChest draws again.
// Items and summons pass without a check, so an empty item list is noticed only by Pick, which
// logs it and adds nothing.
bool ChestCard::HasData(ChestCategory category) const {
    switch (category) {
    case ChestCategory::Rune:
        if (!Sets.empty()) return true;
        EngineLog.Warning("Chest {0} got runes even though no RuneSetIds were given! Does the dungeon have chest with runes possible but no rune "
                          "sets? Getting new item.", Into.ChestData.Id);
        return false;
    case ChestCategory::Hero:
        if (!Pool.Heroes.empty()) return true;
        EngineLog.Warning("Chest {0} got hero even though no Heroes were given! Does the chest have hero chance > 0 but no heroes listed? Getting "
                          "new item.", Into.ChestData.Id);
        return false;
    // A range needs two entries and an upper end other than 0. An empty list or {0, 0} therefore
    // sends the draw on to another category.
    case ChestCategory::RuneShards: return HasRange(Pool.RuneShardRange);
    case ChestCategory::SoulShards: return HasRange(Pool.SoulShardRange);
    case ChestCategory::RuneEssence: return HasRange(Pool.RuneEssenceRange);
    case ChestCategory::LootTickets: return HasRange(Pool.LootTicketRange);
    case ChestCategory::HeroPiece: return !Pool.HeroPieces.empty();
    case ChestCategory::Scroll: return Pool.ScrollTypeRange.size() > 1;
    default: return true;
    }
}

std::shared_ptr<Rune> ChestCard::DrawRune() const {
    auto* rarity = Pick("RuneRarity", Pool.RuneRarityRange);
    auto* set = Pick("RuneSet", Sets);
    if (!rarity || !set) return nullptr;
    // Buckets count from 0 and qualities from 1. With chances {600, 300} out of 1000, a draw in
    // the remaining 100 gives bucket 2, so quality 3, which is more than the two chances and
    // becomes Normal. Empty chances end in Normal as well.
    int32_t quality = Noise["RuneQuality"].GetBucket(1000, RuneQualityChances) + 1;
    if (quality > int32_t(RuneQualityChances.size())) quality = int32_t(RuneQuality::Normal);  // the chances leave something open
    return std::make_shared<Rune>(Game, RuneRarity(*rarity), RuneQuality(quality), *set);
}

std::shared_ptr<const HeroPieceRewardData> ChestCard::DrawHeroPiece() const {
    auto& piece = Noise["HeroPiece"].PickOne(Pool.HeroPieces);
    // Without a maximum the config's own object is shared, which works because it is const. With
    // one, a new piece is parsed with the drawn count: Count 2 and MaxCount 5 ask for Between(2,
    // 6).
    if (piece->MaxCount <= 0) return piece;
    int32_t count = Noise["HeroPieceAmount"].Between(piece->Count, piece->MaxCount + 1);
    return std::make_shared<HeroPieceRewardData>(HeroPieceRewardData::ParseFromSheetValue(piece->RawPieceString, count));
}

// Expects a category that HasData has accepted, or Item. Rewards are added to what the chest
// already holds, since several cards can go into the same one.
void ChestCard::Add(ChestCategory category) const {
    switch (category) {
    case ChestCategory::Item:
        if (auto* item = Pick("Item", Pool.Items)) Into.Items.push_back(*item);
        break;
    case ChestCategory::Rune:
        if (auto rune = DrawRune()) Into.Runes.push_back(std::move(rune));
        break;
    case ChestCategory::RuneShards:
        Into.RuneShards.emplace_back(RuneShardType::Rune, Within("RuneShards", Pool.RuneShardRange, 0));
        break;
    case ChestCategory::SoulShards:
        Into.RuneShards.emplace_back(RuneShardType::Soul, Within("SoulShards", Pool.SoulShardRange, 0));
        break;
    case ChestCategory::Scroll: {
        auto type = ScrollType(Within("Scrolls", Pool.ScrollTypeRange, 1));
        Into.Scrolls.emplace_back(type, Noise["ScrollElement"].PickOne(MainElements));
        break;
    }
    case ChestCategory::HonorSummon: Into.HonorSummons++; break;
    case ChestCategory::RareSummon: Into.RareSummons++; break;
    case ChestCategory::Hero:
        Into.Heroes.push_back(Game.HeroEngine->CreateRewardHero(Noise["Hero"].PickOne(Pool.Heroes), 1));
        break;
    case ChestCategory::RuneEssence: {
        int32_t amount = Within("EssenceAmount", Pool.RuneEssenceRange, 1);
        static constexpr std::array essences = {RuneEssence::Red, RuneEssence::Blue, RuneEssence::Green, RuneEssence::White, RuneEssence::Black};
        Into.Essences.emplace_back(Noise["EssenceType"].PickOne(essences), amount);
        break;
    }
    case ChestCategory::HeroPiece: Into.HeroPieces.push_back(DrawHeroPiece()); break;
    case ChestCategory::LootTickets: Into.LootTickets += Within("LootTickets", Pool.LootTicketRange, 0); break;
    }
}

// In the order of the categories, out of 100.
static std::array<int32_t, 11> Chances(const ChestPoolData& pool) {
    // The position of a chance is cast to ChestCategory, so bucket 1 means Rune. A new category
    // needs its chance at the same position here and a larger array.
    return {pool.ItemChance,       pool.RuneChance, pool.RuneShardChance,   pool.SoulShardChance, pool.ScrollChance,    pool.HonorSummonChance,
            pool.RareSummonChance, pool.HeroChance, pool.RuneEssenceChance, pool.HeroPieceChance, pool.LootTicketChance};
}

ChestCategory InventoryEngine::AddPoolItemToChest(Chest& chest, const ChestPoolData& pool, const std::vector<RuneSetStat>& sets,
                                                  const std::vector<int32_t>& runeQualityChances, const QorNoise& noise) {
    // What the caller passes goes before the pool's own sets and chances; an empty list means that
    // the pool decides.
    ChestCard card{chest, pool, sets.empty() ? pool.RuneSets : sets, runeQualityChances.empty() ? pool.RuneQualityChances : runeQualityChances, noise,
              metagame};
    auto chances = Chances(pool);
    auto drawn = ChestCategory::Item;                                       // when a hundred draws find nothing
    for (int32_t attempt = 1; attempt < 100; attempt++) {
        // The attempt is part of the draw's name, so that a repeated draw can turn out
        // differently.
        size_t bucket = size_t(noise["PoolItem"][attempt].GetBucket(100, chances));
        // Bucket 11, the number of chances, means that they add up to less than 100 and the draw
        // fell into the rest. With a sum of 80, that happens for the last 20, and the next attempt
        // follows.
        if (bucket == chances.size() || !card.HasData(ChestCategory(bucket))) continue;
        drawn = ChestCategory(bucket);
        break;
    }
    EngineLog.Debug("PoolDataId: {0}, PoolItem: {1}", pool.Id, drawn);
    card.Add(drawn);
    return drawn;
}

// --- a whole chest ---

struct Tier {
    // The name is more than a label: it begins the names of the tier's draws, such as
    // "CommonChance" and "CommonPoolIndex". The member pointers let one loop serve the four tiers.
    std::string Name;
    std::vector<int32_t> ChestData::*Chances, ChestData::*PoolChances;
    std::vector<ChestPoolDataId> ChestData::*Pools;
};
static const Tier tiers[] = {
    {"Common", &ChestData::CommonChances, &ChestData::CommonPoolChances, &ChestData::CommonPools},
    {"Rare", &ChestData::RareChances, &ChestData::RarePoolChances, &ChestData::RarePools},
    {"Epic", &ChestData::EpicChances, &ChestData::EpicPoolChances, &ChestData::EpicPools},
    {"Legendary", &ChestData::LegendaryChances, &ChestData::LegendaryPoolChances, &ChestData::LegendaryPools},
};

// An amount that is either given or not: one draw decides on the chance, a second one on how much
// between Min and Max goes into the chest's field.
struct Purse {
    std::string ChanceName, AmountName;
    int32_t ChestData::*Chance, ChestData::*Min, ChestData::*Max;
    int32_t Chest::*Amount;
    const char* Log;
};
static const Purse purses[] = {
    {"GoldChance", "GoldAmount", &ChestData::GoldChance, &ChestData::GoldMin, &ChestData::GoldMax, &Chest::Gold, "Gold!"},
    {"GemChance", "GemAmount", &ChestData::GemChance, &ChestData::GemMin, &ChestData::GemMax, &Chest::Gems, "Gems!"},
    {"HonorChance", "HonorAmount", &ChestData::HonorChance, &ChestData::HonorMin, &ChestData::HonorMax, &Chest::Honor, "Honor!"},
    {"PvpPointChance", "PvpPointAmount", &ChestData::PvpPointsChance, &ChestData::PvpPointsMin, &ChestData::PvpPointsMax, &Chest::PvPPoints,
     "PvPPoints!"},
};

// Depends just on the player's noise and the chest's number, so asking again for the same chest
// starts from the same root. BoostChest relies on this and draws under "AdPool", a name which
// GenerateChestContent does not use.
static QorNoise RootNoise(const Metagame& metagame, const Chest& chest) { return metagame.NewPlayerNoise()[std::to_string(chest.IdNumber)]; }

// Adds to the chest without clearing it, so it must run once per chest; a second run would add the
// rewards again.
void InventoryEngine::GenerateChestContent(Chest& chest) {
    auto& kind = chest.ChestData;
    auto noise = RootNoise(metagame, chest);
    for (auto& tier : tiers) {
        auto& pools = kind.*tier.Pools;
        // Each entry is a card with its own chance: {100, 25} means up to two cards, the second in
        // a quarter of the cases.
        for (int32_t i = 0; i < int32_t((kind.*tier.Chances).size()); i++) {
            if (!noise[tier.Name + "Chance"][i].WithPercentage((kind.*tier.Chances)[size_t(i)])) continue;
            if (pools.empty()) {
                EngineLog.Error("Chest {0} has no pools for '{1}'", kind.Id, tier.Name);
                break;
            }
            // A draw beyond the sum of the chances gives their count as bucket, and the limit
            // keeps the index inside the list. With chances {70, 20} and two pools, bucket 2
            // becomes index 1, the last pool.
            size_t pool = size_t(noise[tier.Name + "PoolIndex"][i].GetBucket(100, kind.*tier.PoolChances));
            AddPoolItemToChest(chest, conf.chestPools.At(pools[std::min(pool, pools.size() - 1)]), chest.RuneSetStats, chest.RuneQualityChances,
                               noise[tier.Name + "Pool"][i]);
        }
    }
    for (auto& purse : purses) {
        if (!noise[purse.ChanceName].WithPercentage(kind.*purse.Chance)) continue;
        chest.*purse.Amount += noise[purse.AmountName].Between(kind.*purse.Min, kind.*purse.Max);
        EngineLog.Debug(purse.Log);
    }
    auto addSummons = [&](const std::vector<int32_t>& chances, const std::string& name, int32_t& summons) {
        for (int32_t i = 0; i < int32_t(chances.size()); i++) {
            if (!noise[name][i].WithPercentage(chances[size_t(i)])) continue;
            summons++;
            EngineLog.Debug(name + "!");
        }
    };
    addSummons(kind.HonorSummonChances, "HonorSummon", chest.HonorSummons);
    addSummons(kind.RareSummonChances, "RareSummon", chest.RareSummons);
    // These scrolls are given without a chance. Where the list of elements is shorter, the rest is
    // drawn: three types with one element leave two to the noise.
    for (size_t i = 0; i < kind.ScrollTypes.size(); i++)
        chest.Scrolls.emplace_back(kind.ScrollTypes[i], i < kind.ScrollElements.size() ? kind.ScrollElements[i]
                                                                                       : noise["Scroll"][int32_t(i)].PickOne(MainElements));
}

std::shared_ptr<Chest> InventoryEngine::BoostChest(const Chest& chest) {
    auto& kind = chest.ChestData;
    auto extra = std::make_shared<Chest>(chest.IdNumber, kind, chest.RuneQualityChances, chest.RuneSetStats, clock);
    // Rounded down: 150 gold at 25 percent is 37.5, so 37.
    extra->Gold = int32_t(std::floor(float(chest.Gold) * (float(kind.AdGoldPercentage) / 100)));
    if (!kind.AdPool.IsEmpty())
        AddPoolItemToChest(*extra, conf.chestPools.At(kind.AdPool), chest.RuneSetStats, chest.RuneQualityChances, RootNoise(metagame, chest)["AdPool"]);
    // Must come after gold and pool item are in, because this is what gives them to the player.
    // The extra chest is not put into the map of chests, so GetChest can't find it by way of this
    // method.
    player.ClaimChestRewards(*extra, "chest_ad_boost", kind.Id.StringValue());
    return extra;
}

}
