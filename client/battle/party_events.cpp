/*
 * Plays the events that touch the party's health, shield and statuses. A loss of health goes
 * through three steps: MarkLoss counts it and marks it on the bar, ShowLoss lets the number rise,
 * and TakeLoss makes the bar follow. Until the last step the bar's fill still stands for the
 * health before the blows. What is awaited holds up the rest of a handler, and what goes through
 * battle.Start runs beside it.
 */
#include "client/battle/party_events.h"

#include "client/battle/battle_hero.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/hero_field.h"
#include "client/battle/monster_attack_events.h"
#include "client/battle/party_bars.h"
#include "client/battle/skill_sounds.h"
#include "client/shell/client_handler.h"
#include "client/visuals/effect_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/foundation/str.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;
using Platform::Color;

PartyEvents::PartyEvents(BattleClient& battle) : BattlePart(battle) {}

// --- health ---------------------------------------------------------------------------------------------------------------

float PartyEvents::RatioOf(int32_t health) const { return float(health) / float(std::max(rules.State().GetCombinedMaxHealth(), 1)); }

// Several blows may come before the bar follows. With bar and count at 100 of 100, blows to 70 and
// then 40 return 30 each; the mark of the loss stays at 1.0, while that of the remains goes from
// 0.7 to 0.4.
int32_t PartyEvents::MarkLoss(int32_t newHealth) {
    auto& bar = battle.PartyBars->Health();
    int32_t lost = battle.PartyBars->StrikeOff(newHealth);
    float before = bar.FillAmount(), now = RatioOf(newHealth);
    // Nothing to mark when the bar stands at or below the new health, but StrikeOff has already
    // counted it.
    if (now >= before) return lost;
    bar.SetSubBarFill(PartyBars::Loss, before);
    // Health below zero gives a negative ratio, which is cut off here just as StrikeOff does with
    // its count.
    bar.SetSubBarFill(PartyBars::Remains, std::max(now, 0.0f));
    return lost;
}

// At the end of the bar, where it drains.
void PartyEvents::ShowLoss(int32_t amount) {
    if (amount < 1) return;
    auto& bar = battle.PartyBars->Health().Owner();
    FeedbackOptions options{.Parent = &*screen.FeedbackTexts, .Offset = {bar.Size().X / 2 - 50, 0}};
    hub.EffectHandler->InstantiateFeedback(bar, FeedbackMessage::HeroDamage, Format("-{0}", amount), options);
}

Routine PartyEvents::TakeLoss(int32_t newHealth) {
    // Has to be asked before RefreshHealth sets the new fill. The small tolerance takes up
    // rounding of the ratios, so that the half second is spent only when the bar really moves.
    // RefreshHealth is called in either case, as it also sets the count and has the marks hidden.
    bool isLoss = std::abs(RatioOf(newHealth) - battle.PartyBars->Health().FillAmount()) > 0.0001f;
    battle.PartyBars->RefreshHealth(newHealth);
    if (isLoss) co_yield WaitSeconds(0.5f);
}

Routine PartyEvents::HandleEvent(const PeriodicDamageEvent& event) {
    co_yield WaitSeconds(0.4f);
    auto& bar = battle.PartyBars->Health().Owner();
    hub.EffectHandler->InstantiateAbilityHitEffect(bar, "Status");
    ShowLoss(event.TotalDamage);
    // The flash depends on the share of the maximum health: 30 damage of 120 gives 0.25.
    battle.MonsterAttackEvents->FlashScreen(RatioOf(event.TotalDamage));
    // When a hero resists death, the bar is first marked as if everything were lost. TakeLoss
    // below then sets it to the health that the party really keeps.
    MarkLoss(event.HeroResistedDeathEvent ? 0 : event.NewCombinedHealth);
    co_yield WaitSeconds(0.2f);
    // A shield that is still moving comes to rest first, so that shield and health drain one after
    // the other.
    co_yield battle.PartyBars->Shield().Change().Wait();
    battle.Start(battle.Show(event.HeroResistedDeathEvent));
    co_await TakeLoss(event.NewCombinedHealth);
    co_yield WaitSeconds(1);
}

// The steps are awaited in turn: damage, heals, statuses. Between heals and statuses the bar is
// set to the final combined health, whether or not a heal has refreshed it already.
Routine PartyEvents::HandleEvent(const PlayerStatusEffectsEvent& event) {
    co_await battle.Show(event.PeriodicDamageEvent);
    co_await battle.ShowAll(event.HeroHealedEvents);
    battle.PartyBars->RefreshHealth(event.CombinedHealth);
    co_await battle.ShowAll(event.HeroStatusChangeEvents);
}

Routine PartyEvents::HandleEvent(const HeroHealedEvent& event) {
    FeedbackOptions options{.Parent = &*screen.FeedbackTexts, .Offset = {0, 10}, .Leech = event.IsLeech};
    hub.EffectHandler->InstantiateFeedback(battle.Hero(event.HeroId).Owner(), FeedbackMessage::HeroHeal, Format("+{0}", event.Amount), options);
    // The bar moves only if the event asks for it; others, such as PlayerStatusEffectsEvent, set
    // it themselves after all their heals.
    if (event.RefreshCombinedHealth) battle.PartyBars->RefreshHealth(event.CombinedHealth);
    battle.PartyBars->Clips().SetTrigger("Heal");
    if (battle.SkillSounds->LongHealHasEnded()) world.The<Platform::Audio>().Play("StatusEffect", {.Variation = "StatusHealShort"});
    co_return;
}

