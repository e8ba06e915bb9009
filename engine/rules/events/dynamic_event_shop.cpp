/*
 * Sells items of live events and asks the server for daily rewards. A purchase is checked, paid in
 * TryPay and counted locally before the request goes out; its callback then waits in
 * metagame.PendingServer until the response arrives. Daily rewards are looked at whenever Replace
 * has taken in new events.
 */
#include "core/log.h"
#include "engine/config/event_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "engine/rules/waiting.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

using BoughtItem = Pb::Game::DynamicEventShopItemBought;

static const DynamicEventShopItemData* FindItem(const DynamicEventData& event, const std::string& item) {
    auto found = std::ranges::find(event.ShopItems, item, &DynamicEventShopItemData::Id);
    return found == event.ShopItems.end() ? nullptr : &*found;
}

int32_t DynamicEventEngine::GetEventItemAvailableCount(const std::string& eventId, const std::string& itemId) const {
    auto event = TryGetEvent(eventId);
    auto* item = event ? FindItem(*event, itemId) : nullptr;
    // An unknown event or item counts as sold out, while -1 stands for no limit. Callers must
    // therefore compare with 0 and not test for less than 1.
    if (!item) return 0;
    if (item->Limit < 1) return -1;
    auto own = FindPoints(eventId);
    int32_t bought = own ? ValueOf(FindRecord(own->BoughtItems, &BoughtItem::Id, itemId), &BoughtItem::Count) : 0;
    // With a limit of 3 and 4 bought, the bare difference would be -1 and read as no limit.
    return std::max(0, item->Limit - bought);                               // the limit may have been lowered
}

bool DynamicEventEngine::TryBuyEventItem(const std::string& eventId, const std::string& itemId, std::function<void(bool)> callback) {
    auto fail = [&](std::string_view reason, const auto&... values) {
        EngineLog.Debug(reason, values...);
        callback(false);
        return false;
    };
    auto event = TryGetEvent(eventId);
    if (!event) return fail("Failed, invalid event {0}", eventId);
    if (!event->IsActive(clock.Time(), false)) return fail("Failed, event not active {0}", eventId);
    // Also catches an unknown item, so FindItem can't return null in the call to TryPay.
    if (GetEventItemAvailableCount(eventId, itemId) == 0) return fail("Failed, item available count 0");

    auto& own = PointsOf(eventId);
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::dynamic_event_purchase);
    // Taken before TryPay, which may already take gems.
    auto before = player.StateBefore();
    // The retry captures copies, as it may run after this call has returned. It goes through all
    // checks again and uses the same callback, which may thus hear false now and another answer
    // later.
    if (!TryPay(*event, *FindItem(*event, itemId), own, [=, this] { TryBuyEventItem(eventId, itemId, callback); })) {
        callback(false);
        return false;
    }
    // Lowers the available count at once, without waiting for the server.
    FindOrAddRecord(own.BoughtItems, &BoughtItem::Id, itemId).Count++;
    SendChange(std::move(before), Pb::Messages::C2S_DynamicEventBuyItem{.EventId = eventId, .Time = Now(), .ItemId = itemId});
    metagame.PendingServer.DynamicEventBuyItemAction = std::move(callback);
    return true;
}

// In points or gems, by the kind of event; events without a shop take nothing.
bool DynamicEventEngine::TryPay(const DynamicEventData& event, const DynamicEventShopItemData& item, Pb::Game::DynamicEventPoints& points,
                                std::function<void()> retry) {
    auto target = event.Id + " - " + item.Id;
    if (event.Type == DynamicEventType::Shop) {
        int32_t available = GetAvailableEventPoints(event.Id, item.PointsId);
        if (available < item.Cost) {
            EngineLog.Debug("Failed, not enough points (has {0}, cost {1})", available, item.Cost);
            Refuse("NotEnoughEventPoints", {item.Cost, available});
            return false;
        }
        // Points itself stays untouched, because quest progress is read from it.
        FindOrAddRecord(points.UsedPoints, &Pb::Game::QuestPoints::PointsId, item.PointsId).Amount += item.Cost;
    } else if (event.Type == DynamicEventType::GemShop) {
        if (!player.TryConsumeGems(item.Cost, {TrackingSource::shop, "dynamic_event_purchase", target, TargetCategory::dynamic_event})) {
            metagame.ShopEngine->AskForGems(item.Cost, std::move(retry));
            return false;
        }
    } else return true;
    // Reached only when something was paid, in points or gems.
    callbacks.Metrics().TrackActivity("dynamic_event_purchase", target);
    return true;
}

void DynamicEventEngine::Handle(const DynamicEventBuyItemResponse&) {
    TellWaiting(metagame.PendingServer.DynamicEventBuyItemAction, true);
}

// --- daily rewards: one for each interval from the event's start on ---

static bool CanRequestNextDailyReward(int64_t lastCreated, int64_t eventStart, int64_t now, int64_t interval) {
    if (lastCreated <= 0) return true;
    // Compares whole intervals since the start, not the time since the last reward. With 24 hours,
    // a reward from hour 30 lies in interval 1: hour 47 is still in it, hour 48 begins interval 2
    // and allows the next. An interval of 0 would divide by zero, so it is ruled out first.
    return interval > 0 && (lastCreated - eventStart) / interval < (now - eventStart) / interval;
}

// The server creates the reward and sends the events again.
void DynamicEventEngine::RequestNewDailyRewards() {
    // The server's answer leads through Replace back here. The exchange ends once
    // DailyRewardLastCreated lies in the current interval.
    if (!DynamicEventsUnlocked()) return;
    int64_t now = clock.Time();
    for (auto& event : events) {
        auto& daily = event->DailyReward;
        if (!daily || !daily->Reward || now < event->StartTimeMs || now > event->EndTimeMs) continue;
        // Looks the record up with FindPoints, as PointsOf would add an empty one for each event.
        int64_t lastCreated = ValueOf(FindPoints(event->Id), &Pb::Game::DynamicEventPoints::DailyRewardLastCreated);
        if (CanRequestNextDailyReward(lastCreated, event->StartTimeMs, now, daily->IntervalHours * HourMs))
            dispatcher.Send(Pb::Messages::C2S_DynamicEventCreateDailyReward{.EventId = event->Id, .Time = Now()});
    }
}

}
