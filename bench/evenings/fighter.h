#pragma once

#include "engine/fwd.h"
#include "engine/messages/battle_events.h"

#include <memory>

enum class Manner { PlaysItself, Thinks };

// The next move of somebody who lets the battle play itself, or who looks at the hand, its bar, the targets, abilities and items.
std::shared_ptr<Qor::Engine::BattleAction> NextMove(Manner manner, const Qor::Engine::BattleEngine& battle,
                                                    const Qor::Engine::PlayerActionEvent& asked);
