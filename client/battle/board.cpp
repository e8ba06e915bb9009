/*
 * Lays the cards of a hand out as a fan and clears them away again, with effects for 21 and for
 * more than 21. Add appends a card and restarts Arranging, which glides the cards to the places
 * that SlotOf works out from their number. The ways to end a hand go through TakeCards, which
 * stops the running movements and empties the list, so old cards can finish their clips while a
 * new hand begins. The list holds references that may have gone empty, hence the checks before
 * use.
 */
#include "client/battle/board.h"

#include "client/battle/battle_screen_view.h"
#include "client/battle/game_card.h"
#include "client/battle/party_bars.h"
#include "client/shell/scene_tools.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"

#include <cmath>
#include <numbers>

namespace Qor::Client {

using namespace Platform;

static constexpr auto shuffling = "UIShuffle";                              // heard as long as the cards lie there

Board::Board(BattleClient& battle) : BattlePart(battle) {}
Board::~Board() = default;

Animator& Board::Rim() const { return screen.ManaBar->Owner().GetOrAdd<Animator>(); }

// --- the fan --------------------------------------------------------------------------------------------------------------

static constexpr float radius = 550, degree = std::numbers::pi_v<float> / 180;

// On a wide circle, which turns a little further with each card.
float Board::AngleOf(size_t index) const {
    // In degrees this is 360 * index / (10 * count + 25) + count - 12.5. A single card stands at
    // -11.5, left of the middle; five cards are 4.8 apart, from -7.5 to 11.7. More cards stand
    // closer together and the fan shifts to the right.
    auto count = float(cards.size());
    return 360 * degree * float(index) / (10 * count + 25) + (count - 12.5f) * degree;
}

// A large hand lies flatter on a short display, where its last card would reach under the heroes.
float Board::Flatness() const {
    static constexpr Vec2 card{98, 137};
    static constexpr float gap = 9;                                         // between cards and heroes
    // Needs at least one card, as size() - 1 would wrap around. The drop is how far the last
    // card's lower corner sinks below the top of the arc: for five cards about 11.4 from the
    // circle and 9.9 from the tilt, 21.4 in all. A field 137 high leaves room for 9, which gives a
    // flatness of 0.42; one 177 high leaves 29, and the fan keeps its full curve.
    float last = AngleOf(cards.size() - 1), drop = radius * (1 - std::cos(last)) + card.X / 2 * std::sin(last);
    float room = std::max((screen.CardField->Size().Y - card.Y) / 2 + gap, 0.0f);
    return drop > room ? room / drop : 1;
}

Board::Slot Board::SlotOf(size_t index) const {
    static constexpr float depth = 750;
    // Only height and tilt use the flattened angle; the sideways place keeps the full one, so a
    // flat fan is as wide as a curved one. The top of the arc lies at 550 - 750 = -200. The turn
    // is negative because cards right of the middle lean clockwise.
    float angle = AngleOf(index), lean = angle * Flatness();
    return {{radius * std::sin(angle), radius * std::cos(lean) - depth}, -lean / degree};
}

Running Board::Add(GameCard& card) {
    cards.push_back(card);
    card.Owner().SetParent(screen.CardCircle, Keep::World);
    // Two arranging routines would pull the same cards at once. The new one starts from wherever
    // the cards are now, so nothing jumps.
    arranging.Stop();
    return arranging = battle.Start(Arranging());
}

Routine Board::Arranging() {
    static constexpr float seconds = 0.12f;
    std::vector<Slot> from;
    for (auto& card : cards) {
        if (!card) {
            // An empty entry for a card that is gone keeps the indices of both lists in line.
            from.push_back({});
            continue;
        }
        // Angles above 180 are taken as negative, 350 as -10, so that a card turns the short way
        // to its new tilt.
        float turn = card->Owner().LocalRotation().ToEuler().Z;
        from.push_back({card->Owner().LocalPosition().XY(), turn > 180 ? turn - 360 : turn});
    }
    for (float time = 0; time < seconds;) {
        time = std::min(time + world.Time.Delta, seconds);
        // The fifth power starts slowly and ends fast: after half the time a card has covered 1/32
        // of its way. The last step has a part of exactly 1, which puts the cards right on their
        // places.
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

Running Board::MoveCardTowards(GameCard& card, Slot target, float size, float speed, float delay) {
    card.Owner().SetParent(screen.CardCircle, Keep::World);
    return battle.Start(Moving(card, target, size, speed, delay));
}

// Takes a Ref, not a plain reference, because the card may vanish during the delay or between two
// frames; the loop then ends. It also ends once the card is within 2 units and no larger than the
// wanted size, so a card that is already smaller doesn't keep it running.
Routine Board::Moving(Ref<GameCard> card, Slot target, float size, float speed, float delay) {
    static constexpr float near = 2;
    co_yield WaitSeconds(delay);
    while (card && ((card->Owner().LocalPosition().XY() - target.Place).Length() >= near || card->Owner().LocalScale().X > size)) {
        MoveTowards(card->Owner(), screen.CardCircle->ToWorld(target.Place), {0, 0, target.Turn}, size, speed, false);
        co_yield Nothing;
    }
}

Vec2 Board::GetNextCardPosition() const {
    static constexpr float between = 50, first = -140;
    // The count becomes a float before 1 is subtracted, so an empty hand gives -190 instead of
    // wrapping around. One card gives -140, three give -40.
    return screen.CardCircle->ToWorld(Vec2(first + between * (float(cards.size()) - 1), 0)).XY();
}

// --- and its end ----------------------------------------------------------------------------------------------------------

std::vector<Ref<GameCard>> Board::TakeCards() {
    // Both routines walk through the list by index, so they stop before it is emptied.
    arranging.Stop();
    leaping.Stop();
    world.The<Audio>().Stop(shuffling);
    return std::exchange(cards, {});
}

void Board::Clear() {
    if (auto used = TakeCards(); !used.empty()) battle.Start(Using(std::move(used)));
}

Routine Board::Using(std::vector<Ref<GameCard>> used) {
    std::vector<Yielded> clips;
    for (auto& card : used)
        if (card) clips.push_back(card->View.Use.Play());
    // The clips were all started above and run side by side; this waits for the slowest. The cards
    // go back after that, and are checked again because one may have vanished meanwhile.
    for (auto& clip : clips) co_yield std::move(clip);
    for (auto& card : used)
        if (card) card->Despawn();
}

void Board::ClearAtOnce() {
    for (auto& card : TakeCards())
        if (card) card->Despawn();
}

// --- above 21 -------------------------------------------------------------------------------------------------------------

Running Board::Overcharge(Action burst) { return battle.Start(Bursting(std::move(burst))); }

Routine Board::Bursting(Action burst) {
    static constexpr float toReadIt = 0.35f, between = 0.06f;
    Rim().SetTrigger("Overcharge");
    burst();
    co_yield WaitSeconds(toReadIt);
    // Taken only after the pause, so the hand stays on the board long enough to be read.
    auto burnt = TakeCards();
    std::vector<Yielded> clips;
    for (auto& card : burnt) {
        // No wait before the first clip: four cards start at 0, 0.06, 0.12 and 0.18 seconds.
        if (!clips.empty()) co_yield WaitSeconds(between);
        if (!card) continue;
        auto& effect = world.The<Pools>()["Deck"].Spawn("GameCardOverchargeEffect", card->View.Effects);
        effect.GetOrAdd<PooledInstance>().Init("Deck", *card->Get<PooledInstance>());
        world.The<Audio>().Play("TurnResult", {.Variation = battle.Shown.AutoPlay ? "BustAutoplay" : "Bust"});
        clips.push_back(card->View.Burst.Play());
    }
    for (auto& clip : clips) co_yield std::move(clip);
    for (auto& card : burnt)
        if (card) card->Despawn();
    // The mana bar keeps the overcharged value until the last card has burnt.
    battle.PartyBars->ResetMana();
}

// --- 21 -------------------------------------------------------------------------------------------------------------------

void Board::StartSupercharge() {
    // A second call while the effect is on does nothing, so the sounds and the leaping don't start
    // twice.
    if (std::exchange(isSupercharged, true)) return;
    auto& audio = world.The<Audio>();
    if (battle.Shown.AutoPlay) audio.Play("TurnResult21", {.Variation = "Autoplay"});
    else audio.Play("TurnResult21", {.Pitch = 1.1f});
    audio.Play(shuffling);
    if (!light) {
        auto& made = world.The<Content>().Make("Effects/Got21OverlayEffect", screen.CardField);
        made.SetSiblingIndex(0);
        light = made.GetOrAdd<Animator>();
    }
    // The light is made once and kept; Fading or ResetSupercharge may have switched it off since
    // the last time.
    light->Owner().SetActive(true);
    light->SetTrigger("reset");
    Rim().SetTrigger("Supercharge");
    leaping = battle.Start(Leaping());
}

Routine Board::Leaping() {
    static constexpr float between = 0.07f;
    // The size is read anew at each step, so a card added meanwhile leaps too.
    for (size_t i = 0; i < cards.size(); i++) {
        if (cards[i]) cards[i]->View.Super.Go();
        co_yield WaitSeconds(between);
    }
}

void Board::EndSupercharge() {
    if (!std::exchange(isSupercharged, false)) return;
    world.The<Audio>().Stop(shuffling);
    if (light) light->SetTrigger("Idle");
    battle.Start(Fading());
    Rim().SetTrigger("Idle");
}

Routine Board::Fading() {
    co_yield WaitSeconds(0.6f);
    // A new supercharge may have begun within the 0.6 seconds; its light must stay on.
    if (!isSupercharged && light) light->Owner().SetActive(false);
}

// The way out without a clip or a wait: the light is gone at once.
void Board::ResetSupercharge() {
    isSupercharged = false;
    if (light) light->Owner().SetActive(false);
}

// --- other ----------------------------------------------------------------------------------------------------------------

void Board::PlayBattleTransition(const std::string& id) {
    // An unknown id creates an empty entry, which the next line fills through this reference.
    // Later calls find the animator and just trigger it again.
    auto& transition = transitions[id];
    if (!transition) transition = world.The<Content>().Make("UI/BattleTransitions/" + id, screen.Transitions).GetOrAdd<Animator>();
    transition->SetTrigger("BossWarning");
}

}
