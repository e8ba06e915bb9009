#pragma once

#include "client/shell/holds.h"
#include "core/routine.h"

#include <array>
#include <chrono>
#include <deque>
#include <string>
#include <typeinfo>
#include <vector>

namespace Qor::Client {

// Takes events from the rules one at a time and shows each to the reactions. What a reaction leaves to RunAfter ends before the
// next event is taken.
class EventPump {
public:
    using Event = std::shared_ptr<Engine::GameEvent>;
    struct Ends {
        std::function<Event()> Poll;                                        // null: the rules have nothing to tell now
        std::function<void(const Event&)> React;
        std::function<void(const Event&)> Finish;                           // after the reactions and all that they left
    };
    explicit EventPump(Ends ends) : ends(std::move(ends)) {}

    Hold Pause() { return pauses.Take(); }                                  // the rules rest
    void RunAfter(std::string name, Routine routine);                       // the next event waits until it has ended
    Routine Pass();                                                         // the events of one frame
    bool HasCaughtUp() const { return hasCaughtUp; }                        // the rules had no more to tell in the last frame
    template<class Event>
    Routine WaitFor() { return WaitFor(typeid(Event)); }                    // in such a routine: keeps the other events for later
    void SortPostponed();                                                   // the most urgent first

    std::vector<std::string> Latest() const;                                // names of the last events, the oldest first
    std::function<std::chrono::steady_clock::time_point()> Now = std::chrono::steady_clock::now;
private:
    struct Queued {
        std::string Name;
        Routine Work;
    };
    Event Next();
    void Show(const Event& event);
    Routine RunQueued();
    Routine WaitFor(const std::type_info& type);

    Ends ends;
    Holds pauses;
    std::deque<Queued> queue;
    std::deque<Event> postponed;
    std::array<Event, 64> seen;
    size_t seenCount = 0;
    bool hasCaughtUp = false;
    std::chrono::steady_clock::time_point deadline;
};

}
