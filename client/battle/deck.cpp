/*
 * Lays cards from the deck on the table one after another and starts what each does to heroes.
 * Deal replaces a drawing in progress, while Hit queues behind it; both pass through Lay and then
 * Wake. Each draw takes a new number from draws, by which effects still under way notice that they
 * are outdated.
 */
#include "client/battle/deck.h"

#include "client/battle/battle_hero.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/game_card.h"
#include "client/battle/party_bars.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;
using Platform::Running;

Deck::Deck(BattleClient& battle) : BattlePart(battle) {}
Deck::~Deck() = default;

Running Deck::Deal(Hand hand, Strengths strengths) {
    drawing.Stop();
    hasHand = true;
    return drawing = battle.Start(Dealing({std::move(hand), 0, std::move(strengths), ++draws, {}}));
}

Running Deck::Hit(Hand hand, Strengths strengths, SharedList<DeactivateEvent> deactivated) {
    if (!hasHand) return {};
    // Read before the hand is moved from in the next line.
    int32_t last = hand.CardCount() - 1;
    return drawing = battle.Start(Hitting({std::move(hand), last, std::move(strengths), ++draws, {}}, std::move(deactivated), drawing));
}

void Deck::StopDrawing() {
    drawing.Stop();
    // Wakes that a deal has started run on their own and aren't part of drawing; the new number is
    // what makes them give up.
    draws++;
}

// What a card does goes on beside the next ones.
Routine Deck::Dealing(Drawn drawn) {
    if (drawn.Hand.CardCount() == 0) battle.PartyBars->RefreshMana(drawn.Hand);
    for (int32_t i = 0; i < drawn.Hand.CardCount(); i++) {
        drawn.Index = i;
        co_await Lay(drawn);
        // Wake gets a copy, since Index and Card change with the next card. The deal is thus over
        // when its last card lies, not when its lights have arrived.
        battle.Start(Wake(drawn));
    }
}

Routine Deck::Hitting(Drawn drawn, SharedList<DeactivateEvent> deactivated, Running before) {
    co_yield before.Wait();
    // ForgetHand may have been called during the wait.
    if (!hasHand) co_return;
    co_await Lay(drawn);
    // Before Wake, or it would put out heroes whom this very card activates.
    for (auto& event : deactivated) battle.Hero(event->HeroId).SetActivated(false);
    co_await Wake(drawn);
}

std::vector<BattleHeroId> Deck::HeroesOf(Elements elements) const {
    std::vector<BattleHeroId> found;
    for (auto& id : rules.Heroes())
        if (HasAny(rules.GetHero(id).Elements(), elements)) found.push_back(id);
    return found;
}

// From the deck to the table; the total follows each card.
Routine Deck::Lay(Drawn& drawn) {
    auto& audio = world.The<Platform::Audio>();
    auto& card = GameCard::Spawn(screen.Deck);
    drawn.Card = card;
    card.Flip(drawn.Hand, drawn.Index);
    if (!battle.Shown.AutoPlay) audio.Play("CardDraw");
    card.View.PreBounce.Go();
    co_yield battle.Board->Add(card).Wait();
    // The card may have been removed while it flew.
    if (!drawn.Card) co_return;
    drawn.Card->View.Bounce.Go();
    audio.Play("CardTable");
    if (!HeroesOf(drawn.Card->Card.Elements).empty()) drawn.Card->ShowGlow();
    if (drawn.IsLast()) ShowCombos(drawn.Hand);
    auto& cards = drawn.Hand.Cards();
    // In a hand of three the first card shows the mana of one card, the second that of two, and
    // the last that of the whole hand.
    battle.PartyBars->RefreshMana(drawn.IsLast() ? drawn.Hand : Hand(std::vector(cards.begin(), cards.begin() + drawn.Index + 1)));
}

}
