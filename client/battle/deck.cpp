#include "client/battle/deck.h"

#include "client/battle/battle_hero.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/game_card.h"
#include "engine/battle/battle_engine.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;
using Platform::Running;

Deck::Deck(BattleClient& battle) : BattlePart(battle) {}
Deck::~Deck() = default;

Running Deck::Deal(Hand hand, Strengths strengths) {
    drawing.Stop();
    hasHand = true;
    return drawing = battle.Start(Dealing(std::move(hand), std::move(strengths)));
}

Running Deck::Hit(Card card, Hand hand, Strengths strengths, SharedList<DeactivateEvent> deactivated) {
    if (!hasHand) return {};
    return drawing = battle.Start(Hitting(std::move(hand), std::move(strengths), std::move(deactivated)));
}

void Deck::StopDrawing() { drawing.Stop(); }

Routine Deck::Dealing(Hand hand, Strengths strengths) {
    for (int32_t i = 0; i < hand.CardCount(); i++) co_await Draw(hand, i);
    if (strengths) Wake(*strengths);
}

Routine Deck::Hitting(Hand hand, Strengths strengths, SharedList<DeactivateEvent> deactivated) {
    co_await Draw(hand, hand.CardCount() - 1);
    for (auto& event : deactivated) battle.Hero(event->HeroId).SetActivated(false);
    if (strengths) Wake(*strengths);
}

Routine Deck::Draw(Hand hand, int32_t index) {
    auto& card = GameCard::Spawn(screen.Deck);
    card.Flip(hand, index);
    card.View.PreBounce.Go();
    Platform::Ref<GameCard> drawn = card;
    co_yield battle.Board->Add(card).Wait();
    if (drawn) drawn->View.Bounce.Go();
}

void Deck::Wake(const HeroStrengthsUpdatedEventNew& strengths) {
    for (size_t i = 0; i < strengths.HeroIds.size(); i++) {
        auto& hero = battle.Hero(strengths.HeroIds[i]);
        hero.HasBeenActivated = true;
        hero.SetActivated(true);
        hero.SetStrengthMultiplier(strengths.Multiplier[i]);
        hero.GatherStrength(strengths.Strength[i]);
    }
    for (auto& id : rules.Heroes())
        if (auto& hero = battle.Hero(id); !hero.HasBeenActivated) hero.SetNonActive(true);
}

}
