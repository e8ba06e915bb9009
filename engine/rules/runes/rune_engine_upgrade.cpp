/*
 * Raises rune levels and changes, redraws or resets what belongs to a rune's secondary bonuses,
 * paid with gold, shards, rune stones or another rune. The operations check their requirements,
 * keep the state before, change the local player at once and pass both that state and a request to
 * SendChange. Draws use the rune's running id, so Advance must come after the draws of one attempt
 * and before those of the next. The two resets that draw new bonuses also store a callback, which
 * the response routines at the end release.
 */
#include "engine/config/config.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "engine/rules/waiting.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

using Result = RuneModificationResult;

static Econ About(const Rune& rune, std::string action) {
    return {TrackingSource::rune_menu, std::move(action), Currency::OneRune(rune).Name, TargetCategory::rune};
}

// So that another attempt draws from other numbers.
static void Advance(Rune& rune) { rune.SetRunningId(rune.RunningId() + 1); }

// --- level-up ---

bool RuneEngine::TryLevelUpRune(const RuneId& id) {
    auto rune = GetRune(id);
    auto result = std::make_shared<UpgradeRuneEvent>();
    result->RuneId = id;
    // The single -1 means that no bonus was improved. ImproveBonuses writes to entry 0, so the
    // list must not be empty.
    result->IncreasedSecondaryIndices = {-1};
    result->Success = LevelUp(*rune, *result);
    // Posted for refusals and failed draws too, so a listener gets an answer to each attempt, with
    // the reason in it.
    Post(result);
    return result->Success;
}

// An attempt that fails by the draw is paid all the same.
bool RuneEngine::LevelUp(Rune& rune, UpgradeRuneEvent& result) {
    // Fills in the reason and hands the flag back, so that an exit can set both in one return.
    auto tell = [&](bool success, std::string_view reason, std::string_view reasonId = "") {
        result.Reason = reason;
        result.ReasonId = reasonId;
        return success;
    };
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::level_up_rune);
    if (!rune.CanUpgrade()) return tell(false, "Rune cannot be upgraded!");
    int32_t gold = rune.UpgradeGoldRequirement(), shards = rune.UpgradeShardRequirement();
    if (player.Gold() < gold) {
        Refuse("NotEnoughGold", {gold, player.Gold()});
        return tell(false, "Not enough gold!", "NotEnoughGold");
    }
    auto before = player.StateBefore();
    auto econ = About(rune, "upgrade_rune");
    // Shards go first because this call can still refuse. Gold was checked above, so by the time
    // it is taken nothing can stop the attempt, and a lack of shards leaves the gold untouched.
    if (!player.TryConsumeShards(rune.UpgradeShardType(), shards, econ)) {
        Refuse("Rune_Upgrade_NotEnoughShards", {shards, rune.UpgradeShardType()});
        return tell(false, "Not enough shards!", "Rune_Upgrade_NotEnoughShards");
    }
    player.TryConsumeGold(gold, econ);
    bool success = metagame.NewPlayerNoise()[rune.Id()][rune.RunningId()]["upgrade"].WithPercentage(rune.UpgradeSuccessRate());
    if (success) {
        rune.Level++;
        callbacks.Metrics().TrackProgressionRune(econ.Source, econ.Action, rune, 1, rune.Level);
        // Only the levels 2, 4, 6 and 8 touch the bonuses: going from 3 to 4 does, from 4 to 5 or
        // from 9 to 10 does not.
        if (rune.Level % 2 == 0 && rune.Level <= 8) ImproveBonuses(rune, result);
    }
    // Runs for a failed draw as well. Without it the next attempt would use the same noise key as
    // this one.
    Advance(rune);
    Pb::Messages::C2S_RuneUpgrade request;
    request.RuneId = rune.Id().StringValue();
    // The request is sent before success is looked at, since the cost is gone either way. Only the
    // achievement below depends on success.
    SendChange(std::move(before), std::move(request));
    if (!success) return tell(false, "Rune upgrade failed!", "Rune_Upgrade_Failed");
    metagame.AchievementEngine->ProgressAllValid("RuneUpgrade", 1, econ.Source, econ.Action);
    return tell(true, "Rune upgrade succeeded!", "Rune_Upgrade_Success");
}

