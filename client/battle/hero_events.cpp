/*
 * Turns the engine's events about heroes into what the player sees and hears. A melee attack
 * starts its Strike as a routine of its own and is over at once, whereas casts last until the
 * ability scene has ended. The remaining handlers pass new values on to a hero or to the whole
 * field and return without waiting.
 */
#include "client/battle/hero_events.h"

#include "client/battle/ability_scene.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/effect_scripts.h"
#include "client/battle/hero_field.h"
#include "client/battle/monster_field.h"
#include "client/battle/monster_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/visuals/effect_handler.h"
#include "client/visuals/tinters.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/ui/screen.h"

#include <cmath>
#include <numbers>

namespace Qor::Client {

using namespace Engine;

HeroEvents::HeroEvents(BattleClient& battle) : BattlePart(battle) {}

// --- blows ----------------------------------------------------------------------------------------------------------------

Routine HeroEvents::HandleEvent(const UseMeleeEvent& event) {
    // Attacks and damage belong together by index; an attack beyond the end of the damage list is
    // shown without any. The healing comes once, after all of them.
    for (size_t i = 0; i < event.MeleeAttackEvents.size(); i++) {
        co_await battle.Show(event.MeleeAttackEvents[i]);
        if (i < event.MonsterDamagedEvents.size()) co_await battle.Show(event.MonsterDamagedEvents[i]);
    }
    if (!event.LeechHealEvent) co_return;
    co_yield WaitSeconds(0.15f);
    co_await battle.Show(event.LeechHealEvent);
}

Routine HeroEvents::HandleEvent(const MeleeAttackEvent& event) {
    auto type = rules.GetHero(event.HeroId).AttackType();
    battle.Hero(event.HeroId).MeleeAttack();
    if (type == AttackType::Spell) world.The<Platform::Audio>().Play("heroAtkSpell", {.Delay = 0.1f});
    else world.The<Platform::Audio>().Play("HeroAtkWeapon", {.Delay = 0.4f});
    // Everything Strike needs is copied into the blow, as it runs on after this handler has
    // returned.
    battle.Start(Strike({event.HeroId, event.MonsterId, type, event.WasDodged, event.WasCritical}));
    co_return;
}

Routine HeroEvents::Strike(Blow blow) {
    static constexpr float leap = 0.28f, landing = 0.5f;                    // after the hero has begun to move
    // Both kinds land 0.5 seconds after the hero begins to move: shots are on their way for all of
    // that time, other blows start at 0.28 and have 0.22 left.
    bool shoots = blow.Type == AttackType::Ranged || blow.Type == AttackType::Custom;
    float start = shoots ? 0 : leap;                                        // arrows are drawn first
    co_yield WaitSeconds(start);
    ShowFlight(blow);
    co_yield WaitSeconds(landing - start);
    // A dodged blow still flies, but no light marks a hit.
    if (blow.IsDodged) co_return;
    // A critical hit has one look for all attack types.
    auto effect = blow.IsCritical ? std::string("Critical") : NameOf(blow.Type);
    auto light = hub.EffectHandler->InstantiateAbilityHitEffect(battle.Monster(blow.Monster).Owner(), effect);
    // There may be no light to tint. Of a hero with several elements, only the first gives the
    // colour.
    if (light) TintParts(*light, First(rules.GetHero(blow.Hero).Elements()));
}

// All are drawn upwards and turn towards their aim. Streaks also stretch up to it.
void HeroEvents::ShowFlight(const Blow& blow) {
    static constexpr float drawnHeight = 500, degree = std::numbers::pi_v<float> / 180;
    auto& hero = battle.Hero(blow.Hero).Owner();
    // Nothing flies from a hero that is switched off.
    if (!hero.Active()) return;
    auto from = hero.ToWorld(hero.Rect().Center()), aim = battle.MonsterField->PlaceOf(blow.Monster), way = aim - from;
    auto& flight = world.The<Platform::Content>().Make(Format("Effects/AttackEffects/{0}AttackEffect", blow.Type), screen.EffectPanel);
    // Pivot at the middle of the lower edge: turning and stretching then leave the near end at the
    // hero and move only the far one.
    flight.SetPivot({0.5f, 0});
    flight.SetPosition(from);
    // Measured from straight up instead of from the right, hence X before Y. The sign is turned
    // because positive angles go counterclockwise: an aim as far right as up gives -45 degrees.
    flight.SetLocalRotation(Platform::Quat::Euler({0, 0, -std::atan2(way.X, way.Y) / degree}));
    auto light = NameOf(First(rules.GetHero(blow.Hero).Elements())) + "BoltGlow";
    // Only images named "Streak" take on the colour of the element; the others keep their own.
    for (auto& image : flight.AllInChildren<Platform::Image>())
        if (image->Owner().Name == "Streak") image->Sprite = light;
    // Arrows cover the way by themselves, so they are turned but not stretched.
    if (auto arrows = flight.Get<rangedAttackArrowScript>()) return arrows->StartArrowSequence(aim);
    // Stretches the drawn height to the distance: at scale 1, a way of 750 gives 750 / 500 = 1.5.
    // The width stays.
    flight.SetLocalScale({1, std::hypot(way.X, way.Y) / (drawnHeight * world.The<Platform::Screen>().Scale()), 1});
}

// --- casts ----------------------------------------------------------------------------------------------------------------

Routine HeroEvents::HandleEvent(const SuperCastEvent& event) {
    hub.MetaClient->TutorialClient->NextSlideOnAction("");
    // Round brackets make this one caster, a single copy of the id, so that both kinds of cast
    // share the same path.
    std::vector casters(1, event.HeroId);
    co_await Cast(std::move(casters), event.AbilityId);
}

Routine HeroEvents::HandleEvent(const ComboCastEvent& event) { return Cast(event.CasterIds, event.AbilityId); }

Routine HeroEvents::Cast(std::vector<BattleHeroId> casters, AbilityDataId ability) {
    // The monster panel and its hint are put away before the scene begins, and the event is not
    // over until the scene is.
    battle.MonsterInfo->RefreshNoTargetInfo(false);
    battle.MonsterInfo->HidePanel();
    co_yield battle.AbilityScene->Activate(std::move(casters), ability).Wait();
}

// --- what changes ---------------------------------------------------------------------------------------------------------

Routine HeroEvents::HandleEvent(const DeactivateEvent& event) {
    battle.Hero(event.HeroId).SetActivated(false);
    co_return;
}

Routine HeroEvents::HandleEvent(const HeroAreaAttackActivatedEvent& event) {
    battle.Hero(event.HeroId).ActivateAreaAttack();
    co_return;
}

Routine HeroEvents::HandleEvent(const HeroTokensAddedEvent& event) {
    auto& hero = battle.Hero(event.HeroId);
    // The animation runs from the old count to the new one: 2 added with 5 as the result goes from
    // 3 to 5. If nothing was added or some were lost, the new count is set directly.
    if (event.AddedTokens < 1) hero.RefreshTokens(event.NewTokenCount);
    else hero.AnimateTokens(event.NewTokenCount - event.AddedTokens, event.NewTokenCount);
    co_return;
}

Routine HeroEvents::HandleEvent(const HeroComboTokensAddedEvent& event) {
    auto& hero = battle.Hero(event.HeroId);
    if (event.AddedComboTokens < 1) hero.RefreshComboTokens(event.NewComboTokenCount);
    else hero.AnimateComboTokens(event.NewComboTokenCount - event.AddedComboTokens, event.NewComboTokenCount);
    co_return;
}

static bool Boosts(const AwakenSkillData& skill) {
    // The array takes its type from its members, so a boost added here must have the same type as
    // the others. One value above zero is enough.
    std::array boosts{skill.AtkBoost, skill.DefBoost, skill.RecBoost, skill.DodgeBoost, skill.AccuracyBoost,
                      skill.CriticalChanceBoost, skill.CriticalMultBoost, skill.ReflectChanceBoost,
                      skill.DestroyChanceBoost, skill.LeechChanceBoost};
    return std::ranges::max(boosts) > 0;
}

Routine HeroEvents::HandleEvent(const AwakenHandCondSkillActivatedEvent& event) {
    // Only a boost without a duration flashes on its targets. The indicators below are refreshed
    // in either case, since the hand may have changed what the heroes' abilities gain.
    if (event.SkillData->Duration <= 0 && Boosts(*event.SkillData))
        for (auto& id : event.TargetIds) hub.EffectHandler->InstantiateAbilityHitEffect(battle.Hero(id).Owner(), "sBoost");
    battle.HeroField->RefreshHeroAbilityBuffIndicators(event.Hand);
    co_return;
}

}
