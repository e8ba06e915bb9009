#include "client/battle/deck.h"

#include "client/missing.h"

namespace Qor::Client {

Deck::Deck(BattleClient& battle) : BattlePart(battle) {}
Deck::~Deck() = default;
Platform::Running Deck::Deal(Engine::Hand hand, std::shared_ptr<const Engine::HeroStrengthsUpdatedEventNew> strengths) {
    return Missing();
}
Platform::Running Deck::Hit(Engine::Card card, Engine::Hand hand, std::shared_ptr<const Engine::HeroStrengthsUpdatedEventNew> strengths,
                            Engine::SharedList<Engine::DeactivateEvent> deactivated) {
    return Missing();
}
void Deck::StopDrawing() { Missing(); }
void Deck::ForgetHand() { Missing(); }

}
