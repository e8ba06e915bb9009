#include "client/battle/monster_field.h"

#include "client/battle/battle_monster.h"
#include "client/missing.h"

namespace Qor::Client {

MonsterField::MonsterField(BattleClient& battle) : BattlePart(battle) {}
MonsterField::~MonsterField() = default;
Platform::Running MonsterField::Fill(int32_t room) { return Missing(); }
void MonsterField::Clear() { Missing(); }
void MonsterField::Remove(const Engine::BattleMonsterId& monster) { Missing(); }
BattleMonster& MonsterField::Find(const Engine::BattleMonsterId& monster) const { return Missing().In(world); }
const std::vector<Engine::BattleMonsterId>& MonsterField::Ids() const {
    static const std::vector<Engine::BattleMonsterId> none;
    Missing();
    return none;
}
Platform::Vec3 MonsterField::PlaceOf(const Engine::BattleMonsterId& monster) const { return Missing(); }
Platform::Object& MonsterField::ItemField() const { return Missing().In(world); }
void MonsterField::RefreshMonsterTokens(const Engine::BattleMonsterId& monster) { Missing(); }
void MonsterField::RefreshMonsterStatusProgress(const Engine::BattleMonsterId& monster) { Missing(); }
void MonsterField::PutMonsterInFront(const Engine::BattleMonsterId& monster) { Missing(); }
void MonsterField::ForgetShieldIcons() { Missing(); }

}
