#include "client/battle/board.h"

#include "client/battle/battle_screen_view.h"
#include "client/battle/game_card.h"
#include "client/missing.h"

#include <cmath>
#include <numbers>

namespace Qor::Client {

using namespace Platform;

Board::Board(BattleClient& battle) : BattlePart(battle) {}
Board::~Board() = default;

// --- the fan --------------------------------------------------------------------------------------------------------------

// On a wide circle, which turns a little further with each card.
Board::Slot Board::SlotOf(size_t index) const {
    static constexpr float radius = 550, depth = 750, degree = std::numbers::pi_v<float> / 180;
    auto count = float(cards.size());
    float angle = 360 * degree * float(index) / (10 * count + 25) + (count - 12.5f) * degree;
    return {{radius * std::sin(angle), radius * std::cos(angle) - depth}, -angle / degree};
}

Running Board::Add(GameCard& card) {
    cards.push_back(card);
    card.Owner().SetParent(screen.CardCircle, Keep::World);
    arranging.Stop();
    return arranging = battle.Start(Arranging());
}

Routine Board::Arranging() {
    static constexpr float seconds = 0.12f;
    struct Way {
        Vec2 Place;
        float Turn;
    };
    std::vector<Way> from;
    for (auto& card : cards) {
        float turn = card->Owner().LocalRotation().ToEuler().Z;
        from.push_back({card->Owner().LocalPosition().XY(), turn > 180 ? turn - 360 : turn});
    }
    for (float time = 0; time < seconds;) {
        time = std::min(time + world.Time.Delta, seconds);
        float part = std::pow(time / seconds, 5.0f);
        for (size_t i = 0; i < from.size() && i < cards.size(); i++) {
            if (!cards[i]) continue;
            auto [place, turn] = SlotOf(i);
            cards[i]->Owner().SetLocalPosition(from[i].Place + (place - from[i].Place) * part);
            cards[i]->Owner().SetLocalRotation(Quat::Euler({0, 0, from[i].Turn + (turn - from[i].Turn) * part}));
        }
        if (time < seconds) co_yield Nothing;
    }
}

// --- and its end ----------------------------------------------------------------------------------------------------------

void Board::Clear() {
    arranging.Stop();
    if (!cards.empty()) battle.Start(Using(std::exchange(cards, {})));
}

Routine Board::Using(std::vector<Ref<GameCard>> used) {
    std::vector<Yielded> clips;
    for (auto& card : used)
        if (card) clips.push_back(card->View.Use.Play());
    for (auto& clip : clips) co_yield std::move(clip);
    for (auto& card : used)
        if (card) card->Despawn();
}

void Board::ClearAtOnce() {
    arranging.Stop();
    for (auto& card : std::exchange(cards, {}))
        if (card) card->Despawn();
}

Running Board::Overcharge(Action burst) { return battle.Start(Bursting(std::move(burst))); }

Routine Board::Bursting(Action burst) {
    static constexpr float toReadIt = 0.35f;
    co_yield WaitSeconds(toReadIt);
    burst();
    auto burnt = std::exchange(cards, {});
    std::vector<Yielded> clips;
    for (auto& card : burnt)
        if (card) clips.push_back(card->View.Burst.Play());
    for (auto& clip : clips) co_yield std::move(clip);
    for (auto& card : burnt)
        if (card) card->Despawn();
}

void Board::EndSupercharge() { Missing(); }
void Board::ResetSupercharge() { Missing(); }
void Board::PlayBattleTransition(const std::string& id) { Missing(); }

Object& Board::CardField() const { return screen.CardField; }
Object& Board::EffectPanel() const { return screen.EffectPanel; }
Object& Board::FeedbackTexts() const { return screen.FeedbackTexts; }
Object& Board::SpecialAbilityEffects() const { return screen.SpecialAbilityEffects; }

}
