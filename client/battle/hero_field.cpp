#include "client/battle/hero_field.h"

#include "client/battle/ability_scene.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_screen_view.h"
#include "client/shell/client_handler.h"
#include "client/shell/loading_bar.h"
#include "client/visuals/hero_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/game/metagame.h"

namespace Qor::Client {

using Platform::Running;

// Make already needs the screen's hero field here, so that must exist before this part is
// constructed.
HeroField::HeroField(BattleClient& battle) : BattlePart(battle), standIn(Make()) { standIn->Owner().SetActive(false); }
HeroField::~HeroField() = default;

BattleHero& HeroField::Make() const {
    auto& object = hub.HeroHandler->InstantiateBattleHeroLayoutSmall();
    object.SetParent(screen.HeroField);
    auto& hero = object.GetOrAdd<BattleHero>();
    hero.View.Bind(object);
    return hero;
}

// Whoever has no room at his usual size, as with a borrowed hero, makes all of them slimmer.
void HeroField::MakeRoom(Platform::Object& hero) const {
    constexpr float row = 570, gap = 6;                                     // on the narrowest display
    // All widths and the gaps between them fill the row: six heroes get 576 / 6 - 6 = 90 each, and
    // 6 * 90 + 5 * 6 is 570 again. The division needs at least one hero, which the loop in Filling
    // ensures.
    float room = (row + gap) / float(rules.Heroes().size()) - gap;
    auto place = hero.Place();
    // Only ever narrows: few heroes keep their usual width.
    place.W = std::min(place.W.Value, room);
    hero.SetPlace(place);
}

Running HeroField::Fill() { return battle.Start(Filling()); }

Routine HeroField::Filling() {
    for (auto& id : rules.Heroes()) {
        // Counts the hero about to be made, so the third of five shows 0.6 and the last one 1.
        hub.LoadingBar->Show(rules.Metagame.GetLocalization("loading.loading"), float(heroes.Size() + 1) / float(rules.Heroes().size()));
        auto& hero = Make();
        hero.Owner().Name = id.StringValue();
        MakeRoom(hero.Owner());
        hero.Init(battle, id);
        // The id is captured by value, since the tap comes long after this loop.
        hero.Touched.Add(*this, [this, id] { battle.BattleControls->Touch(id); });
        heroes.Set(id, hero);
        co_yield Nothing;
    }
    // Part of the same routine, so whoever waits for Fill also waits for the ability scene to be
    // prepared.
    co_yield battle.AbilityScene->Prepare().Wait();
}

BattleHero& HeroField::Find(const Engine::BattleHeroId& hero) const {
    auto* found = heroes.Find(hero);
    // Covers both an id that was never filed and a hero whose object has since been destroyed.
    return found && *found ? **found : *standIn;
}

void HeroField::Deactivate() {
    for (auto& [id, hero] : heroes) {
        if (!hero) continue;
        hero->SetActivated(false);
        hero->SetNonActive(false);
    }
}

void HeroField::RefreshAbilities(bool allowReady) {
    for (auto& id : rules.Heroes()) Find(id).RefreshAbilityInfo(allowReady);
}

void HeroField::RefreshHeroTokens() {
    auto state = rules.State();
    for (auto& id : rules.Heroes()) {
        Find(id).RefreshTokens(state.GetHeroTokenCount(id));
        Find(id).RefreshComboTokens(state.GetHeroComboTokenCount(id));
    }
}

void HeroField::RefreshHeroAbilityBuffIndicators(const Engine::Hand& hand) {
    for (auto& id : rules.Heroes()) {
        Find(id).RefreshAbilityBuffIndicator(rules.GetHeroAbilityBuff(id, hand));
        Find(id).RefreshComboAbilityBuffIndicator(rules.GetHeroComboAbilityBuff(id, hand));
    }
}

void HeroField::Select(const Engine::BattleHeroId& chosen) {
    for (auto& id : rules.Heroes()) {
        auto& clips = *Find(id).View.Clips;
        clips.SetBool("Selected", id == chosen);
        // With A chosen, A is selected and all others are disabled. An empty choice disables
        // nobody, which brings the whole row back to normal.
        clips.SetBool("Disabled", !chosen.IsEmpty() && id != chosen);
    }
}

}
