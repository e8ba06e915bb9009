#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

#include <memory>

namespace Qor::Client {

// The way into a dungeon and out of it.
class DungeonReactions {
public:
    explicit DungeonReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::DungeonEnteredEvent& event);             // also those of guild bosses and of the maze
    void HandleEvent(const Engine::BaseDungeonFinishedEvent& event);        // likewise
private:
    using Result = std::shared_ptr<const Engine::BaseDungeonFinishedEvent>;
    Routine Enter(std::shared_ptr<Engine::BattleEngine> battle, Hold polling);
    Routine Leave(Result result);
    Routine EndBattle(Result result);
    Routine ShowVictory(Result result, const Engine::DungeonData& dungeon);
    void PlayVictoryMusic();
    Routine GoOn(Result result, bool isVictory);
    Routine GoOnAfterVictory(Result result);
    Routine GoOnAfterDefeat(Result result);
    ClientHandler& hub;
};

}