// Every second level brings a bonus. Once there are four, one of them gets better.
void RuneEngine::ImproveBonuses(Rune& rune, UpgradeRuneEvent& result) {
    auto count = int32_t(rune.SecondaryBonuses.size());
    // A reference into the event, so that assigning to it reports the index.
    int32_t& improved = result.IncreasedSecondaryIndices[0];
    // A rune with fewer bonuses than its level grants gets a new one and nothing else. One that
    // has all it is due, but not four, stays as it is.
    if (count < rune.SecondaryBonusCount(rune.Level)) {
        rune.SecondaryBonuses.push_back(rune.RandomSecondaryBonus(count, rune.SecondaryBonuses));
        result.GotNewSecondaryBonus = true;
    } else if (count == 4) {
        // Boosting comes before upgrading. A negative index means that no bonus qualifies, and if
        // both selections find none, the event keeps a negative index.
        improved = rune.SelectSecondaryBonusToBoost();
        if (improved >= 0) return rune.BoostSecondaryBonus(improved);
        improved = rune.SelectSecondaryBonusToUpgrade();
        if (improved >= 0) rune.UpgradeSecondaryBonus(improved);
    }
}

// --- what all modifications ask for ---

bool RuneEngine::RuneCanModify(const RuneId& rune) const { return GetRune(rune)->Modifications < Rune::MaxModifications; }

// Reports the shortage itself through Refuse, so callers just return. It only checks; the gold is
// taken later by the operation.
bool RuneEngine::CanPayModification(const Rune& rune) const {
    int32_t cost = rune.ModificationGoldCost();
    if (player.Gold() >= cost) return true;
    Refuse("NotEnoughGold", {cost, player.Gold()});
    return false;
}

// Like the gold check, this reports its own refusal and leaves the stone to be consumed by the
// caller.
bool RuneEngine::HasRuneStone(RuneStone stone) const {
    if (player.RuneStoneCount(stone) > 0) return true;
    Refuse("NotEnoughRuneStones", {stone});
    return false;
}

// Quality is not compared here. A bonus upgrade accepts a different quality and lets it decide the
// chances, while TryResetRuneModifications asks for equal quality itself.
static bool CanBeGivenFor(const Rune& sacrifice, const Rune& rune) {
    return sacrifice.Id() != rune.Id() && sacrifice.Rarity == rune.Rarity && !sacrifice.IsEquipped();
}

// --- a better hidden rank for one bonus: another rune is given for it, and dismantled when it fails ---

const std::vector<int32_t>& RuneEngine::GetRuneBonusUpgradeChances(int32_t qualityDifference) const {
    // Pointers to members, ordered by difference from -4 to 5. Adding 4 gives the index: a
    // difference of 0 picks entry 4, BonusUpgradeChances6, and 5 picks the last one,
    // BonusUpgradeChances11.
    static constexpr std::vector<int32_t> RuneGlobalData::*byDifference[] = {
        &RuneGlobalData::BonusUpgradeChances2,  &RuneGlobalData::BonusUpgradeChances3, &RuneGlobalData::BonusUpgradeChances4,
        &RuneGlobalData::BonusUpgradeChances5,  &RuneGlobalData::BonusUpgradeChances6, &RuneGlobalData::BonusUpgradeChances7,
        &RuneGlobalData::BonusUpgradeChances8,  &RuneGlobalData::BonusUpgradeChances9, &RuneGlobalData::BonusUpgradeChances10,
        &RuneGlobalData::BonusUpgradeChances11,
    };
    // Keeps the index inside the table. Differences beyond either end share BonusUpgradeChances1.
    bool isListed = qualityDifference >= -4 && qualityDifference <= 5;
    return (*conf.runeGlobals).*(isListed ? byDifference[qualityDifference + 4] : &RuneGlobalData::BonusUpgradeChances1);
}

