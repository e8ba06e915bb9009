#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "protocol/game.h"

#include <functional>

namespace Qor::Engine {

// Live events with their own points, quests, rewards and shop. What the player has of each is the server's; points given and spent
// here hold until it sends the next record.
class DynamicEventEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    Routine HandleDynamicEvent(const DynamicEventAction& action);
    const std::vector<std::shared_ptr<const DynamicEventData>>& GetAllEvents() const { return events; }
    const std::vector<std::shared_ptr<Pb::Game::DynamicEventPoints>>& PlayerEventPoints() const { return playerEventPoints; }
    std::vector<std::shared_ptr<const DynamicEventData>> GetActiveEvents(bool preview = false) const;
    std::shared_ptr<const DynamicEventData> TryGetEvent(const std::string& event) const;       // null when there is none
    int32_t SecondsUntilEventStart(const std::string& event) const;
    int32_t SecondsUntilEventEnd(const std::string& event) const;
    bool DynamicEventsUnlocked() const;
    int32_t DynamicEventsUnlockRank() const;
    bool LiveopsIsEventOffer(const std::string& liveopsEvent) const;        // shown with the event of this name

    // The quest "bonus" is that of completing all others.
    bool IsQuestCompleted(const std::string& event, const std::string& quest) const;
    int32_t GetQuestProgress(const std::string& event, const std::string& quest) const;
    bool IsBonusQuestCompleted(const std::string& event) const;
    int32_t GetBonusQuestProgress(const std::string& event) const;
    int32_t GetAvailableEventPoints(const std::string& event, const std::string& points) const;
    void GiveEventPoints(const std::string& event, const std::string& points, int64_t amount);

    // --- the shop and the daily rewards (dynamic_event_shop.cpp) ---
    int32_t GetEventItemAvailableCount(const std::string& event, const std::string& item) const;       // -1 without a limit
    bool TryBuyEventItem(const std::string& event, const std::string& item, std::function<void(bool)> callback);
private:
    void Handle(const DynamicEventInitAction& action);
    void Handle(const DynamicEventUpdateAction& action);
    void Handle(const DynamicEventBuyItemResponse& action);
    void Replace(const std::vector<std::shared_ptr<Pb::Game::DynamicEvent>>& newEvents,
                 const std::vector<std::shared_ptr<Pb::Game::DynamicEventPoints>>& points);
    bool IsListedQuestCompleted(const std::string& event, const std::string& quest) const;     // also of one that is named "bonus"
    std::shared_ptr<Pb::Game::DynamicEventPoints> FindPoints(const std::string& event) const;
    Pb::Game::DynamicEventPoints& PointsOf(const std::string& event);       // made when there are none yet

    bool TryPay(const DynamicEventData& event, const DynamicEventShopItemData& item, Pb::Game::DynamicEventPoints& points,
                std::function<void()> retry);
    void RequestNewDailyRewards();

    std::vector<std::shared_ptr<const DynamicEventData>> events;
    std::vector<std::shared_ptr<Pb::Game::DynamicEventPoints>> playerEventPoints;
};

}
