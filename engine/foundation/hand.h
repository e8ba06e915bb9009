#pragma once

#include "engine/foundation/enums.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Qor::Engine {

class QorNoise;

// A card of the duel. An ace counts 11 or 1; most cards have one value, which is then both.
struct Card {
    Card() = default;
    Card(int32_t value, int32_t altValue, Engine::Elements elements, std::string label, std::string altLabel = "")
        : Value(value), AltValue(altValue), Elements(elements), Label(std::move(label)),
          AltLabel(altLabel.empty() ? Label : std::move(altLabel)) {}

    int32_t Value = 0, AltValue = 0;
    Engine::Elements Elements = Engine::Elements::None;
    std::string Label, AltLabel;                                            // what the face shows for either value
    std::string ToString() const;
};

// The cards that a side has drawn in this turn. A hand never changes: drawing gives another hand.
class Hand {
public:
    static constexpr int32_t Limit = 21;                                    // the total to reach, and not to pass

    // One way of counting the cards.
    struct PossibleHand {
        int32_t Value = 0;
        int32_t LowestValue = 0;                                            // with every card at its other value
        std::vector<int32_t> CardsUsingAlt;                                 // indices of the cards counted at their other value
    };

    Hand() = default;
    explicit Hand(std::vector<Card> cards, int32_t comboCount = 0);
    Hand SetCard(int32_t index, Card card) const;
    Hand AddCard(Card card, bool isCombo) const;

    const std::vector<Card>& Cards() const { return cards; }
    const Card& GetCard(int32_t index) const { return cards.at(size_t(index)); }
    int32_t CardCount() const { return int32_t(cards.size()); }
    int32_t ComboCount() const { return comboCount; }                       // cards that came as combo draws
    Engine::Elements Elements() const { return elements; }                  // of all cards together
    int32_t GetElementCount(Engine::Elements any) const;                    // cards that have one of these elements
    int32_t GetMaxElementCount() const;                                     // the most cards that share an element

    std::vector<PossibleHand> PossibleHands() const;
    const PossibleHand& BestHand() const { return bestHand; }               // the highest up to the limit, else the lowest
    int32_t BestValue() const { return bestHand.Value; }
    int32_t LowestValue() const { return bestHand.LowestValue; }
    std::string ToString() const;
private:
    std::vector<Card> cards;
    int32_t comboCount = 0;
    Engine::Elements elements = Engine::Elements::None;
    PossibleHand bestHand;
};

// The cards of a room, drawn from the first on.
class Deck {
public:
    explicit Deck(std::vector<Card> cards) : cards(std::move(cards)) {}
    int32_t CardsLeft() const { return int32_t(cards.size() - next); }
    Card Pick();                                                            // only while cards are left
    void Shuffle(const QorNoise& noise);                                    // with the cards drawn before
    void Deplete() { next = cards.size(); }
private:
    std::vector<Card> cards;
    size_t next = 0;
};

}
