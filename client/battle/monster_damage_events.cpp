#include "client/battle/monster_damage_events.h"

#include "client/battle/battle_monster.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

MonsterDamageEvents::MonsterDamageEvents(BattleClient& battle) : BattlePart(battle) {}

Routine MonsterDamageEvents::HandleEvent(const MonsterDamagedEvent& event) {
    co_yield WaitSeconds(0.5f);                                             // when the blow lands
    auto& monster = battle.Monster(event.MonsterId);
    if (event.WasDodged) monster.Dodge();
    else monster.Damage();
    monster.RefreshHealth(event.NewHealth);
    co_await battle.Show(event.DeathEvent);
}

}
