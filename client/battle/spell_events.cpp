#include "client/battle/spell_events.h"

#include "client/missing.h"

namespace Qor::Client {

SpellEvents::SpellEvents(BattleClient& battle) : BattlePart(battle) {}
Routine SpellEvents::HandleEvent(const Engine::SpellCastEvent& event) { return Missing(); }
Routine SpellEvents::HandleEvent(const Engine::TestAbilityEffectEvent& event) { return Missing(); }

}
