/*
 * Starts the engine's own random sequence from one draw of metagame.Random.
 */
#include "engine/rules/fusion_engine.h"

#include "engine/game/metagame.h"

namespace Qor::Engine {

FusionEngine::FusionEngine(Engine::Metagame& metagame) : RuleEngine(metagame), random(metagame.Random.Next()) {}

}
