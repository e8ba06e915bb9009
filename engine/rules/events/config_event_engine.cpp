/*
 * Keeps the events pushed by the server and answers which one of a kind applies to this player
 * now. Each getter gives FirstActive a test for its kind, and nothing is cached, so the answer can
 * change with the clock, the target group or a new push.
 */
#include "engine/rules/events/config_event_engine.h"

#include "engine/config/event_data.h"
#include "engine/config/pushed.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/rules/shop/offer_engine.h"
#include "protocol/game.h"

namespace Qor::Engine {

// Replaces the whole list, and yields the event only afterwards, so its listeners find the new
// events.
Routine ConfigEventEngine::UpdateConfigEvents(const ConfigEventsAction& action) {
    events = BuildPushed<const ConfigEventData>(action.ConfigEvents);
    loaded = true;
    co_yield std::make_shared<ConfigEventsUpdatedEvent>();
}

// Those that run now and are meant for this player; in the server's order, which decides between two of a kind.
const ConfigEventData* ConfigEventEngine::FirstActive(bool (*isWanted)(const ConfigEventData& event)) const {
    for (auto& event : events) {
        if (!isWanted(*event) || !event->IsActive(clock.Time())) continue;
        auto group = event->TargetGroupId.empty() ? nullptr : metagame.OfferEngine->GetTargetGroup(event->TargetGroupId);
        // An event without a target group, or whose group isn't found, is meant for everyone.
        if (!group || metagame.OfferEngine->IsMatch(*group)) return event.get();
    }
    return nullptr;
}

const ConfigEventData* ConfigEventEngine::GetActiveDoubleXpEvent() const {
    return FirstActive([](auto& event) { return event.DoubleExp; });
}
const ConfigEventData* ConfigEventEngine::GetActiveHalfEnergyEvent() const {
    return FirstActive([](auto& event) { return event.HalfEnergyCost; });
}
const ConfigEventData* ConfigEventEngine::GetActiveFusionFrenzyEvent() const {
    // There is no flag for this kind: a list of exactly three chances marks it, as four rarities
    // mark a chest event.
    return FirstActive([](auto& event) { return event.FuseChances.size() == 3; });
}
const ConfigEventData* ConfigEventEngine::GetActiveTitanNeverHidesEvent() const {
    return FirstActive([](auto& event) { return event.TitanNeverHides; });
}
const ConfigEventData* ConfigEventEngine::GetActiveChestRarityEvent() const {
    return FirstActive([](auto& event) { return event.ChestRarities.size() == 4; });
}
const ConfigEventData* ConfigEventEngine::GetActiveKeyPortalBonusDropEvent() const {
    return FirstActive([](auto& event) { return event.IsKeyPortalBonusDropRateActive; });
}

int32_t ConfigEventEngine::GetDungeonEnergyCost(int32_t energyCost) const {
    // Rounds up, so a cost of 5 becomes 3 and a cost of 1 stays 1 instead of becoming free.
    return GetActiveHalfEnergyEvent() ? CeilDivide(energyCost, 2) : energyCost;
}

}
