#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "engine/messages/event.h"
#include "engine/rules/guild/guild_engine.h"

namespace Qor::Engine {

struct DateRange;

// The boss that a guild fights over days: it grows with every kill, hides after one, and pays by kills and by guild rank.
class GuildBossEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;
    static constexpr int32_t GuildBossReinforcementCost = 2;

    // --- the event ---
    GuildBossEventDataId GetActiveGuildBossEvent() const;                   // or the empty id
    DateRange GetGuildBossEventRange(const GuildBossEventDataId& event) const;
    int64_t GetGuildBossRemainingTime(const GuildBossEventDataId& event) const;        // seconds, below 0 after its end
    std::string GetGuildBossEventRewardDescription(const GuildBossEventDataId& event) const;
    void UnlockGuildBoss();
    void StartNewGuildBossEvent(const GuildBossEventDataId& event);         // at its first boss; the event before pays what it owes
    void StartGuildBossEvent(const GuildBossEventDataId& event);            // his first entry

    // --- the boss ---
    int32_t GetGuildBossLevel() const;
    int32_t GetGuildBossKills(const GuildBossEventDataId& event) const;     // also of the event before, whose result may still be open
    MonsterDataId GetCurrentGuildBossDataId(const GuildBossEventDataId& event) const;
    std::shared_ptr<const OverrideMonsterData> GetCurrentGuildBossOverrideData(const GuildBossEventDataId& event, int32_t level) const;
    bool GuildBossIsHiding();
    int64_t GetGuildBossHidingSeconds() const;
    int32_t GetGuildBossHidingDungeonRequirement() const;

    // --- rewards, by the player's kills and by his guild's rank (guild_boss_engine_rewards.cpp) ---
    int32_t GetGuildBossPersonalRewardIndex(const GuildBossEventData& event, int32_t kills) const;
    // The tier of a rank that counts from 0; none beyond the last one.
    static std::optional<int32_t> GetGuildBossGuildRewardIndex(const GuildBossEventData& event, int32_t rank);
    std::optional<HeroDataId> TryGetGuildBossRewardHeroId(const GuildBossEventDataId& event, int32_t tier) const;
    ClaimRewardResult TryClaimGuildBossMilestoneRewards(const GuildBossEventDataId& event, int32_t index);
    void LoadGuildBossUnclaimedRewards();
    Routine WaitAndLoadGuildBossUnclaimedRewards(int32_t minMinutes, int32_t maxMinutes); // runs in the client, so that not all ask at once
    bool HasReceivedGuildBossUnclaimedRewards() const { return hasReceivedUnclaimedRewards; }
    Routine UpdateGuildBossUnclaimedRewards(const GuildBossUnclaimedRewardsUpdatedAction& action);
    Routine HandlePendingUnclaimedRewards();                                // once the PvP season is known

    // --- how the guilds stand ---
    void LoadGuildBossInfo(const GuildBossEventDataId& event);
    Routine UpdateGuildBossInfo(const GuildBossInfoUpdatedAction& action);
    GuildRanking GuildBossLeaderboard;
    int32_t GuildBossLeaderboardRank() const { return GuildBossLeaderboard.OwnRank + 1; }              // as players count
    int32_t GuildBossKillCountInGuild = 0;                                  // the player's own, as the server has it
private:
    using UnclaimedRewards = SharedList<Pb::Game::GuildBossEventProgress>;
    MonsterDataId GetGuildBossDataId(const GuildBossEventDataId& event, int32_t form) const;
    void EndGuildBossEvent();
    struct Claimed {
        ClaimRewardResult Result = ClaimRewardResult::Fail;
        std::shared_ptr<OpenRewardChestEvent> Chest;                        // null without one
    };
    Claimed ClaimGuildBossRewards(const GuildBossEventDataId& event, const GuildBossRewardDataId& reward, const HeroDataId& hero,
                                  const Econ& econ);
    Claimed ClaimMilestone(const GuildBossEventDataId& event, int32_t index);
    std::shared_ptr<OpenRewardChestEvent> ClaimGuildBossGuildRewards(const GuildBossEventDataId& event, int32_t tier);
    Routine ClaimUnclaimedRewards(UnclaimedRewards unclaimed);

    GuildBossEventDataId endedEvent;
    int32_t killsInEndedEvent = 0;
    bool hasReceivedUnclaimedRewards = false;
    std::optional<UnclaimedRewards> pendingRewards;                         // which came before the PvP season was known
    std::vector<GuildBossEventDataId> rewardedEvents;                       // since the login: after a break the answer may come once more
};

}
