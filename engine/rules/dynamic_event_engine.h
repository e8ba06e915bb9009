/*
 * Declares the rules for live events, addressed by string ids: an event's id comes first, then
 * that of its quest, points or item. Queries are const; HandleDynamicEvent takes the incoming
 * action, while GiveEventPoints and TryBuyEventItem are the calls that change things for the
 * player.
 */
#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Live events with their own points, quests, rewards and shop.
class DynamicEventEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    Routine HandleDynamicEvent(const DynamicEventAction& action);
    std::vector<std::shared_ptr<const DynamicEventData>> GetActiveEvents(bool preview = false) const;
    std::shared_ptr<const DynamicEventData> TryGetEvent(const std::string& event) const;
    int32_t SecondsUntilEventStart(const std::string& event) const;
    int32_t SecondsUntilEventEnd(const std::string& event) const;
    bool IsQuestCompleted(const std::string& event, const std::string& quest) const;
    int32_t GetQuestProgress(const std::string& event, const std::string& quest) const;
    bool IsBonusQuestCompleted(const std::string& event) const;
    int32_t GetBonusQuestProgress(const std::string& event) const;
    bool DynamicEventsUnlocked() const;
    int32_t DynamicEventsUnlockRank() const;
    int32_t GetAvailableEventPoints(const std::string& event, const std::string& points) const;
    // The amount is 64 bits wide, while GetAvailableEventPoints returns 32.
    void GiveEventPoints(const std::string& event, const std::string& points, int64_t amount);
    bool LiveopsIsEventOffer(const std::string& liveopsEvent) const;

    int32_t GetEventItemAvailableCount(const std::string& event, const std::string& item) const;       // -1 without a limit
    // Gives two results: the bool returned at once and the one handed to the callback.
    bool TryBuyEventItem(const std::string& event, const std::string& item, std::function<void(bool)> callback);
};

}
