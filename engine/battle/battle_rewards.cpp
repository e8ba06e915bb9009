/*
 * Turns a defeated monster into a captured hero, currency, PvP points or loot. TryCaptureHero and
 * AddReward are separate steps on the same monster noise: the first handles heroes that join the
 * player, the second tries capture currency, then PvP points, then the loot table, and stops at
 * the first that applies. Gains are booked in the shared DungeonRewards of the whole run, while
 * AddReward also returns a small set with what this one monster gave. Both have to be updated
 * together, or the total and the per-monster reports drift apart.
 */
#include "engine/battle/battle_engine.h"

#include "core/log.h"
#include "engine/battle/room.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/pvp_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/rune.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/dungeon_engine.h"

#include <algorithm>
#include <array>
#include <cmath>

// What a defeated monster leaves. Every draw is a named child of the monster's own noise, so the server finds the same.
namespace Qor::Engine {

// --- captures ---

float BattleEngine::ChanceToCapture(const MonsterData& monster) const {
    // The event is looked up only in key portals. While it is active, a chance of 2 becomes 3.
    bool bonus = DungeonData.IsKeyPortal() && Metagame.ConfigEventEngine->GetActiveKeyPortalBonusDropEvent();
    return bonus ? monster.ChanceToCaptureNew * 1.5f : monster.ChanceToCaptureNew;
}

// The chance is in percent and is drawn in millionths: 2.5 becomes 25000 of 1000000. Anything
// finer than a ten-thousandth of a percent is cut off. TryCaptureHero and AddCaptureReward both
// use this child of the monster's noise, so they consult the same draw.
bool BattleEngine::DrawCapture(float percentage, const QorNoise& noise) {
    return noise["Capture"].WithChanceOf(int32_t(std::floor(percentage * 10000.0f)), 1000000);
}

const Hero* BattleEngine::TryCaptureHero(const MonsterData& monster, int32_t captureIndex, const QorNoise& noise) {
    // A negative index rules out a capture, as does a flag already cleared by an earlier one.
    if (captureIndex < 0 || !DungeonRewards->CanCaptureMonster) return nullptr;
    auto* kind = Conf.heroes.Find(monster.CaptureId);
    if (!kind || !kind->CaptureLootId.IsEmpty()) return nullptr;            // it leaves loot instead
    if (!DrawCapture(ChanceToCapture(monster), noise)) return nullptr;

    auto& levels = monster.CaptureLevelRange;
    // Both bounds are raised to at least 1. A range of 3 to 5 passes 3 and 6 to Between, and a
    // range of 0 to 0 passes 1 and 1.
    int32_t level = noise["Level"].Between(std::max(1, levels.at(0)), std::max(1, levels.at(1) + 1));
    // The hero joins the player's heroes first, as the reward refers to it by the id of the added
    // object.
    auto& hero = Metagame.HeroEngine->Add(Hero::CreateRewardHero(Conf, HeroId::CreateUnique("reward_hero"), monster.CaptureId, level, noise));
    DungeonRewards->AddHero(hero.Id, captureIndex);
    // Blocks further captures until the flag is set again, which SimulateDungeon does at the start
    // of each room.
    DungeonRewards->CanCaptureMonster = false;
    return &hero;
}

// --- rewards ---

BattleEngine::MonsterReward BattleEngine::AddReward(const MonsterData& monster, const QorNoise& noise) {
    // The set for this monster carries the same dungeon name as the running total but starts
    // separately from it.
    MonsterReward reward = {RewardType::Nothing, std::make_shared<Engine::DungeonRewards>(DungeonRewards->DungeonName)};
    reward.Type = AddCaptureReward(monster, noise, *reward.Rewards);
    // Capture currency replaces the ordinary loot, and a monster of type None can leave nothing
    // else.
    if (reward.Type != RewardType::Nothing || monster.Type == MonsterType::None) return reward;
    if (monster.Type == MonsterType::PvP) {
        reward.Rewards->PvPPoints += AddPvPRewards(monster);
        reward.Type = RewardType::PvPPoints;
        return reward;
    }
    // A normal monster with 3 stars uses the table "3Star"; other types use the table named after
    // the type.
    LootChanceDataId table(monster.Type == MonsterType::Normal ? Format("{0}Star", monster.Stars) : NameOf(monster.Type));
    reward.Type = RandomizeReward(Conf.lootChances.At(table), monster, noise, *reward.Rewards);
    return reward;
}

// Monsters whose hero can't join the player leave currency on the same draw; any number of them in a room.
RewardType BattleEngine::AddCaptureReward(const MonsterData& monster, const QorNoise& noise, Engine::DungeonRewards& rewards) {
    auto* kind = Conf.heroes.Find(monster.CaptureId);
    if (!kind || kind->CaptureLootId.IsEmpty() || !DrawCapture(ChanceToCapture(monster), noise)) return RewardType::Nothing;

    auto& loot = Conf.heroCaptureLootDatas.At(kind->CaptureLootId);
    // The member pointer selects the same balance in both sets: the total grows by the amount, the
    // monster's own set receives just that amount. The amount has its own noise child, named after
    // the reward type.
    auto add = [&](RewardType type, int32_t Engine::DungeonRewards::*balance, int32_t min, int32_t max) {
        int32_t amount = noise[NameOf(type)].Between(min, max);
        (*DungeonRewards).*balance += amount;
        rewards.*balance = amount;
        return type;
    };
    // The order here defines the case numbers below, so the two must be changed together.
    std::array chances = {loot.EvolveCurrencyChance, loot.PremiumEvolveCurrencyChance, loot.GoldChance};
    switch (noise["RewardType"].GetBucket(100, chances)) {
    case 0: return add(RewardType::EvolveCurrency, &Engine::DungeonRewards::EvolveCurrency, loot.EvolveCurrencyMin, loot.EvolveCurrencyMax);
    case 1: return add(RewardType::PremiumEvolveCurrency, &Engine::DungeonRewards::PremiumEvolveCurrency, loot.PremiumEvolveCurrencyMin,
                       loot.PremiumEvolveCurrencyMax);
    case 2: return add(RewardType::Gold, &Engine::DungeonRewards::Gold, loot.GoldMin, loot.GoldMax);
    default: return RewardType::Nothing;
    }
}

int32_t BattleEngine::AddPvPRewards(const MonsterData& monster) {
    int32_t points = Conf.GetPvpPointsForEnemyStars(monster.Stars);
    DungeonRewards->PvPPoints += points;
    // The party index records which opponent fell. The points go to the total here, and AddReward
    // copies them into the monster's own set.
    DungeonRewards->KilledPvpHeroIndices.push_back(monster.PvpPartyIndex);
    return points;
}

// --- loot tables ---

// Of 10000. Runes, items and money have no weight of their own in the draw: they come from chests and captures. The server
// draws with the same weights.
static std::array<int32_t, 5> LootWeights(const LootChanceData& chances) {
    // Percent to ten-thousandths: 12.5 becomes 1250. Rounding, not truncating, keeps a float
    // product that lands just under a whole number from losing one.
    auto weight = [](float percentage) { return int32_t(std::lrintf(percentage * 100)); };
    return {weight(chances.Nothing), 0, 0, 0, weight(chances.Chest)};
}

RewardType BattleEngine::RandomizeReward(const LootChanceData& lootChances, const MonsterData& monster, const QorNoise& noise,
                                         Engine::DungeonRewards& rewards) {
    // The values are positions in the array from LootWeights, so both must list the outcomes in
    // the same order.
    enum Outcome { Nothing, Rune, Item, Money, Chest };
    EngineLog.Debug("Randomizing rewards... LootChanceData: {0}", lootChances);
    int32_t outcome = noise["Reward"].GetBucket(10000, LootWeights(lootChances));
    // A copy, so that adding the room's drops leaves the dungeon's configuration unchanged.
    // Without a current room only the dungeon's drops remain.
    std::vector<ItemDataId> items = DungeonData.ItemDrops;
    if (room) items.insert(items.end(), room->Data.ItemDrops.begin(), room->Data.ItemDrops.end());
    if (outcome == Item && items.empty()) outcome = Money;

    switch (outcome) {
    case Nothing:
        EngineLog.Debug("Got Nothing!");
        return RewardType::Nothing;
    case Rune: {
        EngineLog.Debug("Got Runes!");
        if (DungeonData.RuneSetStats.empty() && !Setup.PvpSeasonData) return RewardType::Nothing;
        auto rune = GetRuneReward(lootChances, noise);
        DungeonRewards->AddRune(rune);
        rewards.AddRune(std::move(rune));
        return RewardType::Rune;
    }
    case Item: {
        EngineLog.Debug("Got Items!");
        auto& item = noise["Item"].PickOne(items);
        DungeonRewards->AddItem(item);
        rewards.AddItem(item);
        return RewardType::Item;
    }
    case Money:
        EngineLog.Debug("Got Money!");
        rewards.Gold = noise["Gold"].Between(monster.GoldDropMin, monster.GoldDropMax);
        DungeonRewards->Gold += rewards.Gold;
        return RewardType::Gold;
    case Chest: {
        EngineLog.Debug("Got a Chest!");
        // A dungeon without chest gold gives no chest, even though one was drawn.
        if (DungeonData.BattleChestGoldReward == 0) return RewardType::Nothing;
        RewardChest chest;                                                  // with 90 to 110 % of the dungeon's gold
        // The roll is in thousandths: gold of 250 with a roll of 1100 gives 275. The product is
        // formed in 64 bits because gold of 3000000 times 1100 already exceeds 32 bits.
        chest.Gold += int32_t(CeilDivide(int64_t(DungeonData.BattleChestGoldReward) * noise["ChestGold"].Between(900, 1100), 1000));
        // The total must get its chest before the move on the next line gives the object away.
        DungeonRewards->AddChest(chest);
        rewards.AddChest(std::move(chest));
        return RewardType::Chest;
    }
    default:
        EngineLog.Warning("Didn't get anything, shouldn't happen! LootChances: {0}", lootChances);
        return RewardType::Nothing;
    }
}

// --- runes ---

std::shared_ptr<Rune> BattleEngine::GetRuneReward(const LootChanceData& lootChances, const QorNoise& noise) const {
    auto rarity = Rune::GetRandomRarity(lootChances, noise["RuneRarity"]);
    // Buckets count from 0 but qualities from 1, hence the added 1: bucket 2 is quality 3.
    auto quality = RuneQuality(noise["RuneQuality"].GetBucket(1000, Metagame.DungeonEngine->GetRuneQualityChances(DungeonData)) + 1);
    // The season's set is used only in a PvP battle with season data whose set exists in the
    // configuration. Otherwise the set is drawn from the dungeon's own.
    bool hasSeasonSet = !Setup.PvpBattleId.empty() && Setup.PvpSeasonData && Conf.runeSets.Contains(Setup.PvpSeasonData->SeasonEndRuneSet);
    auto set = hasSeasonSet ? Setup.PvpSeasonData->SeasonEndRuneSet : noise["RuneSet"].PickOne(DungeonData.RuneSetStats);
    return std::make_shared<Rune>(Metagame, rarity, quality, set);
}

}
