/*
 * Shows a cast from its announcement to the last blow. HandleEvent walks through the parts of a
 * SpellCastEvent in a fixed order: the cast itself, the heroes, the hand, statuses and healing,
 * then the monsters, their deaths and the shield. What it awaits holds up the next step, while
 * what it gives to battle.Start runs beside it. StrikeHeroes and StrikeMonsters put the hit
 * effects on the figures, and GatherStrengths brings the heroes' strengths up to date. A
 * TestAbilityEffectEvent takes a shorter way, which ends in StrikeMonsters too.
 */
#include "client/battle/spell_events.h"

#include "client/battle/ability_scene.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/damage_preview.h"
#include "client/battle/hero_field.h"
#include "client/battle/monster_field.h"
#include "client/battle/monster_info.h"
#include "client/battle/party_bars.h"
#include "client/battle/skill_sounds.h"
#include "client/shell/client_handler.h"
#include "client/visuals/effect_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;

SpellEvents::SpellEvents(BattleClient& battle) : BattlePart(battle) {}

Routine SpellEvents::HandleEvent(const SpellCastEvent& event) {
    static constexpr int32_t slight = 10;                                   // the hits of abilities that hardly hurt are heard
    // Comes before the first wait, so the controls are off while the cast is shown; this routine
    // doesn't itself switch them on again.
    battle.BattleControls->SetInteractable(false);
    battle.MonsterField->ForgetShieldIcons();
    battle.HeroField->RefreshAbilities(true);
    battle.DamagePreview->Reset();
    co_await battle.Show(event.SuperCastEvent);
    co_await battle.Show(event.ComboCastEvent);

    auto* ability = rules.GetAbility(event.AbilityId);
    // Without an ability there is no impact sound and no hit effect, but the events below are
    // still shown.
    if (ability) {
        battle.SkillSounds->PlaySkillImpactSound(*ability);
        StrikeHeroes(event, *ability);
    }
    bool isSeen = !event.HeroIds.empty() || !event.SecondaryHeroIds.empty();        // on the heroes: else the blows follow at once
    // Gives the effects on the heroes time to be seen. A changed hand or a drawn card is awaited
    // next and fills that time itself.
    if (isSeen && !event.HandChangedEvent && !event.CardDrawnEvent) co_yield WaitSeconds(0.6f);
    co_await battle.Show(event.HandChangedEvent);
    co_await battle.Show(event.CardDrawnEvent);
    co_await battle.ShowAll(event.HeroStatusChangeEvents);
    co_await battle.ShowAll(event.HeroHealedEvents);
    battle.HeroField->RefreshHeroTokens();
    battle.HeroField->RefreshHeroAbilityBuffIndicators(battle.Shown.Hand);
    if (event.DidFinishRoom) {
        battle.Board->Clear();
        battle.PartyBars->ResetMana();
        battle.BattleControls->HideDeal();
    }
    if (ability) {
        // A DamageMin of 10 is still heard, 11 isn't. The answer holds for both groups of
        // monsters.
        bool isHeard = ability->DamageMin <= slight;
        battle.Start(StrikeMonsters(event.MonsterIds, ability->HitEffectId, isHeard));
        battle.Start(StrikeMonsters(event.SecondaryMonsterIds, ability->SecondaryHitEffectId, isHeard));
    }
    co_await battle.ShowAll(event.MonsterAffectedEvents);
    // Not awaited, so the healing runs beside the deaths.
    battle.Start(battle.Show(event.DrainLifeHealEvent));
    co_await battle.ShowAll(event.MonsterDiedEvents, 0.3f);
    co_await battle.Show(event.PlayerShieldChangedEvent);
    if (event.RefreshStats) co_await GatherStrengths(event.HeroIds);
    // Last, when the blows have been shown; Reset took the old preview away at the start.
    battle.DamagePreview->Show(std::make_shared<const BattleState>(rules.State()), battle.MonsterInfo->Monster());
}

void SpellEvents::StrikeHeroes(const SpellCastEvent& event, const AbilityData& ability) {
    auto& effects = *hub.EffectHandler;
    bool isFilled = event.PlayerShieldChangedEvent && event.PlayerShieldChangedEvent->IsReplenishment;
    // When a shield is filled up again, "sShield" becomes an empty name; the secondary heroes keep
    // their effect.
    auto effect = isFilled && ability.HitEffectId == "sShield" ? std::string() : ability.HitEffectId;      // its bar tells that
    for (auto& id : event.HeroIds) effects.InstantiateAbilityHitEffect(battle.Hero(id).Owner(), effect);
    for (auto& id : event.SecondaryHeroIds) effects.InstantiateAbilityHitEffect(battle.Hero(id).Owner(), ability.SecondaryHitEffectId);
    // With no direct target among heroes or monsters, the card field bears the effect.
    if (event.HeroIds.empty() && event.MonsterIds.empty()) effects.InstantiateAbilityHitEffect(screen.CardField, ability.HitEffectId);
}

// Together with the numbers, which come a little after their event.
Routine SpellEvents::StrikeMonsters(std::vector<BattleMonsterId> monsters, std::string effect, bool isHeard) {
    // Nobody to strike or nothing to show: left before the wait. The arguments are held by value,
    // as the routine may outlast the caller's own.
    if (monsters.empty() || effect.empty()) co_return;
    co_yield WaitSeconds(0.05f);
    for (auto& id : monsters) {
        hub.EffectHandler->InstantiateAbilityHitEffect(battle.Monster(id).Owner(), effect);
        if (isHeard) world.The<Platform::Audio>().Play("StatusEffect", {.Variation = "StatusHit"});
    }
}

Routine SpellEvents::GatherStrengths(std::vector<BattleHeroId> heroes) {
    std::vector<Platform::Running> rolling;
    // All are started before the first is waited for, so together they take as long as the
    // slowest.
    for (auto& id : heroes) rolling.push_back(battle.Hero(id).GatherStrength(rules.GetHero(id).GetShownStrength(battle.Shown.Hand)));
    for (auto& one : rolling) co_yield one.Wait();
}

Routine SpellEvents::HandleEvent(const TestAbilityEffectEvent& event) {
    auto* ability = rules.GetAbility(event.AbilityId);
    // A known ability overrules the effects named in the event.
    auto effect = ability ? ability->EffectId : event.EffectId, hitEffect = ability ? ability->HitEffectId : event.HitEffectId;
    auto name = ability ? ability->Name() : effect;
    if (effect.empty() && hitEffect.empty()) throw std::invalid_argument("Expected either abilityId, effectId or hitEffectId");
    std::vector<BattleHeroId> nobody;
    // Waited for to its end, so the hits on all the monsters of the field come after it.
    if (!effect.empty()) co_yield battle.AbilityScene->Activate(nobody, effect, name).Wait();
    co_await StrikeMonsters(battle.MonsterField->Ids(), hitEffect, false);
}

}
