#include "client/battle/party_events.h"

#include "client/missing.h"

namespace Qor::Client {

PartyEvents::PartyEvents(BattleClient& battle) : BattlePart(battle) {}
Routine PartyEvents::HandleEvent(const Engine::HeroStatusChangeEvent& event) { return Missing(); }
Routine PartyEvents::HandleEvent(const Engine::PlayerStatusEffectsEvent& event) { return Missing(); }
Routine PartyEvents::HandleEvent(const Engine::PeriodicDamageEvent& event) { return Missing(); }
Routine PartyEvents::HandleEvent(const Engine::PlayerShieldChangedEvent& event) { return Missing(); }
Routine PartyEvents::HandleEvent(const Engine::HeroHealedEvent& event) { return Missing(); }
Routine PartyEvents::HandleEvent(const Engine::HeroHealedBetweenRoomsEvent& event) { return Missing(); }
Routine PartyEvents::HandleEvent(const Engine::HeroResistedDeathEvent& event) { return Missing(); }

}
