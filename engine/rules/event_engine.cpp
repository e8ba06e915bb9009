/*
 * Constructs the engine, its random seeded from the metagame's Random.
 */
#include "engine/rules/event_engine.h"

#include "engine/game/metagame.h"

namespace Qor::Engine {

EventEngine::EventEngine(Engine::Metagame& metagame) : RuleEngine(metagame), random(metagame.Random.Next()) {}

}
