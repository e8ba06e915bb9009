#include "client/battle/battle_controls.h"

#include "client/missing.h"

namespace Qor::Client {

BattleControls::BattleControls(BattleClient& battle) : BattlePart(battle) {}
BattleControls::~BattleControls() = default;
void BattleControls::Open(bool canDeal, bool canHit) { Missing(); }
void BattleControls::Lock() { Missing(); }
void BattleControls::SetInteractable(bool value) { Missing(); }
void BattleControls::Hide() { Missing(); }
void BattleControls::HideDeal() { Missing(); }
bool BattleControls::CanAct() const { return Missing(); }
bool BattleControls::Send(std::shared_ptr<Engine::BattleAction> action) { return Missing(); }
void BattleControls::DisableAutoPlay() { Missing(); }
void BattleControls::ExecuteAutoPlay(bool canDeal, bool canHit) { Missing(); }
void BattleControls::AllowAutoPlay(bool allow) { Missing(); }

}
