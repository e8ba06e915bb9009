/*
 * Finds the best total of a drawn hand and deals cards from a deck. The Hand constructor joins the
 * elements, lists the ways of counting through PossibleHands and keeps the winner, so reading it
 * later costs nothing. SetCard and AddCard run a changed copy through that constructor again,
 * which keeps the stored results true to the cards.
 */
#include "engine/foundation/hand.h"

#include "core/format.h"
#include "engine/foundation/noise.h"

#include <algorithm>

namespace Qor::Engine {

std::string Card::ToString() const {
    return Format("[Card - Value: {0}, AltValue: {1}, Elements: {2}, Label: {3}]", Value, AltValue, Elements, Label);
}

// 20 beats 22, 22 beats 25 and 21 beats 20.
static bool IsBetter(int32_t total, int32_t best) {
    if (total > Hand::Limit) return total < best;
    return best > Hand::Limit || total > best;
}

Hand::Hand(std::vector<Card> cards, int32_t comboCount) : cards(std::move(cards)), comboCount(comboCount) {
    for (const Card& card : this->cards) elements |= card.Elements;
    auto hands = PossibleHands();
    // Even a hand without cards has one way of counting, with total 0, so front() exists.
    auto* best = &hands.front();
    for (auto& hand : hands)
        if (IsBetter(hand.Value, best->Value)) best = &hand;
    bestHand = std::move(*best);
}

Hand Hand::SetCard(int32_t index, Card card) const {
    auto changed = cards;
    changed.at(size_t(index)) = std::move(card);
    return Hand(std::move(changed), comboCount);
}

Hand Hand::AddCard(Card card, bool isCombo) const {
    auto more = cards;
    more.push_back(std::move(card));
    return Hand(std::move(more), comboCount + isCombo);
}

int32_t Hand::GetElementCount(Engine::Elements any) const {
    return int32_t(std::ranges::count_if(cards, [&](const Card& card) { return HasAny(card.Elements, any); }));
}

int32_t Hand::GetMaxElementCount() const {
    int32_t most = 0;
    for (auto element : Enumerate(elements)) most = std::max(most, GetElementCount(element));
    return most;
}

// In the order of counting in base 2, the first card being the lowest digit. Of equal totals the first one is the best hand.
std::vector<Hand::PossibleHand> Hand::PossibleHands() const {
    std::vector<PossibleHand> hands(1);
    for (const Card& card : cards) {
        hands[0].Value += card.Value;
        hands[0].LowestValue += card.AltValue;
    }
    for (int32_t i = 0; i < CardCount(); i++) {
        int32_t change = GetCard(i).AltValue - GetCard(i).Value;
        // The count is taken before the loop, so copies added for this card are not turned again.
        // Two cards of 11 or 1 give 22, 12, 12 and 2, and the first 12 wins. Each card with two
        // values doubles the list.
        for (size_t hand = 0, known = hands.size(); change != 0 && hand < known; hand++) {
            auto turned = hands[hand];
            turned.Value += change;
            turned.CardsUsingAlt.push_back(i);
            hands.push_back(std::move(turned));
        }
    }
    return hands;
}

std::string Hand::ToString() const {
    std::string text = Format("Total: {0}  Cards:", BestValue());
    for (const Card& card : cards) text += ", " + card.ToString();
    return text;
}

Card Deck::Pick() {
    // Throws std::out_of_range when no cards are left, before the position moves.
    Card card = cards.at(next);
    next++;
    return card;
}

void Deck::Shuffle(const QorNoise& noise) {
    cards = noise.Permute(cards);
    next = 0;
}

}
