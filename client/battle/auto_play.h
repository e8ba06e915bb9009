#pragma once

#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <optional>

// What a battle does that plays itself: deals, draws while that can't overdraw by much, casts what helps, stands.
namespace Qor::Client {

bool DrawsByItself(const Engine::Hand& hand);

struct AutomaticCast {
    Engine::BattleHeroId Hero;
    bool IsCombo;
};
std::optional<AutomaticCast> FindAutomaticCast(const Engine::BattleEngine& battle, const Engine::Hand& hand);

}
