/*
 * Declares the engine for a rune's whole life, from crafting and tuning through upgrades to
 * dismantling. The cost methods only read, while the methods with "Try" in their names test the
 * conditions themselves and change the player's state. Where a callback is taken, the outcome may
 * come later than the return, either with a server response or after the player has got more gems.
 */
#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "engine/player/hero.h"

#include <functional>

namespace Qor::Engine {

// Runes: what they cost and add, crafting and tuning, level-up, bonus upgrades and resets, dismantling.
class RuneEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;
    std::vector<RuneSetStat> GetEssenceSourceSets(RuneEssence essence) const;
    void EquipRune(const RuneId& rune, const HeroId& hero);                 // these two without a request: InventoryEngine has those
    void UnequipRune(const RuneId& rune);

    // --- crafting and tuning (rune_engine_craft.cpp) ---
    int32_t RuneCraftingGoldCost(RuneCraftType craft) const;
    int32_t RuneCraftingShardCost(RuneCraftType craft, RuneShardType shard) const;
    int32_t RuneCraftingSymbolCost(RuneCraftType craft) const;
    // Empty for the low craft, two kinds for the others.
    std::vector<std::pair<RuneEssence, int32_t>> RuneCraftingEssences(RuneCraftType craft, RuneSetStat set) const;
    RuneRarity RuneMinimumCraftRarity(RuneCraftType craft) const;
    // Tests the same conditions as TryCraftRune, but without telling the player what is missing.
    bool CanCraftRune(RuneCraftType craft, RuneSetStat set) const;
    // True means that the costs are paid and the request is sent. The callback gets the new id
    // once CraftRuneResponse runs; after false it is dropped.
    bool TryCraftRune(RuneCraftType craft, RuneSetStat set, std::function<void(bool, RuneId)> callback);
    Routine CraftRuneResponse(const Engine::CraftRuneResponse& action);
    void RuneFinish(const RuneId& rune);                                    // it needs no more tuning
    // Pending means that gems were missing and the player has been asked; the outcome then comes
    // through the callback. A rune that can't be tuned returns Fail at once without calling it.
    RuneModificationResult TryTuneRune(const RuneId& rune, std::function<void(RuneId, RuneModificationResult)> callback);
    int32_t RuneTuneMaxCharge(const RuneId& rune) const;
    // Throws for a rune that is not in crafting, because the price depends on how often it has
    // been tuned.
    int32_t RuneTuneCost(const RuneId& rune) const;
    // In percent, from 0 to 100 for charges that aren't negative.
    static int32_t RuneExtraChance(int64_t tuneCharge, int64_t tuneMaxCharge);

    // --- upgrades and resets (rune_engine_upgrade.cpp) ---
    bool RuneCanModify(const RuneId& rune) const;                           // not too often already
    bool TryLevelUpRune(const RuneId& rune);                                // true only when its level rose
    RuneModificationResult TryUpgradeRuneBonus(const RuneId& rune, const RuneId& sacrifice, int32_t bonus, RewardData& sacrificeReward);
    const std::vector<int32_t>& GetRuneBonusUpgradeChances(int32_t qualityDifference) const;
    RuneModificationResult TryResetRuneBonus(const RuneId& rune, int32_t bonus, std::function<void(RuneModificationResult)> callback);
    RuneModificationResult TryResetRune(const RuneId& rune, std::function<void(RuneModificationResult)> callback);
    RuneModificationResult TryResetRuneModifications(const RuneId& rune, const RuneId& sacrifice);
    Routine ResetRuneBonusResponse(const Engine::ResetRuneBonusResponse& action);
    Routine ResetRuneResponse(const Engine::ResetRuneResponse& action);

    // --- dismantling (rune_engine_dismantle.cpp) ---
    struct Dismantling {
        bool RequireConfirmation = true;
        bool SendEvents = true;
        // The struct is passed by value, but this still points to the caller's object, which has
        // to outlive its use. It starts as null.
        RewardData* Reward = nullptr;                                       // receives what the runes gave
    };
    bool TryDismantleRunes(const std::vector<RuneId>& runes, Dismantling how);
    bool DismantleRunes(const std::vector<RuneId>& runes, bool sendServer, bool sendEvents, RewardData& reward);
private:
    std::shared_ptr<Rune> GetRune(const RuneId& rune) const;                // throws for one that the player doesn't own
    bool IsInCrafting(const RuneId& rune) const;
    // Unlike GetRune, it gives false for a rune that the player doesn't own, so it can be asked
    // before GetRune is.
    bool CanBeTuned(const RuneId& rune) const;
    bool CanPayModification(const Rune& rune) const;                        // says so, when not
    bool HasRuneStone(RuneStone stone) const;
    bool LevelUp(Rune& rune, UpgradeRuneEvent& result);
    void ImproveBonuses(Rune& rune, UpgradeRuneEvent& result);
    // Only declared here; passing it by reference needs no more, so its definition can stay in a
    // source file.
    struct RuneYield;
    void Dismantle(const Rune& rune, bool alone, RuneYield& yield);
    void AskToDismantle(const std::vector<RuneId>& runes);
    void AskToUnequipAndDismantle(const Rune& rune);
};

}
