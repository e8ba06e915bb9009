#include "engine/rules/pvp_engine.h"

namespace Qor::Engine {

PvPEngine::PvPEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

PvPEngine::~PvPEngine() = default;

}
