#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// The boss that a guild fights over days: it grows with every kill, hides after one, and pays by kills and by guild rank.
class GuildBossEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;
    static constexpr int32_t GuildBossReinforcementCost = 2;

    GuildBossEventDataId GetActiveGuildBossEvent() const;                   // or the empty id
    int32_t GetGuildBossLevel() const;
    MonsterDataId GetCurrentGuildBossDataId(const GuildBossEventDataId& event) const;
    std::shared_ptr<const OverrideMonsterData> GetCurrentGuildBossOverrideData(const GuildBossEventDataId& event, int32_t level) const;
    bool GuildBossIsHiding();
    int64_t GetGuildBossHidingSeconds() const;
    int32_t GetGuildBossHidingDungeonRequirement() const;
    int64_t GetGuildBossRemainingTime(const GuildBossEventDataId& event) const;
    int32_t GetGuildBossPersonalRewardIndex(const GuildBossEventData& event, int32_t kills) const;
    int32_t GetGuildBossGuildRewardIndex(const GuildBossEventData& event, int32_t rank) const;
    std::optional<HeroDataId> TryGetGuildBossRewardHeroId(const GuildBossEventDataId& event, int32_t tier) const;
    ClaimRewardResult TryClaimGuildBossMilestoneRewards(const GuildBossEventDataId& event, int32_t index);
    void UnlockGuildBoss();
    void StartNewGuildBossEvent(const GuildBossEventDataId& event);         // for the player, who starts at its first boss
    void StartGuildBossEvent(const GuildBossEventDataId& event);            // his first entry
    void LoadGuildBossInfo(const GuildBossEventDataId& event);
    void LoadGuildBossUnclaimedRewards();
    Routine WaitAndLoadGuildBossUnclaimedRewards(int32_t minMinutes, int32_t maxMinutes); // runs in the client, so that not all ask at once
    bool HasReceivedGuildBossUnclaimedRewards() const { return hasReceivedUnclaimedRewards; }
    void HandlePendingUnclaimedRewards();                                   // once the PvP season is known
    Routine UpdateGuildBossUnclaimedRewards(const GuildBossUnclaimedRewardsUpdatedAction& action);
    Routine UpdateGuildBossInfo(const GuildBossInfoUpdatedAction& action);
private:
    bool hasReceivedUnclaimedRewards = false;
};

}
