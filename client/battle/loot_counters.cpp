/*
 * Keeps the amounts at the top of the battle screen: four loot counters for a dungeon, and
 * progress and points for an arena battle. Loot passes through AmountsOf, which pairs counters
 * with totals, and CounterOf finds the counter for a single reward. A loot counter stays hidden
 * after a reset until its total reaches 1. The arena values are remembered here, so that late or
 * repeated news can't turn them back.
 */
#include "client/battle/loot_counters.h"

#include "client/battle/battle_screen_view.h"
#include "engine/battle/dungeon_rewards.h"
#include "platform/content/content.h"

namespace Qor::Client {

using Engine::RewardType;

LootCounters::LootCounters(BattleClient& battle) : BattlePart(battle) { view.Bind(screen.Root()); }
LootCounters::~LootCounters() = default;

// --- loot -----------------------------------------------------------------------------------------------------------------

std::vector<LootCounters::Amount> LootCounters::AmountsOf(const Engine::DungeonRewards& rewards) {
    // Each entry refers to a counter inside the view, and its value is the total so far, not what
    // was just gained.
    return {{view.Gold, rewards.TotalGold()},
            {view.Captures, int32_t(rewards.Heroes().size())},
            {view.EvolveCurrency, rewards.EvolveCurrency},
            {view.PremiumEvolveCurrency, rewards.PremiumEvolveCurrency}};
}

void LootCounters::ResetTopMenuStatsPvE() {
    for (auto* counter : {&view.Gold, &view.Captures, &view.EvolveCurrency, &view.PremiumEvolveCurrency}) {
        counter->Group->SetActive(false);
        counter->Amount->Reset(0);
    }
}

void LootCounters::PrepareTopMenuStatsPvE(const Engine::DungeonRewards& rewards) {
    // A total of 0 leaves its counter as it is; only ResetTopMenuStatsPvE hides one again.
    for (auto& [counter, amount] : AmountsOf(rewards))
        if (amount >= 1) counter.Group->SetActive(true);
}

void LootCounters::RefreshTopMenuStatsPvE(const Engine::DungeonRewards& rewards) {
    // Groups are shown first, so that a number rolls in a counter that is already active.
    PrepareTopMenuStatsPvE(rewards);
    for (auto& [counter, amount] : AmountsOf(rewards))
        if (amount >= 1) counter.Amount->Roll(amount);
}

void LootCounters::SetTopMenuStatsVisibilityPvE(bool visible) { view.Stats->SetActive(visible); }

const LootCounters::Counter& LootCounters::CounterOf(RewardType type) const {
    switch (type) {
    case RewardType::Monster: return view.Captures;
    case RewardType::EvolveCurrency: return view.EvolveCurrency;
    case RewardType::PremiumEvolveCurrency: return view.PremiumEvolveCurrency;
    // Every reward type without a case of its own counts as gold here, in place and in bounce.
    default: return view.Gold;
    }
}

Platform::Vec3 LootCounters::PlaceOf(RewardType type) const {
    static constexpr float picture = 24;                                    // its middle, from the left
    auto& group = *CounterOf(type).Group;
    // The point is found in the group's own space and then turned into world space. With a left
    // edge at -60, x is -36 before that.
    return group.ToWorld({group.Rect().Min.X + picture, group.Rect().Center().Y, 0});
}

void LootCounters::Welcome(RewardType type) {
    CounterOf(type).Group->GetOrAdd<Platform::Animator>().SetTrigger("Bounce");
    world.The<Platform::Content>().Make("Effects/RewardSparks", screen.TopEffects).SetPosition(PlaceOf(type));
}

// --- an arena battle ------------------------------------------------------------------------------------------------------

void LootCounters::RefreshTopMenuStatsPvPProgress(int32_t progress, bool reset) {
    static constexpr int32_t bonusAbove = 75;                               // per cent
    // Without a reset, an equal or lower value changes nothing: at 40, both 40 and 30 are ignored.
    if (!reset && currentProgress >= progress) return;
    if (reset) view.Progress->Reset(progress);
    else view.Progress->Roll(progress);
    // This compares with the old value, so it must come before currentProgress is overwritten.
    // Going from 70 to 80 sets the trigger, from 80 to 90 doesn't, and a reset never does.
    if (!reset && progress > bonusAbove && currentProgress < bonusAbove) view.PvpStats->SetTrigger("DamageBonus");
    currentProgress = progress;
}

void LootCounters::RefreshTopMenuStatsPvPPoints(int32_t points, bool reset) {
    // The same rule as for progress: only a reset may lower the points or set them to the same
    // value again.
    if (!reset && currentPoints >= points) return;
    if (reset) view.Points->Reset(points);
    else view.Points->Roll(points);
    currentPoints = points;
}

void LootCounters::SetTopMenuStatsVisibilityPvP(bool visible) { view.PvpStats->Owner().SetActive(visible); }

}
