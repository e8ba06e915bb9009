/*
 * Builds the engine by handing the metagame on to RuleEngine.
 */
#include "engine/rules/shop_engine.h"

namespace Qor::Engine {

ShopEngine::ShopEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

ShopEngine::~ShopEngine() = default;

}
