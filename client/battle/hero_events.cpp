#include "client/battle/hero_events.h"

#include "client/battle/battle_hero.h"
#include "client/battle/monster_field.h"
#include "client/missing.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

HeroEvents::HeroEvents(BattleClient& battle) : BattlePart(battle) {}

Routine HeroEvents::HandleEvent(const UseMeleeEvent& event) {
    for (size_t i = 0; i < event.MeleeAttackEvents.size(); i++) {
        co_await battle.Show(event.MeleeAttackEvents[i]);
        if (i < event.MonsterDamagedEvents.size()) co_await battle.Show(event.MonsterDamagedEvents[i]);
    }
}

Routine HeroEvents::HandleEvent(const MeleeAttackEvent& event) {
    battle.Hero(event.HeroId).MeleeAttack(battle.MonsterField->PlaceOf(event.MonsterId), event.WasDodged);
    co_return;
}

Routine HeroEvents::HandleEvent(const SuperCastEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const ComboCastEvent& event) { return Missing(); }

Routine HeroEvents::HandleEvent(const DeactivateEvent& event) {
    battle.Hero(event.HeroId).SetActivated(false);
    co_return;
}

Routine HeroEvents::HandleEvent(const HeroAreaAttackActivatedEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const HeroTokensAddedEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const HeroComboTokensAddedEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const AwakenHandCondSkillActivatedEvent& event) { return Missing(); }

}