// RequirementFail means that nothing was changed or paid. Success and Fail both use up the
// sacrifice, one modification and gold.
Result RuneEngine::TryUpgradeRuneBonus(const RuneId& id, const RuneId& sacrificeId, int32_t index, RewardData& sacrificeReward) {
    auto rune = GetRune(id), sacrifice = GetRune(sacrificeId);
    if (IsInCrafting(id)) return Result::RequirementFail;
    if (!RuneCanModify(id)) return Refuse("Rune.ModificationLimit"), Result::RequirementFail;
    if (!CanPayModification(*rune) || !CanBeGivenFor(*sacrifice, *rune)) return Result::RequirementFail;
    // A wrong index throws here, before anything has changed. The reference stays valid below
    // because no bonus is added or removed.
    auto& bonus = rune->SecondaryBonuses.at(size_t(index));

    auto before = player.StateBefore();
    // Positive when the sacrifice is the better rune: two qualities higher gives 2, which picks
    // BonusUpgradeChances8.
    auto& chances = GetRuneBonusUpgradeChances(int32_t(sacrifice->Quality) - int32_t(rune->Quality));
    auto noise = metagame.NewPlayerNoise()[id][rune->RunningId()]["secbonushiddenrank"][bonus.HiddenRank];
    // The bucket number plus one is the rank. With a current rank of 3, bucket 2 gives rank 3 and
    // fails, while bucket 3 gives rank 4 and succeeds if the cap allows it. A bonus at
    // MaxHiddenRank can't succeed.
    int32_t newRank = std::min(noise.GetBucket(100, chances) + 1, Rune::MaxHiddenRank);
    bool success = newRank > bonus.HiddenRank;
    auto econ = About(*rune, success ? "upgrade_rune_bonus_success" : "upgrade_rune_bonus_fail");
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::upgrade_rune_bonus);
    if (success) {
        bonus.HiddenRank = newRank;
        // The stat stays, but its base value is drawn again for the new rank.
        bonus.BaseValue = rune->RandomSecondaryBonusValue(index, bonus.Stat, rune->SecondaryBonusType(index), newRank);
        player.RemoveRune(*sacrifice, econ);
    } else {
        // Neither a request nor an event is sent for the dismantling: the upgrade request below
        // names the sacrifice, and the caller gets the yield through sacrificeReward.
        DismantleRunes({sacrificeId}, false, false, sacrificeReward);
    }
    metagame.AchievementEngine->ProgressAllValid("Enchanter", 1, econ.Source, econ.Action);
    Advance(*rune);
    rune->Modifications++;
    player.TryConsumeGold(rune->ModificationGoldCost(), econ);

    Pb::Messages::C2S_UpgradeRuneBonus request;
    request.RuneId = id.StringValue();
    request.BonusIndex = index;
    request.SacrificeRuneId = sacrificeId.StringValue();
    SendChange(std::move(before), std::move(request));
    return success ? Result::Success : Result::Fail;
}

// --- resets ---

Result RuneEngine::TryResetRuneBonus(const RuneId& id, int32_t index, std::function<void(Result)> callback) {
    auto rune = GetRune(id);
    if (IsInCrafting(id)) return Result::RequirementFail;
    if (!RuneCanModify(id)) return Refuse("Rune.ModificationLimit"), Result::RequirementFail;
    if (!CanPayModification(*rune) || !HasRuneStone(RuneStone::Alchemical)) return Result::RequirementFail;
    {
        auto& bonuses = rune->SecondaryBonuses;
        // A checked copy: a wrong index throws before anything is paid, and the old stat remains
        // at hand for the draw.
        auto old = bonuses.at(size_t(index));
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::reset_rune_bonus);
        auto before = player.StateBefore();
        auto econ = About(*rune, "reset_rune_bonus");
        // The draw is given the bonuses in front of this slot, so index 2 passes 0 and 1, and the
        // old stat in a list of its own.
        bonuses[size_t(index)] = rune->RandomSecondaryBonus(index, {bonuses.begin(), bonuses.begin() + index}, {old.Stat});
        Advance(*rune);
        rune->Modifications++;
        player.TryConsumeGold(rune->ModificationGoldCost(), econ);
        player.TryConsumeRuneStone(RuneStone::Alchemical, 1, econ);
        Pb::Messages::C2S_ResetRuneBonus request;
        request.RuneId = id.StringValue();
        request.BonusIndex = index;
        SendChange(std::move(before), std::move(request));
    }
    // Counts the resets still unanswered, while there is room for one callback only, that of the
    // latest reset. ResetRuneBonusResponse uses the count to hold it back until the last answer.
    metagame.PendingServer.RuneConvertBonusPending++;
    metagame.PendingServer.RuneConvertBonusAction = std::move(callback);
    metagame.AchievementEngine->ProgressAllValid("RuneResetBonus", 1, TrackingSource::rune_menu, "rune_reset_bonus");
    return Result::Success;
}

