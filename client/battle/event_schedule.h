#pragma once

#include "client/shell/holds.h"
#include "platform/scene/routines.h"

#include <deque>
#include <string>
#include <vector>

namespace Qor::Engine { struct BattleEvent; }

namespace Qor::Client {

using BattleEventPtr = std::shared_ptr<const Engine::BattleEvent>;

// Which event of a battle is shown when. The rules name in each event the others that must be over before; everything else
// begins at once, in the order of the posts, and is shown side by side.
class EventSchedule {
public:
    using Starter = std::function<Platform::Running(BattleEventPtr)>;
    explicit EventSchedule(Starter start) : start(std::move(start)) {}

    void Post(BattleEventPtr event) { waiting.push_back(std::move(event)); }
    void Step();                                                            // once a frame, after the frame's events have been posted
    bool Empty() const { return waiting.empty() && shown.empty(); }
    std::string ToString() const;                                           // what is shown, and what waits for what
    Hold Pause() { return pauses.Take(); }                                  // nothing new begins
private:
    struct Shown {
        BattleEventPtr Event;
        Platform::Running Animation;
    };
    const Engine::BattleEvent* Obstacle(const BattleEventPtr& event) const; // one that must be over before; null: it may begin
    void Begin(std::deque<BattleEventPtr>::iterator event);

    Starter start;
    std::deque<BattleEventPtr> waiting;
    std::vector<Shown> shown;
    Holds pauses;
};

}
