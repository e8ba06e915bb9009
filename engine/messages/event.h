#pragma once

#include "core/fields.h"
#include "core/format.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/localization.h"
#include "engine/fwd.h"

#include <memory>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

namespace Qor::Engine {

// Messages and records travel as shared pointers: outer events hold inner ones, and whoever finishes a run still writes into its event.
template<class T>
using SharedList = std::vector<std::shared_ptr<T>>;

// What the client and the server ask of the rules.
struct GameAction {
    virtual ~GameAction() = default;
};
// May arrive at any moment: requests of the player and all that the server sends.
struct OOBAction : GameAction {};

// A move of the player in a battle.
struct BattleAction {
    virtual ~BattleAction() = default;
    int32_t RoomIndex = 0;                                                  // of the room it was made for
};

// What the rules tell the client.
struct GameEvent {
    virtual ~GameEvent() = default;
    virtual int32_t Priority() const { return 0; }                          // while the game starts, higher ones come first
    std::string ToString() const;                                           // the class and its fields, for logs

    // A battle event waits until no event of these classes, or with these ids, is waiting or being shown.
    FIELDS((std::string) EventId, (std::vector<std::type_index>) PrerequisiteEvents, (std::vector<std::string>) PrerequisiteEventIds)
};

// Events in the order in which the rules post them.
class EventQueue {
public:
    virtual ~EventQueue() = default;
    void Post(std::shared_ptr<GameEvent> event) { DoPost(std::move(event), false); }
    void Post(std::shared_ptr<GameEvent> event, std::type_index prerequisite) {
        event->PrerequisiteEvents.push_back(prerequisite);
        DoPost(std::move(event), false);
    }
    void SilentPost(std::shared_ptr<GameEvent> event) { DoPost(std::move(event), true); }      // changes a battle's state, shows nothing
    std::vector<std::shared_ptr<GameEvent>> GetEvents() { return std::exchange(events, {}); }  // all of them; the queue is empty then
    bool HasEvents() const { return !events.empty(); }
protected:
    virtual void DoPost(std::shared_ptr<GameEvent> event, bool silent) {
        if (!silent) events.push_back(std::move(event));
    }
private:
    std::vector<std::shared_ptr<GameEvent>> events;
};

}