Result RuneEngine::TryResetRune(const RuneId& id, std::function<void(Result)> callback) {
    auto rune = GetRune(id);
    // The modification limit is not asked about, because this reset sets the count back to zero. A
    // rune that has reached the limit can still be reset as a whole.
    if (IsInCrafting(id) || !CanPayModification(*rune) || !HasRuneStone(RuneStone::Spiritual)) return Result::RequirementFail;
    {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::reset_rune);
        auto before = player.StateBefore();
        auto econ = About(*rune, "reset_rune");
        rune->SecondaryBonuses = rune->RandomSecondaryBonuses();
        Advance(*rune);
        rune->Modifications = 0;
        player.TryConsumeGold(rune->ModificationGoldCost(), econ);
        player.TryConsumeRuneStone(RuneStone::Spiritual, 1, econ);
        Pb::Messages::C2S_ResetRune request;
        request.RuneId = id.StringValue();
        SendChange(std::move(before), std::move(request));
    }
    // Stored after the request has gone out, and handed on by ResetRuneResponse.
    metagame.PendingServer.RuneResetAction = std::move(callback);
    metagame.AchievementEngine->ProgressAllValid("RuneReset", 1, TrackingSource::rune_menu, "rune_reset");
    return Result::Success;
}

// The rune may be modified again, for another that is as good and of the highest level.
Result RuneEngine::TryResetRuneModifications(const RuneId& id, const RuneId& sacrificeId) {
    auto rune = GetRune(id), sacrifice = GetRune(sacrificeId);
    if (IsInCrafting(id) || !CanPayModification(*rune)) return Result::RequirementFail;
    // CanBeGivenFor covers rarity, being another rune and not being worn. A sacrifice that can
    // still be upgraded is turned down.
    if (!CanBeGivenFor(*sacrifice, *rune) || sacrifice->Quality != rune->Quality || sacrifice->CanUpgrade()) return Result::RequirementFail;
    {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::reset_rune_modifications);
        auto before = player.StateBefore();
        auto econ = About(*rune, "reset_rune_modifications");
        // The bonuses stay as they are and nothing is drawn, so the running id isn't advanced
        // either.
        rune->Modifications = 0;
        player.TryConsumeGold(rune->ModificationGoldCost(), econ);
        player.RemoveRune(*sacrifice, econ);
        Pb::Messages::C2S_ResetRuneModifications request;
        request.RuneId = id.StringValue();
        request.SacrificeRuneId = sacrificeId.StringValue();
        SendChange(std::move(before), std::move(request));
    }
    metagame.AchievementEngine->ProgressAllValid("RuneResetModifications", 1, TrackingSource::rune_menu, "rune_reset_modifications");
    return Result::Success;
}

// --- the server's answers ---

Routine RuneEngine::ResetRuneBonusResponse(const Engine::ResetRuneBonusResponse&) {
    auto& pending = metagame.PendingServer;
    // After two quick resets the count is 2. The first answer lowers it to 1 and stops here, and
    // the second one clears it and tells the waiting callback.
    if (pending.RuneConvertBonusPending > 1) {
        pending.RuneConvertBonusPending--;
        co_return;
    }
    // Set instead of lowered, so an answer that arrives with a count of zero can't make it
    // negative.
    pending.RuneConvertBonusPending = 0;
    TellWaiting(pending.RuneConvertBonusAction, Result::Success);
}

Routine RuneEngine::ResetRuneResponse(const Engine::ResetRuneResponse&) {
    TellWaiting(metagame.PendingServer.RuneResetAction, Result::Success);
    // Nothing is awaited, but this statement is what makes the function a coroutine.
    co_return;
}

}
