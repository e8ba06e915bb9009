/*
 * Prices and crafts runes, then tunes them while they are in crafting. TryCraftRune checks each
 * cost, pays, creates the rune with a crafting state and sends the request; CraftRuneResponse
 * later hands the id to the waiting callback. The crafting state holds the number of tunings and
 * the charge, and TryTuneRune needs it for price and chances. RuneFinish removes it, which ends
 * the tuning. Changes are made here first and then sent along with the state from before them.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "engine/rules/waiting.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// --- what crafting costs ---

enum class Resource { Gold, RuneShards, SoulShards, Symbols }; // their places in the lists of the configuration

// Picks the list for the craft type, then the place for the resource: Mid with SoulShards reads
// MidCraftResources.at(2). A list that is too short throws.
static int32_t Price(const QorConfig& conf, RuneCraftType craft, Resource resource) {
    // Pointers to members, indexed by the craft type, so their order has to match the values from
    // Low to High.
    static constexpr std::vector<int32_t> RuneGlobalData::*byType[] = {
        &RuneGlobalData::LowCraftResources, &RuneGlobalData::MidCraftResources, &RuneGlobalData::HighCraftResources};
    // Has to come before the array is indexed, since a type outside the range would read past its
    // end.
    if (craft < RuneCraftType::Low || craft > RuneCraftType::High)
        throw std::invalid_argument(Format("Runes aren't crafted as {0}", craft));
    return ((*conf.runeGlobals).*byType[size_t(craft)]).at(size_t(resource));
}

int32_t RuneEngine::RuneCraftingGoldCost(RuneCraftType craft) const { return Price(conf, craft, Resource::Gold); }
int32_t RuneEngine::RuneCraftingShardCost(RuneCraftType craft, RuneShardType shard) const {
    // Any shard type other than Soul gets the price for rune shards.
    return Price(conf, craft, shard == RuneShardType::Soul ? Resource::SoulShards : Resource::RuneShards);
}
int32_t RuneEngine::RuneCraftingSymbolCost(RuneCraftType craft) const { return Price(conf, craft, Resource::Symbols); }

// The simplest runes take none; the others two kinds each.
std::vector<std::pair<RuneEssence, int32_t>> RuneEngine::RuneCraftingEssences(RuneCraftType craft, RuneSetStat setStat) const {
    if (craft == RuneCraftType::Low) return {};
    auto& set = conf.runeSets.At(setStat);
    std::vector<std::pair<RuneEssence, int32_t>> essences;
    // Both crafts share one list for each set: Mid takes places 0 and 1, High takes 2 and 3.
    // Shorter lists make at() throw.
    size_t first = craft == RuneCraftType::Mid ? 0 : 2;
    for (size_t i = first; i < first + 2; i++) essences.emplace_back(set.CraftingEssenceTypes.at(i), set.CraftingEssenceCounts.at(i));
    return essences;
}

RuneRarity RuneEngine::RuneMinimumCraftRarity(RuneCraftType craft) const {
    auto& chances = RuneCraftChances(conf, craft);
    // The chances stand in order of rarity, beginning with the value 1. With chances 0, 0, 30, 70
    // the first positive one is at place 2, which gives the rarity with value 3. If none is
    // positive, the answer is Common.
    auto first = std::ranges::find_if(chances, [](int32_t chance) { return chance > 0; });
    return first == chances.end() ? RuneRarity::Common : RuneRarity(first - chances.begin() + 1);
}

bool RuneEngine::CanCraftRune(RuneCraftType craft, RuneSetStat set) const {
    auto hasShards = [&](RuneShardType type) { return player.GetRuneShardCount(type) >= RuneCraftingShardCost(craft, type); };
    // Has to stay in line with the checks in TryCraftRune, or the two would disagree on whether a
    // rune can be crafted.
    return player.Gold() >= RuneCraftingGoldCost(craft) && hasShards(RuneShardType::Rune) && hasShards(RuneShardType::Soul) &&
           player.RuneSymbolCount(set) >= RuneCraftingSymbolCost(craft) &&
           std::ranges::all_of(RuneCraftingEssences(craft, set),
                               [&](auto& needed) { return player.RuneEssenceCount(needed.first) >= needed.second; });
}

// --- crafting ---

bool RuneEngine::TryCraftRune(RuneCraftType craft, RuneSetStat set, std::function<void(bool, RuneId)> callback) {
    int32_t gold = RuneCraftingGoldCost(craft), symbols = RuneCraftingSymbolCost(craft);
    auto essences = RuneCraftingEssences(craft, set);
    // All costs are checked before the first is taken, so a refusal never leaves the player with
    // part of them paid. The comma runs Refuse and then returns false.
    if (player.Gold() < gold) return Refuse("NotEnoughGold", {gold, player.Gold()}), false;
    for (auto shard : {RuneShardType::Rune, RuneShardType::Soul})
        if (player.GetRuneShardCount(shard) < RuneCraftingShardCost(craft, shard)) return Refuse("NotEnoughShards"), false;
    if (player.RuneSymbolCount(set) < symbols) return Refuse("NotEnoughRuneSymbols", {GetLocalization(Format("stat.{0}", set))}), false;
    for (auto& [essence, count] : essences)
        if (player.RuneEssenceCount(essence) < count)
            return Refuse("NotEnoughRuneEssence", {GetLocalization(Format("runeessences.{0}", essence))}), false;

    auto scope = callbacks.UseTrackingInstance(TrackingInstance::craft_rune);
    // Has to be taken before the first cost is consumed, because SendChange gets it as the state
    // before the change.
    auto before = player.StateBefore();
    auto type = Str::ToLowerInvariant(NameOf(craft));
    Econ econ{TrackingSource::crafting_menu, "craft_rune_" + type, type, TargetCategory::rune_craft_type};
    // The results of these calls aren't looked at, since the checks above have already established
    // that the player has enough.
    player.TryConsumeGold(gold, econ);
    for (auto shard : {RuneShardType::Rune, RuneShardType::Soul}) player.TryConsumeShards(shard, RuneCraftingShardCost(craft, shard), econ);
    player.TryConsumeRuneSymbols(set, symbols, econ);
    for (auto& [essence, count] : essences) player.TryConsumeRuneEssence(essence, count, econ);
    auto rune = std::make_shared<Rune>(metagame, craft, set);
    player.GiveRune(rune, econ);
    // This state is what allows tuning; without it CanBeTuned gives false and RuneTuneCost throws.
    player.AddRuneCraftingState(rune->Id());

    Pb::Messages::C2S_CraftRune request;
    request.CraftType = Pb::Game::RuneEnum::RuneCraftType(craft);
    request.RuneSetStat = Pb::Game::RuneSetEnum::RuneSetStat(set);
    SendChange(std::move(before), std::move(request));
    // One achievement counts each crafted rune, the next only those of this craft type.
    metagame.AchievementEngine->ProgressAllValid("RuneCrafter", 1, econ.Source, "craft_rune");
    metagame.AchievementEngine->ProgressAllValid(Format("Rune{0}Crafter", craft), 1, econ.Source, econ.Action);
    // Kept until CraftRuneResponse. Crafting again before then replaces the callback that is
    // waiting.
    metagame.PendingServer.RuneCraftingAction = std::move(callback);
    return true;
}

Routine RuneEngine::CraftRuneResponse(const Engine::CraftRuneResponse& action) {
    TellWaiting(metagame.PendingServer.RuneCraftingAction, true, action.RuneId);
    co_return;
}

// Without its crafting state the rune fails CanBeTuned from now on, even if it had tunings left.
void RuneEngine::RuneFinish(const RuneId& rune) {
    auto before = player.StateBefore();
    player.RemoveRuneCraftingState(rune);
    Pb::Messages::C2S_FinishRune request;
    request.RuneId = rune.StringValue();
    SendChange(std::move(before), std::move(request));
}

// --- tuning: each failure charges the rune, which makes a success more likely ---

static constexpr int32_t maxTunes = 10;

int32_t RuneEngine::RuneTuneMaxCharge(const RuneId& rune) const { return GetRune(rune)->RuneQualityGlobals().TuneMaxCharge; }
int32_t RuneEngine::RuneTuneCost(const RuneId& rune) const {
    auto* crafting = player.GetRuneCraftingState(rune);
    if (!crafting) throw std::invalid_argument(Format("The rune '{0}' is not in crafting.", rune));
    // The number of earlier tunings picks the price from the list for the rune's rarity, so the
    // first tuning costs the entry at place 0.
    return AtOrLast(GetRune(rune)->RuneRarityGlobals().TuneCosts, crafting->TimesTuned);
}

// The charge as a percentage of the maximum, rounded down and cut at 100: 250 of 1000 gives 25, 1
// of 3 gives 33, and 1500 of 1000 gives 100.
int32_t RuneEngine::RuneExtraChance(int64_t tuneCharge, int64_t tuneMaxCharge) {
    // The lower limit on the maximum also prevents a division by zero. Values outside the limits
    // are logged and add no chance.
    if (tuneCharge <= 10000 && tuneMaxCharge >= 1 && tuneMaxCharge <= 10000)
        return int32_t(std::min<int64_t>(100, tuneCharge * 100 / tuneMaxCharge));
    EngineLog.Error("Can't calculate rune extra changes with tuneCharge {0} and tuneMaxCharge {1}", tuneCharge, tuneMaxCharge);
    return 0;
}

static bool TuneSucceeds(const Rune& rune, const Pb::Game::RuneCraftingState& crafting, const QorNoise& noise) {
    auto& quality = rune.RuneQualityGlobals();
    // Two draws under different names: the fixed chance of the quality first, then the extra
    // chance from the charge only if that misses. With 20 and 25 percent, independent draws would
    // succeed 40 percent of the time. TimesTuned is part of the key, so each attempt asks for its
    // own draw.
    return noise["tune"][crafting.TimesTuned].WithPercentage(quality.TuneChance) ||
           noise["tune_extra"][crafting.TimesTuned].WithPercentage(RuneEngine::RuneExtraChance(crafting.TuneCharge, quality.TuneMaxCharge));
}

static int32_t DrawCharge(const RuneGlobalData& globals, const Pb::Game::RuneCraftingState& crafting, const QorNoise& noise) {
    auto bucket = size_t(noise["tune_charge"][crafting.TuneCharge][crafting.TimesTuned].GetBucket(100, globals.TuneChargeChances));
    // A bucket without an amount adds no charge: with amounts 10 and 50, bucket 1 gives 50 and
    // bucket 2 gives 0. A negative bucket would become a huge size_t and give 0 too.
    return bucket < globals.TuneChargeAmounts.size() ? globals.TuneChargeAmounts[bucket] : 0;
}

// The bonuses keep their stats; their values are drawn within the range of the new quality.
static void RaiseQuality(Rune& rune) {
    // Comes first, because the values drawn below depend on the new quality. CanBeTuned has to
    // rule out Masterwork beforehand, as there is no check here.
    rune.Quality = RuneQuality(int32_t(rune.Quality) + 1);
    for (int32_t i = 0; i < int32_t(rune.SecondaryBonuses.size()); i++) {
        auto& bonus = rune.SecondaryBonuses[size_t(i)];
        bonus.BaseValue = rune.RandomSecondaryBonusValue(i, bonus.Stat, rune.SecondaryBonusType(i), bonus.HiddenRank);
    }
    auto count = int32_t(rune.SecondaryBonuses.size());
    // Adds at most one bonus. A rune with 3 that may now have 4 gets one for place 3; one that
    // already has its full number gets none.
    if (count < rune.SecondaryBonusCount(rune.Level))
        rune.SecondaryBonuses.push_back(rune.RandomSecondaryBonus(count, rune.SecondaryBonuses));
}

bool RuneEngine::CanBeTuned(const RuneId& id) const {
    auto rune = player.GetCollectedRune(id);
    auto* crafting = player.GetRuneCraftingState(id);
    // With 9 tunings done a tenth is still allowed; after 10 it is refused, whatever the charge.
    return rune && crafting && crafting->TimesTuned < maxTunes && rune->Quality < RuneQuality::Masterwork;
}

RuneModificationResult RuneEngine::TryTuneRune(const RuneId& id, std::function<void(RuneId, RuneModificationResult)> callback) {
    // Comes before GetRune and the use of crafting, which would throw or be null for an unsuitable
    // rune. The callback isn't called here.
    if (!CanBeTuned(id)) return RuneModificationResult::Fail;
    auto rune = GetRune(id);
    auto* crafting = player.GetRuneCraftingState(id);

    auto scope = callbacks.UseTrackingInstance(TrackingInstance::tune_rune);
    auto before = player.StateBefore();
    int32_t cost = RuneTuneCost(id);
    if (!player.TryConsumeGems(cost, {TrackingSource::crafting_menu, "tune_rune", Currency::OneRune(*rune).Name, TargetCategory::rune})) {
        // Runs later, so it holds copies of the id and the callback. The rune may have been
        // finished or changed meanwhile, hence the new check; on failure the callback is told,
        // since the caller has only had Pending. A retry starts from the beginning with a fresh
        // price and state.
        auto retry = [this, id, callback] {
            if (CanBeTuned(id))
                TryTuneRune(id, callback);
            else if (callback)
                callback(id, RuneModificationResult::Fail);
        };
        metagame.ShopEngine->AskForGems(cost, retry);
        return RuneModificationResult::Pending;
    }
    auto noise = metagame.NewPlayerNoise()[id];
    // Drawn before the quality is raised, because both chances belong to the old quality.
    bool success = TuneSucceeds(*rune, *crafting, noise);
    if (success) RaiseQuality(*rune);
    // A success empties the charge, a failure adds to it: 250 plus a drawn 50 makes 300, which
    // with a maximum of 1000 lifts the next extra chance from 25 to 30 percent.
    int32_t charge = success ? 0 : crafting->TuneCharge + DrawCharge(*conf.runeGlobals, *crafting, noise);
    // Successes count as tunings too, so both outcomes use up one of maxTunes and move the price
    // on.
    player.UpdateRuneCraftingState(id, crafting->TimesTuned + 1, charge);

    Pb::Messages::C2S_TuneRune request;
    request.RuneId = id.StringValue();
    // The request names only the rune; the outcome has already been drawn and applied here, so the
    // callback can be called at once.
    SendChange(std::move(before), std::move(request));
    auto result = success ? RuneModificationResult::Success : RuneModificationResult::Fail;
    if (callback) callback(id, result);
    return result;
}

}
