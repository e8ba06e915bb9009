#include "client/battle/stand_events.h"

#include "client/missing.h"

namespace Qor::Client {

StandEvents::StandEvents(BattleClient& battle) : BattlePart(battle) {}
Routine StandEvents::HandleEvent(const Engine::StandEvent& event) { return Missing(); }

}
