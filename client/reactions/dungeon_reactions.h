#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/foundation/message_types.h"

namespace Qor::Client {

// The way into a dungeon and out of it.
class DungeonReactions {
public:
    explicit DungeonReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::DungeonEnteredEvent& event);             // also those of guild bosses and of the maze
    void HandleEvent(const Engine::BaseDungeonFinishedEvent& event);        // likewise
private:
    Routine Enter(std::shared_ptr<Engine::BattleEngine> battle, Hold polling);
    Routine Leave();
    ClientHandler& hub;
};

}
