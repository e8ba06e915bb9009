/*
 * Plays the big effect of a cast and readies the party's effects in a pool beforehand. Both forms
 * of Activate end in Playing, which hides the table's decorations, spawns the effect, fills in the
 * casters and the skill's name, waits for the clip and brings the decorations back. Pool entries
 * and content paths are built from the same folder and TemplateOf, so the names agree between
 * preparing and playing.
 */
#include "client/battle/ability_scene.h"

#include "client/battle/ability_menu.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_screen_view.h"
#include "client/shell/client_handler.h"
#include "client/shell/loading_bar.h"
#include "client/visuals/hero_layout.h"
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/scene/pools.h"

namespace Qor::Client {

using namespace Platform;
using Engine::AbilityDataId;
using Engine::BattleHeroId;

// Serves as the pool's key and as the start of the content path, so both change together.
static constexpr auto folder = "Effects/Abilities/SpecialAbilities";

// Abilities without an effect of their own share one.
static std::string TemplateOf(const std::string& effect) { return (effect.empty() ? "sTsunami" : effect) + "SpecialAbility"; }

Routine AbilityScene::Preparing() {
    auto& pool = world.The<Pools>()[folder];
    float ready = 0;
    for (auto& id : rules.Heroes()) {
        for (auto* ability : {rules.GetHero(id).Ability.Data, rules.GetHero(id).ComboAbility.Data})
            if (ability) pool.Add(TemplateOf(ability->EffectId), Format("{0}/{1}", folder, TemplateOf(ability->EffectId)), 1, 3);
        // Counts heroes, not effects: with four of them the bar goes 0.25, 0.5, 0.75, 1. The yield
        // after it spreads the work over frames, so that the bar can be seen moving.
        hub.LoadingBar->Show(rules.Metagame.GetLocalization("loading.loading"), ++ready / float(rules.Heroes().size()));
        co_yield Nothing;
    }
}

Running AbilityScene::Activate(std::vector<BattleHeroId> casters, const AbilityDataId& id) {
    auto* ability = rules.GetAbility(id);
    battle.AbilityMenu->Hide();
    world.The<Audio>().Play("HeroAtkSkill", {.Variation = battle.Shown.AutoPlay ? "Short" : "Long"});
    // An id that the rules don't know gives an empty effect, which leads to the shared template,
    // and an empty name.
    return Activate(std::move(casters), ability ? ability->EffectId : "", ability ? ability->Name() : "");
}

Running AbilityScene::Activate(std::vector<BattleHeroId> casters, const std::string& effect, const std::string& name) {
    // Checked before anything starts, so a missing effect is logged and yields an empty Running,
    // and the decorations are never hidden for it.
    if (world.The<Content>().Has(Format("{0}/{1}", folder, TemplateOf(effect))))
        return battle.Start(Playing(std::move(casters), effect, name));
    ClientLog.Error("Couldn't find ability effect obj for hero's {0} effectid {1}!", casters.empty() ? "N/A" : casters[0].StringValue(), effect);
    return {};
}

// The arguments are taken by value because the coroutine goes on after Activate has returned, when
// references to the caller's strings could dangle.
Routine AbilityScene::Playing(std::vector<BattleHeroId> casters, std::string id, std::string name) {
    SetDecorated(false);
    Ref<Object> effect = world.The<Pools>()[folder].Spawn(TemplateOf(id), screen.SpecialAbilityEffects);
    effect->GetOrAdd<PooledInstance>().Init(folder);
    if (auto text = effect->Search("SkillName")) text->GetOrAdd<Text>().SetText(name);
    PlaceCasters(*effect, casters);
    // Without an Animator there is nothing to wait for, and the decorations return at once.
    if (auto clips = effect->Get<Animator>()) co_yield clips->Ended("start");
    SetDecorated(true);
}

void AbilityScene::PlaceCasters(Object& effect, const std::vector<BattleHeroId>& casters) {
    // Index 0 is "Character", index 1 is "Character2", index 2 is "Character3".
    auto placeOf = [&](size_t index) { return effect.Search(index == 0 ? std::string("Character") : Format("Character{0}", index + 1)); };
    // A pooled effect may still show the places of an earlier, larger cast. For two casters this
    // begins at Character3 and stops at the first name not found, so the places must be numbered
    // without gaps.
    for (size_t i = casters.size(); auto place = placeOf(i); i++) place->SetActive(false);
    for (size_t i = 0; i < casters.size(); i++) {
        auto place = placeOf(i);
        if (!place) {
            ClientLog.Warning("Couldn't find a character parent for slot '{0}' in a special ability prefab", i + 1);
            continue;
        }
        place->SetActive(true);
        place->GetOrAdd<Image>().Sprite = rules.GetHero(casters[i]).HeroData.PortraitId.StringValue() + "_Portrait";
    }
    auto band = effect.Search("States");
    // The colour band follows the first caster alone, whoever else takes part.
    if (band && !casters.empty()) ShowMember(*band, First(rules.GetHero(casters[0]).Elements()));
}

void AbilityScene::SetDecorated(bool value) {
    screen.EffectPanel->SetShown(value);
    screen.FeedbackTexts->SetShown(value);
    for (auto& id : rules.Heroes()) value ? battle.Hero(id).ShowDecorations() : battle.Hero(id).HideDecorations();
}

}
