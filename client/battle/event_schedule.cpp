/*
 * Decides, each time it is stepped, which posted events begin. Step takes the first waiting event
 * without an obstacle, Begin moves it to the shown ones together with its running animation, and
 * finished animations are swept out last. What an event names, by type or by id, holds it back
 * while that is still waiting or shown.
 */
#include "client/battle/event_schedule.h"

#include "core/log.h"
#include "core/type_name.h"
#include "engine/messages/battle_events.h"

#include <algorithm>

namespace Qor::Client {

using Engine::BattleEvent;

static bool WaitsFor(const BattleEvent& event, const BattleEvent& other) {
    return std::ranges::count(event.PrerequisiteEvents, std::type_index(typeid(other))) > 0 ||
           std::ranges::count(event.PrerequisiteEventIds, other.EventId) > 0;
}

const BattleEvent* EventSchedule::Obstacle(const BattleEventPtr& event) const {
    // An event that names its own type does not wait for itself, only for others of that type.
    for (auto& other : waiting)
        if (other != event && WaitsFor(*event, *other)) return other.get();
    for (auto& other : shown)
        if (WaitsFor(*event, *other.Event)) return other.Event.get();
    return nullptr;
}

void EventSchedule::Begin(std::deque<BattleEventPtr>::iterator event) {
    auto next = std::move(*event);
    waiting.erase(event);
    auto animation = start(next);
    shown.push_back({std::move(next), std::move(animation)});
}

void EventSchedule::Step() {
    while (!pauses.Any() && !waiting.empty()) {                             // from the first on each time: it may be free by now
        auto next = std::ranges::find_if(waiting, [this](auto& event) { return !Obstacle(event); });
        if (next == waiting.end()) {
            // While something is shown, its end may free the others. With nothing shown they block
            // each other for good: if A waits for B and B for A, A begins anyway and B follows
            // once A is over.
            if (!shown.empty()) break;
            ClientLog.Error("Events of the battle wait for each other: {0}", ToString());
            next = waiting.begin();
        }
        Begin(next);
    }
    std::erase_if(shown, [](auto& own) { return !own.Animation; });         // last, so what waited for it begins in the next frame
}

std::string EventSchedule::ToString() const {
    std::string text = "shown:";
    for (auto& own : shown) text += " " + TypeName(typeid(*own.Event));
    text += "; waiting:";
    for (auto& event : waiting) {
        text += " " + TypeName(typeid(*event));
        if (auto* obstacle = Obstacle(event)) text += " for " + TypeName(typeid(*obstacle));
        text += ";";
    }
    return text;
}

}
