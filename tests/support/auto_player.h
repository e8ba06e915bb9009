#pragma once

#include "engine/game/game.h"
#include "engine/messages/battle_actions.h"
#include "engine/messages/game_events.h"

#include <functional>
#include <memory>

namespace Qor::Client {

// The move of a careful player: deals, draws below 15, stands, and lets a lost dungeon go. Null while he isn't asked.
std::shared_ptr<Engine::BattleAction> NextMove(const Engine::BattleEngine& battle, const Engine::GameEvent& event);
void EnterFurthestDungeon(Engine::QorGame& game);

// Where somebody goes once the tutorial is behind him, and how he plays there.
struct PlayStyle {
    std::function<void(Engine::QorGame&)> Depart = EnterFurthestDungeon;
    std::function<std::shared_ptr<Engine::BattleAction>(const Engine::BattleEngine&, const Engine::GameEvent&)> Move = NextMove;
};

// Plays a game that nobody sees: takes the steps of the tutorial, then departs as his style is, answers what is asked on the
// way and makes the moves of the battle.
class AutoPlayer {
public:
    AutoPlayer(Engine::QorGame& game, PlayStyle style) : game(game), style(std::move(style)) {}
    void Next();                                                            // between two dungeons
    void Answer(const Engine::GameEvent& event);
private:
    Engine::QorGame& game;
    PlayStyle style;
};

}
