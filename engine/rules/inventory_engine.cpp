/*
 * Sets up the inventory engine with its own random state, seeded from the metagame's.
 */
#include "engine/rules/inventory_engine.h"

#include "engine/game/metagame.h"
#include "engine/player/chest.h"

namespace Qor::Engine {

InventoryEngine::InventoryEngine(Engine::Metagame& metagame) : RuleEngine(metagame), random(metagame.Random.Next()) {}

// Stands here because destroying the chests needs the complete Chest type.
InventoryEngine::~InventoryEngine() = default;

}
