#include "client/battle/hero_events.h"

#include "client/missing.h"

namespace Qor::Client {

HeroEvents::HeroEvents(BattleClient& battle) : BattlePart(battle) {}
Routine HeroEvents::HandleEvent(const Engine::UseMeleeEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const Engine::MeleeAttackEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const Engine::SuperCastEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const Engine::ComboCastEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const Engine::DeactivateEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const Engine::HeroAreaAttackActivatedEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const Engine::HeroTokensAddedEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const Engine::HeroComboTokensAddedEvent& event) { return Missing(); }
Routine HeroEvents::HandleEvent(const Engine::AwakenHandCondSkillActivatedEvent& event) { return Missing(); }

}
