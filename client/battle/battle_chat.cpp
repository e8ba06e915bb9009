#include "client/battle/battle_chat.h"

#include "client/missing.h"

namespace Qor::Client {

BattleChat::BattleChat(BattleClient& battle) : BattlePart(battle) {}
BattleChat::~BattleChat() = default;
bool BattleChat::IsOpen() const { return Missing(); }
void BattleChat::RefreshFeed() { Missing(); }
void BattleChat::Toggle() { Missing(); }

}
