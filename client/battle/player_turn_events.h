/*
 * Declares the routines that play the player's turn, one overload for each kind of event, so that
 * the event's type alone picks the handler. Some of these events carry others that are handled
 * here too, as HitCardEvent does with CardDrawnEvent and OverchargeEvent.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// Cards and choices of the player's turn.
class PlayerTurnEvents : public BattlePart {
public:
    explicit PlayerTurnEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::CardsDealtEvent& event);
    Routine HandleEvent(const Engine::PostCardsDealtEvent& event);
    Routine HandleEvent(const Engine::PlayerActionEvent& event);
    Routine HandleEvent(const Engine::HitCardEvent& event);
    Routine HandleEvent(const Engine::CardDrawnEvent& event);
    Routine HandleEvent(const Engine::OverchargeEvent& event);
    Routine HandleEvent(const Engine::HandChangedEvent& event);
    Routine HandleEvent(const Engine::BattleSlideEvent& event);
    Routine HandleEvent(const Engine::ItemUsedEvent& event);
    Routine HandleEvent(const Engine::ItemAppliedToHeroEvent& event);
private:
    // Called only when the player may deal or hit.
    void ShowTarget();
};

}
