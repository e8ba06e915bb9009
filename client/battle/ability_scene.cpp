#include "client/battle/ability_scene.h"

#include "client/battle/ability_menu.h"
#include "client/battle/battle_hero.h"
#include "client/battle/board.h"
#include "client/visuals/hero_layout.h"
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/config/hero_data.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/scene/pools.h"

namespace Qor::Client {

using namespace Platform;
using Engine::AbilityDataId;
using Engine::BattleHeroId;

static constexpr auto folder = "Effects/Abilities/SpecialAbilities";

static std::string TemplateOf(const Engine::AbilityData& ability) { return ability.EffectId + "SpecialAbility"; }

void AbilityScene::Prepare() {
    auto& pool = world.The<Pools>()[folder];
    for (auto& id : rules.Heroes())
        for (auto* ability : {rules.GetHero(id).Ability.Data, rules.GetHero(id).ComboAbility.Data})
            if (ability) pool.Add(TemplateOf(*ability), Format("{0}/{1}", folder, TemplateOf(*ability)), 1, 3);
}

Running AbilityScene::Activate(std::vector<BattleHeroId> casters, const AbilityDataId& ability) {
    return battle.Start(Playing(std::move(casters), ability));
}

Routine AbilityScene::Playing(std::vector<BattleHeroId> casters, AbilityDataId id) {
    auto* ability = rules.GetAbility(id);
    if (!ability || !world.The<Content>().Has(Format("{0}/{1}", folder, TemplateOf(*ability)))) {
        ClientLog.Error("Couldn't find ability effect obj for hero's {0} effectid {1}!", casters.empty() ? "N/A" : casters[0].StringValue(),
                        ability ? ability->EffectId : "");
        co_return;
    }
    SetDecorated(false);
    battle.AbilityMenu->Hide();
    world.The<Audio>().Play("HeroAtkSkill", {.Variation = battle.Shown.AutoPlay ? "Short" : "Long"});

    Ref<Object> effect = world.The<Pools>()[folder].Spawn(TemplateOf(*ability), battle.Board->SpecialAbilityEffects());
    effect->GetOrAdd<PooledInstance>().Init(folder);
    if (auto name = effect->Search("SkillName")) name->GetOrAdd<Text>().SetText(ability->Name());
    for (size_t i = 0;; i++) {
        auto place = effect->Search(i == 0 ? std::string("Character") : Format("Character{0}", i + 1));
        if (!place) break;
        place->SetActive(i < casters.size());
        if (i < casters.size()) place->GetOrAdd<Image>().Sprite = rules.GetHero(casters[i]).HeroData.PortraitId.StringValue() + "_Portrait";
    }
    auto band = effect->Search("States");
    if (band && !casters.empty()) ShowMember(*band, First(rules.GetHero(casters[0]).Elements()));
    if (auto clips = effect->Get<Animator>()) co_yield clips->Ended("start");
    SetDecorated(true);
}

void AbilityScene::SetDecorated(bool value) {
    battle.Board->EffectPanel().SetShown(value);
    battle.Board->FeedbackTexts().SetShown(value);
    for (auto& id : rules.Heroes()) value ? battle.Hero(id).ShowDecorations() : battle.Hero(id).HideDecorations();
}

}
