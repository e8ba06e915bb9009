#pragma once

#include "client/fwd.h"
#include "engine/foundation/message_types.h"

namespace Qor::Client {

// The way into a dungeon and out of it.
class DungeonReactions {
public:
    explicit DungeonReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::DungeonEnteredEvent& event);
    void HandleEvent(const Engine::GuildBossDungeonEnteredEvent& event);
    void HandleEvent(const Engine::MazeDungeonEnteredEvent& event);
    void HandleEvent(const Engine::BaseDungeonFinishedEvent& event);
private:
    [[maybe_unused]] ClientHandler& hub;
};

}
