#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// Attacks, skills and abilities of monsters.
class MonsterAttackEvents : public BattlePart {
public:
    explicit MonsterAttackEvents(BattleClient& battle);

    // A skill that comes with the attack is shown as it lands.
    Routine Attack(std::shared_ptr<const Engine::MonsterAttackEvent> attack, bool animated,
                   std::shared_ptr<const Engine::MonsterUseSpecialSkillEvent> skill = nullptr);
    Routine CounterAttack(std::shared_ptr<const Engine::MonsterAttackEvent> attack);
    void FlashScreen(float lost);                                           // its edges redden, the more the larger the part of all health
    Engine::RoomType RoomType() const;

    Routine HandleEvent(const Engine::MonsterUseAbilityDamage& event);
    Routine HandleEvent(const Engine::MonsterUseSpecialSkillEvent& event);
    Routine HandleEvent(const Engine::MonsterUseSpecialAbilityEvent& event);
private:
    struct Wound {                                                          // of one hero
        Engine::BattleHeroId Hero;
        int32_t Damage, DestroyDamage;
        bool IsCritical, IsDodged, IsReflected;
        Engine::AttackEffectiveness Effectiveness;
        Engine::Elements Elements;
    };
    void Lunge(const Engine::BattleMonsterId& monster);
    void ShowWounds(const std::vector<Wound>& wounds, int32_t newHealth);
    Routine ShowWound(Wound wound);
    std::string TextOf(const Wound& wound) const;
    Platform::Ref<Platform::Object> flash;
};

}
