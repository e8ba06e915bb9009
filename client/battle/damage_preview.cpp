#include "client/battle/damage_preview.h"

#include "client/missing.h"

namespace Qor::Client {

DamagePreview::DamagePreview(BattleClient& battle) : BattlePart(battle) {}
DamagePreview::~DamagePreview() = default;
void DamagePreview::Show(std::shared_ptr<const Engine::BattleState> state, const Engine::BattleMonsterId& monster) { Missing(); }
void DamagePreview::Reset() { Missing(); }
void DamagePreview::Reset(const Engine::BattleMonsterId& monster) { Missing(); }

}
