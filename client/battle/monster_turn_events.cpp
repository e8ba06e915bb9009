#include "client/battle/monster_turn_events.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_monster.h"
#include "client/battle/board.h"
#include "client/battle/party_bars.h"
#include "client/missing.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

MonsterTurnEvents::MonsterTurnEvents(BattleClient& battle) : BattlePart(battle) {}

Routine MonsterTurnEvents::HandleEvent(const OpponentTurnEvent& event) {
    battle.BattleControls->Lock();
    battle.Board->Clear();
    co_return;
}

Routine MonsterTurnEvents::HandleEvent(const OpponentTurnUpdateActorStatusesEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const OpponentTurnUpdateShieldsEvent& event) { return Missing(); }

Routine MonsterTurnEvents::HandleEvent(const PostOpponentTurnEvent& event) {
    co_await battle.ShowAll(event.MonsterPlayTurnEvents, 0.3f);
    battle.PartyBars->RefreshHealth(event.CombinedHealth);
}

Routine MonsterTurnEvents::HandleEvent(const MonsterPlayTurnEvent& event) {
    battle.Monster(event.MonsterId).RefreshTurnsUntilAttack(event.TurnsUntilAttack, event.PrevTurnsUntilAttack);
    co_await battle.Show(event.MonsterAttackEvent);
}

Routine MonsterTurnEvents::HandleEvent(const MonsterPreTurnEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const MonsterUseAbilitiesAtSpawnEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const MonsterTurnsChangedEvent& event) { return Missing(); }

}
