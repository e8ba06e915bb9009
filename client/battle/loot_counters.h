/*
 * Binds the counters of the battle table by name and declares the part that drives them. The view
 * holds only links to objects and numbers, while the class adds the last arena values shown.
 * Dungeon and arena counters sit under separate parents, so each set can be shown or hidden as a
 * whole.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "client/ui/widgets/rolling_number.h"
#include "engine/foundation/enums.h"
#include "platform/content/animator.h"
#include "platform/scene/geometry.h"

namespace Qor::Client {

struct LootCountersView : Platform::ViewOf<LootCountersView> {
    static inline const Platform::Strings Of{"Battle/Table"};
    struct Counter {
        Platform::Link<Platform::Object> Group;
        Platform::Link<RollingNumber> Amount;
        // One name gives both links: "Gold" leads to the group "Gold" and the number "GoldAmount".
        // Renaming either in the scene breaks the pair.
        Counter(View& view, const std::string& name) : Group(view, name), Amount(view, name + "Amount") {}
    };
    Platform::Link<Platform::Object> Stats{*this, "TopMenu/Stats"};
    Counter Gold{*this, "Gold"}, Captures{*this, "Captures"};
    Counter EvolveCurrency{*this, "EvolveCurrency"}, PremiumEvolveCurrency{*this, "PremiumEvolveCurrency"};
    Platform::Link<Platform::Animator> PvpStats{*this, "TopMenu/StatsPvP"};
    Platform::Link<RollingNumber> Progress{*this, "Progress/Amount"}, Points{*this, "Points/Amount"};
};

// The counters at the top to which loot flies.
class LootCounters : public BattlePart {
public:
    explicit LootCounters(BattleClient& battle);
    ~LootCounters() override;

    void ResetTopMenuStatsPvE();
    void SetTopMenuStatsVisibilityPvE(bool visible);
    void SetTopMenuStatsVisibilityPvP(bool visible);
    void PrepareTopMenuStatsPvE(const Engine::DungeonRewards& rewards);     // shows those that loot flies to
    void RefreshTopMenuStatsPvE(const Engine::DungeonRewards& rewards);     // they roll to these amounts
    // only upwards unless reset
    void RefreshTopMenuStatsPvPProgress(int32_t progress, bool reset = false);
    void RefreshTopMenuStatsPvPPoints(int32_t points, bool reset = false);
    Platform::Vec3 PlaceOf(Engine::RewardType type) const;                  // where this loot flies to
    void Welcome(Engine::RewardType type);                                  // it has arrived
private:
    using Counter = LootCountersView::Counter;
    // Where points into the view of the same LootCounters, so these entries are for use on the
    // spot and must not outlive it.
    struct Amount {
        Counter& Where;
        int32_t Value;
    };
    const Counter& CounterOf(Engine::RewardType type) const;
    std::vector<Amount> AmountsOf(const Engine::DungeonRewards& rewards);
    LootCountersView view;
    // The arena values last accepted. They start at 0, so a first value of 0 without a reset does
    // nothing.
    int32_t currentProgress = 0, currentPoints = 0;
};

}
