#include "client/battle/monster_info.h"

#include "client/missing.h"

namespace Qor::Client {

MonsterInfo::MonsterInfo(BattleClient& battle) : BattlePart(battle) {}
MonsterInfo::~MonsterInfo() = default;
void MonsterInfo::ShowMonsterInfo(const Engine::BattleMonsterId& monster, bool showTargetInfo) { Missing(); }
void MonsterInfo::HideMonsterInfo() { Missing(); }
void MonsterInfo::HidePanel() { Missing(); }
void MonsterInfo::SetMonsterInfoSize() { Missing(); }
Engine::BattleMonsterId MonsterInfo::Monster() const { return Missing(); }
void MonsterInfo::RefreshNoTargetInfo(bool show) { Missing(); }
void MonsterInfo::RefreshEffectivenessInfo(const Engine::BattleMonsterId& monster) { Missing(); }
void MonsterInfo::RemoveTargetIndicator() { Missing(); }

}
