/*
 * Seeds the engine's own random state from the metagame's Random.
 */
#include "engine/rules/summon_engine.h"

#include "engine/game/metagame.h"

namespace Qor::Engine {

SummonEngine::SummonEngine(Engine::Metagame& metagame) : RuleEngine(metagame), random(metagame.Random.Next()) {}

}
