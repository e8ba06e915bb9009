/*
 * Finds and gives the rewards of the guild boss, for the player's own milestones and for his
 * guild's rank in events that are over. Both ways meet in ClaimGuildBossRewards, wrapped by a
 * method that takes the state before, opens a tracking scope and sends the change afterwards.
 * Milestones are guarded against a second claim by a mark on the player, guild rewards by
 * rewardedEvents. The server's list of unclaimed rewards may have to wait in pendingRewards until
 * the PvP season is known.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/reward_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// --- which reward ---

int32_t GuildBossEngine::GetGuildBossPersonalRewardIndex(const GuildBossEventData& event, int32_t kills) const {
    // With levels 1, 5 and 10, 7 kills give index 1. The answer is also 0 when no tier is reached
    // yet, so it does not prove that the first one is earned.
    int32_t reached = 0;
    for (size_t i = 0; i < event.PersonalTierLevels.size(); i++)
        if (event.PersonalTierLevels[i] <= kills) reached = int32_t(i);
    return reached;
}

std::optional<int32_t> GuildBossEngine::GetGuildBossGuildRewardIndex(const GuildBossEventData& event, int32_t rank) {
    // A tier needs both a reward and a level, so entries beyond the shorter list do not count.
    size_t tiers = std::min(event.GuildRewardTiers.size(), event.GuildRewardTierLevels.size());
    // Each level is the first rank that no longer belongs to its tier. With levels 1, 5 and 20,
    // rank 0 gets tier 0, ranks 1 to 4 tier 1, ranks 5 to 19 tier 2, and rank 20 nothing.
    for (size_t i = 0; i < tiers; i++)
        if (event.GuildRewardTierLevels[i] > rank) return int32_t(i);
    return std::nullopt;
}

// The event's hero grows with the milestones: each of its forms belongs to one, which counts from 1.
std::optional<HeroDataId> GuildBossEngine::TryGetGuildBossRewardHeroId(const GuildBossEventDataId& event, int32_t tier) const {
    auto& data = conf.guildBossEvents.At(event);
    auto* form = conf.heroes.Find(data.RewardHeroId);
    // Walks the milestones and the chain of forms in step. With milestones 3 and 6, tier 5 passes
    // the first form and returns the second, while tier 3 matches none and gives nothing. The walk
    // also ends where the chain has no further form.
    for (int32_t milestone : data.RewardHeroTiers) {
        if (!form) break;
        if (milestone == tier + 1) return form->Id;
        form = conf.heroes.Find(form->NextForm);
    }
    return std::nullopt;
}

// --- giving it ---

GuildBossEngine::Claimed GuildBossEngine::ClaimGuildBossRewards(const GuildBossEventDataId& event, const GuildBossRewardDataId& rewardId,
                                                                const HeroDataId& hero, const Econ& econ) {
    auto& rewards = *metagame.RewardEngine;
    auto& reward = conf.guildBossRewards.At(rewardId);
    auto elements = conf.monsters.At(GetCurrentGuildBossDataId(event))->Elements;
    // The materials below use elements[0], so a boss without elements needs this entry.
    if (elements.empty()) elements = {Elements::None};
    // Gives heroes and materials one at a time, each as a hero of its own call; a count of 0 gives
    // nothing.
    auto give = [&](int32_t count, const HeroDataId& kind) {
        for (int32_t i = 0; i < count; i++) metagame.HeroEngine->RewardHero(kind, 1, HeroSource::GuildBossPersonal, econ);
    };
    if (!hero.IsEmpty()) give(1, hero);
    for (auto& kind : reward.HeroIds) give(1, kind);
    give(reward.Star3ExpMaterials, rewards.GetExpMaterialId(Rarity::Rare, elements[0]));
    give(reward.Star4ExpMaterials, rewards.GetExpMaterialId(Rarity::Epic, elements[0]));
    give(reward.Star5ExpMaterials, rewards.GetExpMaterialId(Rarity::Legendary, elements[0]));
    give(reward.Star4EvolveMaterials, rewards.GetEvolveMaterialId(Rarity::Epic, elements[0]));
    give(reward.Star5EvolveMaterials, rewards.GetEvolveMaterialId(Rarity::Legendary, elements[0]));

    // The heroes were given above, so they are taken out before the reward engine handles the
    // remainder; otherwise they would be given twice. The copy leaves the configured reward as it
    // is.
    RewardData rest = reward;
    rest.HeroIds.clear();
    Claimed claimed;
    // The address of Chest is passed along so that a chest comes back to the caller, who decides
    // when it is shown.
    claimed.Result = rewards.ClaimRewards(rest, {elements, HeroSource::GuildBossPersonal, econ, &claimed.Chest});
    return claimed;
}

ClaimRewardResult GuildBossEngine::TryClaimGuildBossMilestoneRewards(const GuildBossEventDataId& event, int32_t index) {
    auto claimed = ClaimMilestone(event, index);
    if (claimed.Chest) Post(claimed.Chest);
    return claimed.Result;
}

// Hands the chest back instead of posting it, so that EndGuildBossEvent can gather several. A
// milestone already claimed gives the default Claimed, which is Fail without a chest.
GuildBossEngine::Claimed GuildBossEngine::ClaimMilestone(const GuildBossEventDataId& event, int32_t index) {
    if (player.IsGuildBossMilestoneRewardClaimed(event, index)) return {};
    // An index outside the reward tiers throws here, before anything has been given or marked.
    auto& reward = conf.guildBossEvents.At(event).PersonalRewardTiers.at(size_t(index));
    auto hero = TryGetGuildBossRewardHeroId(event, index).value_or(HeroDataId());
    EngineLog.Debug("TryClaimGuildBossMilestoneRewards Id: {0}, RewardIndex: {1}, RewardId: {2}, HeroId: {3}", event, index, reward, hero);

    auto before = player.StateBefore();
    // Held in an optional so that reset can end the tracking scope before the change is sent, and
    // not only at the end of the method.
    auto scope = std::make_optional(callbacks.UseTrackingInstanceIfNotActive(TrackingInstance::guild_boss_milestone_rewards));
    auto claimed = ClaimGuildBossRewards(event, reward, hero,
                                         {TrackingSource::raid, "milestone_reward", Format("{0}-{1}", event, index), TargetCategory::raid});
    // Belongs between the snapshot and SendChange, as it is part of the change; it is also what
    // turns the next claim of this milestone away.
    player.MarkGuildBossMilestoneRewardClaimed(event, index);
    scope.reset();
    SendChange(std::move(before), Pb::Messages::C2S_GuildBossClaimMilestoneReward{.EventId = event.StringValue(), .RewardIndex = index});
    return claimed;
}

// Keeps no record of the claim itself; ClaimUnclaimedRewards sorts out events already rewarded
// before it calls this. No event hero is passed, as that one belongs to the milestones.
std::shared_ptr<OpenRewardChestEvent> GuildBossEngine::ClaimGuildBossGuildRewards(const GuildBossEventDataId& event, int32_t tier) {
    auto& reward = conf.guildBossEvents.At(event).GuildRewardTiers.at(size_t(tier));
    EngineLog.Debug("ClaimGuildBossRewards Id: {0}, RewardIndex: {1}, RewardId: {2}", event, tier, reward);
    auto before = player.StateBefore();
    auto scope = std::make_optional(callbacks.UseTrackingInstance(TrackingInstance::guild_boss_rewards));
    auto claimed = ClaimGuildBossRewards(event, reward, HeroDataId(),
                                         {TrackingSource::raid, "raid_reward", Format("{0}-{1}", event, tier), TargetCategory::raid});
    scope.reset();
    SendChange(std::move(before), Pb::Messages::C2S_GuildBossClaimReward{.EventId = event.StringValue()});
    return claimed.Chest;
}

// --- what events that are over have left for the guild's members ---

void GuildBossEngine::LoadGuildBossUnclaimedRewards() { dispatcher.Send(Pb::Messages::C2S_GuildBossGetUnclaimedRewards()); }

Routine GuildBossEngine::WaitAndLoadGuildBossUnclaimedRewards(int32_t minMinutes, int32_t maxMinutes) {
    // Drawn in seconds and not in whole minutes, which spreads the requests more finely: 5 and 15
    // give a wait between 300 and 900 seconds.
    int32_t seconds = metagame.Random.Next().Between(minMinutes * 60, maxMinutes * 60);
    EngineLog.Debug("WaitAndLoadGuildBossUnclaimedRewards: {0}", seconds);
    co_yield WaitSeconds(float(seconds));
    LoadGuildBossUnclaimedRewards();
}

Routine GuildBossEngine::UpdateGuildBossUnclaimedRewards(const GuildBossUnclaimedRewardsUpdatedAction& action) {
    using enum Pb::Messages::S2C_GuildBossUnclaimedRewards::ResultCode;
    auto& pvp = *metagame.PvPEngine;
    if (action.Result == int32_t(CapacityExceededTryLater)) {
        // Counts as received although the rewards are still to come, so that nobody waits for the
        // minutes until the next try.
        hasReceivedUnclaimedRewards = true;
        callbacks.StartRoutine("WaitAndLoadGuildBossUnclaimedRewards", WaitAndLoadGuildBossUnclaimedRewards(5, 15));
    } else if (pvp.PvPUnlocked() && !pvp.HasReceivedPvPSeasonInfo())
        pendingRewards = action.Unclaimed;
    else
        co_await ClaimUnclaimedRewards(action.Unclaimed);
}

Routine GuildBossEngine::HandlePendingUnclaimedRewards() {
    // Emptied before claiming, so a second call finds nothing to give.
    auto pending = std::exchange(pendingRewards, std::nullopt);
    if (pending) co_await ClaimUnclaimedRewards(std::move(*pending));
}

Routine GuildBossEngine::ClaimUnclaimedRewards(UnclaimedRewards unclaimed) {
    // Removes events that are not configured, which At could not look up below, and those rewarded
    // since the login.
    std::erase_if(unclaimed, [&](auto& progress) {
        GuildBossEventDataId event(progress->EventId.Get());
        return !conf.guildBossEvents.Contains(event) || std::ranges::count(rewardedEvents, event);
    });
    auto updated = std::make_shared<GuildBossUnclaimedRewardsUpdatedEvent>();
    for (auto& progress : unclaimed) {
        GuildBossEventDataId event(progress->EventId.Get());
        // A rank beyond the last tier gives no reward, yet the event is noted as rewarded and
        // stays in the list that is reported.
        auto tier = GetGuildBossGuildRewardIndex(conf.guildBossEvents.At(event), progress->GuildRank);
        auto chest = tier ? ClaimGuildBossGuildRewards(event, *tier) : nullptr;
        if (chest) updated->Chests.push_back(chest);
        rewardedEvents.push_back(event);
    }
    hasReceivedUnclaimedRewards = true;
    // Moved only after the loop has read it. The event is yielded even if nothing was left to
    // claim.
    updated->UnclaimedGuildRewards = std::move(unclaimed);
    co_yield updated;
}

}
