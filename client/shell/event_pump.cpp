/*
 * Moves events from the rules to the reactions and runs the routines these have queued before it
 * takes the next event. A queued routine may use WaitFor to look ahead for one kind of event; the
 * others go to postponed, which Next empties before it polls the rules again.
 */
#include "client/shell/event_pump.h"

#include "core/type_name.h"
#include "engine/messages/event.h"

#include <algorithm>

namespace Qor::Client {

static constexpr auto PassBudget = std::chrono::milliseconds(100);
static constexpr int32_t MostEvents = 1001;                                 // of one frame

void EventPump::RunAfter(std::string name, Routine routine) { queue.push_back({std::move(name), std::move(routine)}); }

EventPump::Event EventPump::Next() {
    if (postponed.empty()) return ends.Poll();
    auto event = std::move(postponed.front());
    postponed.pop_front();
    return event;
}

void EventPump::Show(const Event& event) {
    // A ring: the 65th event overwrites the first. Latest starts reading at the slot to be written
    // next, which holds the oldest.
    seen[seenCount++ % seen.size()] = event;
    ends.React(event);
}

Routine EventPump::RunQueued() {
    while (!queue.empty()) {
        auto next = std::move(queue.front());
        queue.pop_front();
        while (next.Work.Step()) {
            auto yielded = next.Work.Take();
            if (std::holds_alternative<SoftYield>(yielded)) continue;
            co_yield std::move(yielded);
            // The wait has used up time, so the budget starts anew.
            deadline = Now() + PassBudget;
        }
    }
}

Routine EventPump::Pass() {
    deadline = Now() + PassBudget;
    hasCaughtUp = false;
    for (int32_t count = 0; count < MostEvents && !pauses.Any(); count++) {
        auto event = Next();
        // Stays false when the pass ends by its budget, its count or a pause, as more may be
        // waiting.
        hasCaughtUp = !event;
        if (!event) break;
        Show(event);
        co_await RunQueued();
        ends.Finish(event);
        if (Now() >= deadline) break;
    }
}

Routine EventPump::WaitFor(const std::type_info& type) {
    while (true) {
        // Polls the rules directly, since Next would hand back what this loop has just postponed.
        auto event = ends.Poll();
        if (!event) {
            co_yield Nothing;
            continue;
        }
        const auto& found = *event;
        if (typeid(found) == type) {
            Show(event);
            co_await RunQueued();
            co_return;
        }
        postponed.push_back(std::move(event));
    }
}

void EventPump::SortPostponed() {
    std::ranges::stable_sort(postponed, std::greater(), [](auto& event) { return event->Priority(); });
}

std::vector<std::string> EventPump::Latest() const {
    std::vector<std::string> names;
    for (size_t i = 0; i < seen.size(); i++)
        if (auto* event = seen[(seenCount + i) % seen.size()].get()) names.push_back(TypeName(typeid(*event)));
    return names;
}

}
