#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/foundation/message_types.h"

namespace Qor::Client {

// Attacks, skills and abilities of monsters.
class MonsterAttackEvents : public BattlePart {
public:
    explicit MonsterAttackEvents(BattleClient& battle);

    Routine CounterAttack(std::shared_ptr<const Engine::MonsterAttackEvent> attack);
    Routine HandleEvent(const Engine::MonsterAttackEvent& event);
    Routine HandleEvent(const Engine::MonsterUseAbilityDamage& event);
    Routine HandleEvent(const Engine::MonsterUseSpecialSkillEvent& event);
    Routine HandleEvent(const Engine::MonsterUseSpecialAbilityEvent& event);
};

}
