#include "client/battle/player_turn_events.h"

#include "client/missing.h"

namespace Qor::Client {

PlayerTurnEvents::PlayerTurnEvents(BattleClient& battle) : BattlePart(battle) {}
Routine PlayerTurnEvents::HandleEvent(const Engine::CardsDealtEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::PostCardsDealtEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::PlayerActionEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::HitCardEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::CardDrawnEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::OverchargeEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::HandChangedEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::BattleSlideEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::ItemUsedEvent& event) { return Missing(); }
Routine PlayerTurnEvents::HandleEvent(const Engine::ItemAppliedToHeroEvent& event) { return Missing(); }

}
