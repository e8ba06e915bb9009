/*
 * Hands the metagame to RuleEngine; both lists start empty.
 */
#include "engine/rules/voucher_engine.h"

namespace Qor::Engine {

VoucherEngine::VoucherEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

VoucherEngine::~VoucherEngine() = default;

}
