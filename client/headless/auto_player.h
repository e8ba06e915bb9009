#pragma once

#include "engine/foundation/battle_actions.h"
#include "engine/foundation/game_events.h"
#include "engine/game/game.h"

#include <memory>

namespace Qor::Client {

// The move of a careful player: deals, draws below 15, stands. Null while he isn't asked.
std::shared_ptr<Engine::BattleAction> NextMove(const Engine::BattleEngine& battle, const Engine::GameEvent& event);

// Plays a game that nobody sees: takes the steps of the tutorial, then enters the furthest open dungeon, answers what is asked on
// the way and makes the moves of the battle.
class AutoPlayer {
public:
    explicit AutoPlayer(Engine::QorGame& game) : game(game) {}
    void Next();                                                            // between two dungeons
    void Answer(const Engine::GameEvent& event);
private:
    Engine::QorGame& game;
};

}
