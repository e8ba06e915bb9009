#include "client/battle/player_turn_events.h"

#include "client/battle/battle_controls.h"
#include "client/battle/board.h"
#include "client/battle/deck.h"
#include "client/battle/hero_field.h"
#include "client/missing.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

static constexpr float nextEventAfter = 0.25f;                              // cards go on flying meanwhile

PlayerTurnEvents::PlayerTurnEvents(BattleClient& battle) : BattlePart(battle) {}

Routine PlayerTurnEvents::HandleEvent(const CardsDealtEvent& event) {
    battle.Shown.Hand = event.InitialHand;
    battle.Board->Clear();
    battle.HeroField->Deactivate();
    battle.BattleControls->HideDeal();
    battle.Deck->Deal(event.InitialHand, event.HeroStrengthsUpdatedEventNew);
    co_yield WaitSeconds(nextEventAfter);
}

Routine PlayerTurnEvents::HandleEvent(const PostCardsDealtEvent& event) {
    battle.Deck->HeroActiveSoundPitch = 0.5f;
    co_return;
}

Routine PlayerTurnEvents::HandleEvent(const PlayerActionEvent& event) {
    battle.BattleControls->Open(event.CanDeal, event.CanHit);
    if (event.CanDeal) {
        battle.Shown.Hand = {};
        battle.Deck->ForgetHand();
        battle.HeroField->Deactivate();
    }
    co_return;
}

Routine PlayerTurnEvents::HandleEvent(const HitCardEvent& event) {
    if (event.OverchargeEvent) {
        co_await battle.Show(event.CardDrawnEvent);
        co_await battle.Show(event.OverchargeEvent);
    } else {
        battle.Start(battle.Show(event.CardDrawnEvent));
        co_yield WaitSeconds(nextEventAfter);
    }
}

Routine PlayerTurnEvents::HandleEvent(const CardDrawnEvent& event) {
    battle.Shown.Hand = event.Hand;
    co_yield battle.Deck->Hit(event.Card, event.Hand, event.HeroStrengthsUpdatedEventNew, event.DeactivateEvents).Wait();
}

Routine PlayerTurnEvents::HandleEvent(const OverchargeEvent& event) {
    battle.Deck->StopDrawing();
    auto burst = [this] { battle.HeroField->Deactivate(); };
    co_yield battle.Board->Overcharge(burst).Wait();
}

Routine PlayerTurnEvents::HandleEvent(const HandChangedEvent& event) {
    battle.Shown.Hand = event.Hand;
    battle.Board->Clear();
    battle.HeroField->Deactivate();
    co_yield battle.Deck->Deal(event.Hand, event.HeroStrengthsUpdatedEventNew).Wait();
}

Routine PlayerTurnEvents::HandleEvent(const BattleSlideEvent& event) {
    for (auto& calls : {event.EnableCalls, event.DisableCalls})
        for (auto& call : calls) call();
    co_return;
}

Routine PlayerTurnEvents::HandleEvent(const ItemUsedEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const ItemAppliedToHeroEvent& event) { return Missing(); }

}
