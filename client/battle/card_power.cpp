/*
 * Turns a card that has just landed into what the heroes gain from it. Wake handles 21, area
 * attacks and the damage preview, then awaits SendLights, which starts one Fly for each light;
 * lights of a hand's last card call ShowStrength as they arrive. ShowCombos stands apart and is
 * called once the last card lies on the table. These routines go on beside later draws, so they
 * compare the number kept in Drawn with draws to learn whether their hand is still the present
 * one.
 */
#include "client/battle/battle_controls.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/damage_preview.h"
#include "client/battle/deck.h"
#include "client/battle/effect_scripts.h"
#include "client/battle/game_card.h"
#include "client/battle/monster_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/foundation/arithmetic.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/ui/screen.h"

#include <cmath>
#include <numbers>

// What a drawn card does to heroes.
namespace Qor::Client {

using namespace Engine;
using Platform::Object;
using Platform::Ref;
using Platform::Vec3;

static constexpr auto lights = "Effects";                                   // their pool

static Vec3 MiddleOf(const Object& object) { return object.ToWorld(object.Rect().Center()); }

// Cards of the same elements as the last one strengthen its heroes.
void Deck::ShowCombos(const Hand& hand) const {
    // The hand must hold at least one card, since back() of an empty one is undefined. Lay calls
    // this only after the last card has landed.
    auto elements = hand.Cards().back().Elements;
    auto heroes = HeroesOf(elements);
    std::vector<Ref<GameCard>> alike;
    for (auto& card : battle.Board->Cards())
        if (card && card->Card.Elements == elements) alike.push_back(card);
    // Elements were compared as a whole set, so a card with two elements isn't alike to one that
    // has only one of them.
    if (heroes.empty() || alike.size() < 2) return;
    for (auto& card : alike) card->ShowCombo();
    for (auto& id : heroes) battle.Hero(id).SetElementBoost();
}

void Deck::Celebrate21() {
    battle.Board->StartSupercharge();
    battle.Start(Explain21(draws));
}

// First the heroes wake; whoever moves on meanwhile is told the next time.
Routine Deck::Explain21(int32_t draw) {
    co_yield WaitSeconds(1.2f);
    auto& tutorial = *hub.MetaClient->TutorialClient;
    // The hand may have changed in those 1.2 seconds; the number came in by value, so it still
    // names the draw that reached 21.
    if (draw != draws || !tutorial.CurrentTutorialSlideId().IsEmpty()) co_return;          // what is being explained isn't told again
    if (tutorial.OpenSlide(TutorialSlideDataId("supercharge1"))) battle.BattleControls->DisableAutoPlay();
}

Routine Deck::Wake(Drawn drawn) {
    auto& hand = drawn.Hand;
    // Compared once, before anything is awaited. SendLights waits between its lights and therefore
    // compares again for each.
    bool isCurrent = drawn.Draw == draws;
    if (drawn.IsLast() && isCurrent && hand.BestValue() == Hand::Limit) Celebrate21();
    if (auto& strengths = drawn.Strengths) {
        for (size_t i = 0; i < strengths->HeroIds.size(); i++)
            if (strengths->AreaActivated[i]) battle.Hero(strengths->HeroIds[i]).ActivateAreaAttack();
        if (drawn.IsLast() && strengths->HeroIds.empty() && hand.BestValue() <= Hand::Limit)
            world.The<Platform::Content>()
                .Make("Effects/FeedbackEffects/FeedbackMessages/NoActivationFeedbackText", screen.TopEffects)
                .SetPosition(MiddleOf(screen.HeroField));
        if (isCurrent) battle.DamagePreview->Show(strengths->BattleState, battle.MonsterInfo->Monster());
        // Awaited and not started beside: SendLights holds a reference to this routine's drawn,
        // and it sets HasBeenActivated, which the loop below reads to tell who stays dark.
        co_await SendLights(drawn);
    }
    for (auto& id : rules.Heroes())
        if (auto& hero = battle.Hero(id); !hero.HasBeenActivated) hero.SetNonActive(true);
}

// --- the lights -----------------------------------------------------------------------------------------------------------

// A multiplier that grows by several hundred per cent grows in as many steps, each with a light of its own.
static int32_t StepsOf(const HeroStrengthsUpdatedEventNew& strengths, size_t hero) {
    // From 100 to 350 the growth is 250, so three steps; from 0 to 100 it counts from 100, which
    // gives 0 and is raised to one. Growth beyond 800 still takes eight steps, only larger ones.
    static constexpr int32_t step = 100, most = 8;
    return std::clamp(CeilDivide(strengths.Multiplier[hero] - std::max(step, strengths.PrevMultiplier[hero]), step), 1, most);
}

static Elements ColourOf(Elements card, Elements hero) {
    // An element that card and hero share comes first; without one the light takes the card's own,
    // and a card without elements gives fire.
    if (HasAny(card, hero)) return First(card & hero);
    return card == Elements::None ? Elements::Fire : First(card);
}

Routine Deck::SendLights(const Drawn& drawn) {
    static constexpr float between = 0.025f;
    auto& strengths = *drawn.Strengths;
    int32_t steps = 1;
    for (size_t i = 0; drawn.IsLast() && i < strengths.HeroIds.size(); i++) steps = std::max(steps, StepsOf(strengths, i));
    bool isFirst = true;
    double next = world.Time.Now;
    // Steps are the outer loop, so each hero gets a first light before anybody gets a second.
    for (int32_t step = 0; step < steps; step++)
        for (size_t i = 0; i < strengths.HeroIds.size(); i++) {
            auto& hero = battle.Hero(strengths.HeroIds[i]);
            // Checked for each light, because the hand may change or the card may go during the
            // wait below.
            if (drawn.Draw != draws || !drawn.Card) co_return;
            if (!hero.Owner().Active()) continue;
            hero.HasBeenActivated = true;
            if (std::exchange(isFirst, false)) drawn.Card->ShowActivation();
            // The loop runs as long as the hero with the most steps needs; the others are passed
            // over once theirs are used up. Before the last card one light each is enough.
            if (step >= (drawn.IsLast() ? StepsOf(strengths, i) : 1)) continue;
            auto& light = world.The<Platform::Pools>()[lights].Spawn("CardActivateHeroTrailEffect", screen.EffectPanel);
            light.GetOrAdd<Platform::PooledInstance>().Init(lights);
            light.SetPosition(MiddleOf(drawn.Card->Owner()));
            light.GetOrAdd<FlyingEffect>().Tint(ColourOf(drawn.Card->Card.Elements, rules.GetHero(hero.Id()).Elements()));
            // The flight outlasts this loop, so it takes its own copy of drawn, which also keeps
            // the strengths alive.
            battle.Start(Fly(light, drawn, i, step));
            next += between;                                                // in a long frame several start at once
            if (next > world.Time.Now) co_yield WaitSeconds(float(next - world.Time.Now));
        }
}

// In a bow to the hero, who wakes as it arrives. Lights of a hand that has changed since then go out.
Routine Deck::Fly(Ref<Object> light, Drawn drawn, size_t hero, int32_t step) {
    static constexpr float flight = 0.2f, fading = 0.15f, bow = 70, higher = 0.0295f;
    auto& id = drawn.Strengths->HeroIds[hero];
    // Lights of earlier cards may finish although the draw has changed, as they set no strength;
    // those of the last card may not.
    auto isValid = [&] { return light && (!drawn.IsLast() || drawn.Draw == draws); };
    Vec3 from = light->Position();
    float rise = bow * world.The<Platform::Screen>().Scale();
    co_yield Nothing;                                                       // in a long frame the earlier ones still arrive first
    for (float time = 0; isValid() && time < flight;) {
        // Cut to exactly the flight time, so that the comparison with flight below is true once
        // and the loop then ends.
        time = std::min(time + world.Time.Delta, flight);
        // Slow at first: at half time part is 0.125, and the sine lifts the light by about 0.38 of
        // the full rise. The goal is read anew in each frame, so a hero who moves is still met.
        float part = std::pow(time / flight, 3.0f);
        Vec3 way = MiddleOf(battle.Hero(id).Owner()) - from;
        light->SetPosition(from + way * part + Vec3(0, rise * std::sin(part * std::numbers::pi_v<float>)));
        if (time == flight) {
            HeroActiveSoundPitch += higher;
            world.The<Platform::Audio>().Play("HeroActive", {.Pitch = HeroActiveSoundPitch});
            if (drawn.IsLast()) ShowStrength(drawn, hero, step);
        }
        co_yield Nothing;
    }
    if (isValid()) co_yield WaitSeconds(fading);
    if (light) light->Get<Platform::PooledInstance>()->Despawn();
}

void Deck::ShowStrength(const Drawn& drawn, size_t hero, int32_t step) const {
    auto& strengths = *drawn.Strengths;
    int32_t steps = StepsOf(strengths, hero);
    // From 100 to 350 in three steps this gives 183, 266 and 350. Multiplying before dividing
    // makes the last step land exactly on the new value.
    auto after = [&](int32_t before, int32_t now) { return before + (now - before) * (step + 1) / steps; };
    auto& shown = battle.Hero(strengths.HeroIds[hero]);
    shown.SetActivated(true);
    shown.SetStrengthMultiplier(after(strengths.PrevMultiplier[hero], strengths.Multiplier[hero]));
    shown.GatherStrength(after(strengths.PrevStrength[hero], strengths.Strength[hero]), steps);
}

}
