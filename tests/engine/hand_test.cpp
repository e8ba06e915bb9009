/*
 * Checks the counting of a hand whose cards have two possible values, its combo and element
 * counts, and the drawing of a deck. A Hand is not changed by AddCard() or SetCard(); they return
 * another one, so earlier hands can still be compared. A Deck does change, and Pick() throws once
 * it is empty.
 */
#include "engine/foundation/hand.h"

#include "engine/foundation/noise.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

Hand HandOf(const std::vector<std::pair<int32_t, int32_t>>& values) {
    Hand hand;
    for (auto [value, altValue] : values) hand = hand.AddCard(Card(value, altValue, Elements::None, std::to_string(value)), false);
    return hand;
}

TEST(HandTest, CountsTheBestWay) {
    constexpr std::pair Ace(11, 1), Ten(10, 10), Nine(9, 9), Five(5, 5);
    struct Case {
        std::vector<std::pair<int32_t, int32_t>> Values;
        int32_t Best, Lowest;
        std::vector<int32_t> Turned;
        std::vector<int32_t> Ways;
    };
    // The best way is the highest total up to 21, the first one if two are equal, or the lowest if
    // all are over. Ace, Ace, Nine gives 31, 21, 21, 11: turning card 0 comes first and wins. The
    // first card changes fastest in the list. LowestValue() takes the second value of each card,
    // hence 16 and not 6 for {1, 11} with Five.
    const Case cases[] = {
        {{}, 0, 0, {}, {0}},
        {{Ace, Nine}, 20, 10, {}, {20, 10}},
        {{Ace, Ace, Nine}, 21, 11, {0}, {31, 21, 21, 11}},
        {{Ace, Nine, Ace}, 21, 11, {0}, {31, 21, 21, 11}},
        {{Ten, Ace, Ten, Ace}, 22, 22, {1, 3}, {42, 32, 32, 22}},
        {{Ten, Ten, Five}, 25, 25, {}, {25}},
        {{{1, 11}, Five}, 16, 16, {0}, {6, 16}},
        {{{2, 1}, {3, 1}, {30, 10}}, 15, 12, {2}, {35, 34, 33, 32, 15, 14, 13, 12}},
    };
    for (auto& [values, best, lowest, turned, ways] : cases) {
        Hand hand = HandOf(values);
        std::vector<int32_t> totals;
        for (auto& way : hand.PossibleHands()) totals.push_back(way.Value);
        SCOPED_TRACE(hand.ToString());
        EXPECT_EQ(hand.BestValue(), best);
        EXPECT_EQ(hand.LowestValue(), lowest);
        EXPECT_EQ(hand.BestHand().CardsUsingAlt, turned);
        EXPECT_EQ(totals, ways);
    }
}

TEST(HandTest, ChangesGiveOtherHands) {
    const Card fire(11, 1, Elements::Fire, "A", "1"), water(5, 5, Elements::Water, "5");
    const Hand two({fire, water}, 2);
    // 11 + 5 + 6 is 22, so the first card counts 1 and the best is 12. The true raises the combo
    // count from 2 to 3.
    Hand three = two.AddCard(Card(6, 6, Elements::Fire | Elements::Water, "Joker"), true);
    Hand other = three.SetCard(0, water);

    EXPECT_EQ(two.ToString(), "Total: 16  Cards:, [Card - Value: 11, AltValue: 1, Elements: Fire, Label: A], "
                              "[Card - Value: 5, AltValue: 5, Elements: Water, Label: 5]");
    EXPECT_EQ(three.BestValue(), 12);
    EXPECT_EQ(three.GetCard(2).AltLabel, "Joker");
    EXPECT_EQ(other.BestValue(), 16);
    EXPECT_EQ(two.ComboCount(), 2);
    EXPECT_EQ(other.ComboCount(), 3);
    EXPECT_THROW(three.SetCard(3, fire), std::out_of_range);
    EXPECT_THROW(three.GetCard(-1), std::out_of_range);
}

TEST(HandTest, CountsElements) {
    Hand hand;
    for (auto elements : {Elements::Fire, Elements::Fire, Elements::Water, Elements::Fire | Elements::Water, Elements::None})
        hand = hand.AddCard(Card(2, 2, elements, "2"), false);
    EXPECT_EQ(hand.Elements(), Elements::Fire | Elements::Water);
    EXPECT_EQ(hand.GetElementCount(Elements::Water), 2);
    // A card counts if it shares an element with the mask, and once even if it has both: 2 + 1 + 1
    // = 4.
    EXPECT_EQ(hand.GetElementCount(Elements::Fire | Elements::Water), 4);
    EXPECT_EQ(hand.GetMaxElementCount(), 3);
    EXPECT_EQ(Hand().GetMaxElementCount(), 0);
}

TEST(DeckTest, ShufflesDrawnCardsIn) {
    std::vector<Card> cards;
    for (char letter : std::string("ABCDEFGH")) cards.emplace_back(2, 2, Elements::None, std::string(1, letter));
    const QorNoise noise = QorNoise("p1.dung1[7]")[0][0];                   // the first room of a run
    Deck deck(cards);
    EXPECT_EQ(deck.Pick().Label, "A");
    // Brings back the drawn A, so eight letters follow. Their order hangs on the seed, the path
    // into the noise and the way of shuffling; a change in one of them shows here.
    deck.Shuffle(noise);
    std::string drawn;
    while (deck.CardsLeft() > 0) drawn += deck.Pick().Label;
    EXPECT_EQ(drawn, "BGDHAECF");
    EXPECT_THROW(deck.Pick(), std::out_of_range);
    EXPECT_EQ(deck.CardsLeft(), 0);
    deck.Shuffle(noise);
    EXPECT_EQ(deck.CardsLeft(), 8);
    deck.Deplete();
    EXPECT_EQ(deck.CardsLeft(), 0);
}

}
