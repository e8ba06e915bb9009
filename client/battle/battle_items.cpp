#include "client/battle/battle_items.h"

#include "client/missing.h"

namespace Qor::Client {

BattleItems::BattleItems(BattleClient& battle) : BattlePart(battle) {}
BattleItems::~BattleItems() = default;
void BattleItems::Show() { Missing(); }
void BattleItems::Hide() { Missing(); }
void BattleItems::HideUseMenu() { Missing(); }
void BattleItems::DecreaseStackCount(const Engine::ItemDataId& item) { Missing(); }
bool BattleItems::TryUseItem(const Engine::BattleHeroId& hero) { return Missing(); }

}
