#include "client/battle/stand_events.h"

#include "client/battle/board.h"
#include "client/battle/deck.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

StandEvents::StandEvents(BattleClient& battle) : BattlePart(battle) {}

Routine StandEvents::HandleEvent(const StandEvent& event) {
    auto hold = battle.HoldEvents();                                        // until the blows have been shown
    battle.Deck->StopDrawing();
    battle.Deck->ForgetHand();
    battle.Board->Clear();
    battle.Start(battle.ShowAll(event.DeactivateEvents));
    co_await battle.ShowAll(event.UseMeleeEvents, 0.4f);
    if (!event.MonsterDiedEvents.empty()) {
        co_yield WaitSeconds(0.3f);
        co_await battle.ShowAll(event.MonsterDiedEvents, 0.3f);
    }
    co_yield WaitSeconds(0.3f);
}

}