Routine PartyEvents::HandleEvent(const HeroHealedBetweenRoomsEvent& event) {
    co_yield WaitSeconds(0.45f);
    co_await battle.Show(event.HeroHealedEvent);
    // The inner heal may be missing, and one that restored nothing makes no sound here.
    bool healed = event.HeroHealedEvent && event.HeroHealedEvent->ActualAmount > 0;
    if (healed) world.The<Platform::Audio>().Play("StatusEffect", {.Variation = "StatusHealShort"});
}

Routine PartyEvents::HandleEvent(const HeroResistedDeathEvent& event) {
    hub.EffectHandler->InstantiateEffect(battle.Hero(event.HeroId).Owner(), Effect::Ability, "ResistDeath");
    world.The<Platform::Audio>().Play("SkillImpact", {.Variation = "Shield"});
    co_return;
}

// --- statuses -------------------------------------------------------------------------------------------------------------

Routine PartyEvents::HandleEvent(const HeroStatusChangeEvent& event) {
    static constexpr float between = 0.4f, lineHeight = 25;
    auto hero = event.HeroId;
    auto added = Enumerate(event.Added & ~ActorStatus::HiddenStatuses);
    for (size_t i = 0; i < added.size(); i++) {
        if (i > 0) co_yield WaitSeconds(between);
        // The first text is placed highest, so that those after it find room below: three statuses
        // get the heights 50, 25 and 0. A single one gets 0.
        Add(hero, added[i], float(added.size() - 1 - i) * lineHeight);
    }
    // Comes after all additions have been shown. Hidden statuses are left out above but not here.
    // Icons and indicators are then set from the event's final values, not from the single
    // changes.
    Remove(hero, event.Removed);
    battle.Hero(hero).RefreshStatuses(event.Status);
    battle.PartyBars->RefreshPlayerStatusIcons(event.CombinedHeroStatuses);
    battle.HeroField->RefreshHeroAbilityBuffIndicators(event.Hand);
}

// Turns channels of 0 to 255 into 0 to 1, so 51 becomes 0.2; alpha is always full.
static Color Bytes(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255, 1}; }

// What befalls the party as a whole is seen in its health bar.
void PartyEvents::Add(const BattleHeroId& hero, ActorStatus status, float height) {
    // Height counts only for a status of a single hero. A text for the whole party appears in the
    // middle of the card field.
    if (!AffectsAllHeroesAtOnce(status)) return hub.EffectHandler->AddStatusEffect(battle.Hero(hero).Owner(), status, height);
    using Message = std::pair<std::string, Color>;
    // A status without a line of its own takes its text key from its name and is written in white.
    auto [text, color] = status == ActorStatus::Poisoned    ? Message("battle.effect.poison", Bytes(194, 255, 0))
                         : status == ActorStatus::Corrupted ? Message("battle.effect.corrupt", Bytes(203, 248, 0))
                         : status == ActorStatus::Burning   ? Message("battle.effect.burn", Bytes(255, 164, 0))
                                                            : Message("battle.effect." + NameOf(status), Bytes(255, 255, 255));
    battle.PartyBars->Clips().SetBool(NameOf(status), true);
    battle.PartyBars->TriggerPlayerHealthBarText(Format("{0}!", Str::ToUpper(rules.Metagame.GetLocalization(text))), color);
    hub.EffectHandler->PlayStatusSound(status);
}

void PartyEvents::Remove(const BattleHeroId& hero, ActorStatus statuses) {
    // Mirrors Add: the party's statuses are flags of the health bar's animator, the others effects
    // on the hero, and each must be taken away where it was put.
    for (auto status : Enumerate(statuses)) {
        if (AffectsAllHeroesAtOnce(status)) battle.PartyBars->Clips().SetBool(NameOf(status), false);
        else hub.EffectHandler->RemoveStatusEffect(battle.Hero(hero).Owner(), status);
    }
}

// --- the shield -----------------------------------------------------------------------------------------------------------

Routine PartyEvents::HandleEvent(const PlayerShieldChangedEvent& event) {
    // Set before the shield starts to move, and taken back only at the end, so that the armour is
    // there for as long as the bar is filling or draining.
    if (event.Shield > 0) battle.PartyBars->Clips().SetBool("Armour", true);
    if (event.IsReplenishment) {
        auto& audio = world.The<Platform::Audio>();
        audio.Play("SkillImpact", {.Variation = "ShieldFill"});
        auto text = Str::ToUpper(rules.Metagame.GetLocalization("battle.effect.shield"));
        // Filling up from 20 to 50 is written as +30.
        battle.PartyBars->TriggerPlayerHealthBarText(text + "!", Bytes(207, 230, 108), Format("+{0}", event.Shield - event.PrevShield));
        audio.Play("SkillImpact", {.Variation = "Shield"});
    }
    auto moving = battle.PartyBars->Shield().Animate(ShieldBar::RatioOf(event.PrevShield, event.MaxShield),
                                                     ShieldBar::RatioOf(event.Shield, event.MaxShield), 1);
    if (event.Shield > 0) battle.PartyBars->Clips().SetTrigger(event.IsReplenishment ? "ArmourEnable" : "ArmourActivate");
    // A replenishment that ends at 0 does not count as a break, so the flag is left alone then.
    bool isBroken = event.Shield <= 0 && !event.IsReplenishment;
    co_yield moving.Wait();
    if (isBroken) battle.PartyBars->Clips().SetBool("Armour", false);
}

}
