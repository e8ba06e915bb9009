/*
 * Shows a blow that lands on a monster. After a wait that depends on its source, HandleEvent runs
 * the loss of shield and health alongside the floating number, then brings arena progress, turns,
 * statuses and death in that order. ShowBlow gets its words from TextOf and its look from
 * OptionsOf. Since several blows may overlap, neither the health bar nor the arena counters are
 * set back by one that is shown late.
 */
#include "client/battle/monster_damage_events.h"

#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/loot_counters.h"
#include "client/battle/monster_field.h"
#include "client/battle/skill_sounds.h"
#include "client/dungeon/dungeon.h"
#include "client/shell/client_handler.h"
#include "client/visuals/colors.h"
#include "client/visuals/effect_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/monster_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"

namespace Qor::Client {

using namespace Engine;

// Of a blow, after it was begun. An ability has had its great moment: it strikes at once.
static constexpr float landing = 0.5f, landingOfAbility = 0.1f;

MonsterDamageEvents::MonsterDamageEvents(BattleClient& battle) : BattlePart(battle) {}

Routine MonsterDamageEvents::HandleEvent(const MonsterDamagedEvent& event) {
    auto& audio = world.The<Platform::Audio>();
    float flight = event.Source == MonsterDamageSource::PlayerAbility ? landingOfAbility : landing;
    co_yield WaitSeconds(flight);
    // A blocked blow has its own sounds further down, and an ability makes no hit sound here at
    // all.
    if (!event.DidBlocking && event.Source != MonsterDamageSource::PlayerAbility)
        audio.Play("MonsterDamage", {.Delay = battle.Shown.AutoPlay ? 0 : 0.1f});
    // These blows follow from something else, so they come later: a reflected one lands after 0.5
    // and another 0.6 seconds.
    bool isAnswer = event.Source == MonsterDamageSource::CounterAttack || event.Source == MonsterDamageSource::Reflect ||
                    event.Source == MonsterDamageSource::Status;
    if (isAnswer) co_yield WaitSeconds(0.6f);
    bool isGuildBoss = rules.GetMonsterData(event.MonsterId).Type == MonsterType::GuildBoss;
    // Only a blow it survives counts, and only above a fifteenth of its full health: with 1500 it
    // takes at least 101.
    bool hurts = event.NewHealth > 0 && event.TotalDamage > rules.State().GetMonsterMaxHealth(event.MonsterId) / 15;
    if (isGuildBoss && hurts) audio.Play("GuildBossDamage", {.Delay = 0.2f});
    // The bars move while ShowBlow runs. ShowLoss has its own copy of the event, so it may go on
    // after this routine ends.
    battle.Start(ShowLoss(event));
    if (event.DidAttemptDamage) co_await ShowBlow(event);
    battle.Start(battle.Show(event.MonsterResistedDeathEvent));

    // Safe to call for each blow in turn, since the counter ignores totals that aren't higher than
    // the one it shows.
    battle.LootCounters->RefreshTopMenuStatsPvPProgress(event.TotalPvPProgress);
    if (event.TotalPvPProgressDidPassThreshold) battle.Start(ShowPoints(event.TotalPvPPoints));
    co_await battle.Show(event.MonsterTurnsChangedEvent);
    for (auto& change : event.MonsterStatusChangeEvents) co_await battle.Show(change);
    // Death comes after the turns and statuses, because its handler ends by removing the monster
    // from the field.
    co_await battle.Show(event.DeathEvent);
    if (event.DidBlocking) {
        // A blow that kills in spite of the shield is heard as both, the hit and the shield.
        if (event.NewHealth == 0) audio.Play("MonsterDamage");
        audio.Play("MonsterDamageShield");
    }
    if (event.Source == MonsterDamageSource::Status) co_yield WaitSeconds(0.8f);
}

// What the shields take, then what passed them, then what heals it. Blows at several monsters may be seen in another order than they
// were dealt, so none of them gives health back.
Routine MonsterDamageEvents::ShowLoss(MonsterDamagedEvent blow) {
    auto& id = blow.MonsterId;
    co_await battle.Show(blow.MonsterShieldChangedEvent);
    // Both shield bars must finish before health moves, so that one sees the shield give way
    // first.
    co_yield battle.Monster(id).PvpShield().Change().Wait();
    co_yield battle.Monster(id).Shield().Change().Wait();
    // The part of health that is left, from 0 to 1; the lower bound of 1 avoids dividing by 0.
    float left = float(blow.NewHealth) / float(std::max(rules.State().GetMonsterMaxHealth(id), 1));
    if (blow.DidBlocking && left > 0) battle.MonsterField->ShowShieldIcon(id, left);
    auto& monster = battle.Monster(id);
    // If a later blow has already brought the bar to 0.4, an earlier one that left 0.6 is passed
    // over. Only the healing below may raise it.
    if (left < monster.Health().FillAmount()) monster.RefreshHealth(blow.NewHealth);
    co_await battle.Show(blow.MonsterHealedEvent);
}

Routine MonsterDamageEvents::ShowPoints(int32_t points) {
    co_yield WaitSeconds(0.4f);
    battle.LootCounters->RefreshTopMenuStatsPvPPoints(points);
}

// --- how it looks ---------------------------------------------------------------------------------------------------------

static std::optional<Platform::Color> ColorOf(const MonsterDamagedEvent& event) {
    return event.Elements == Elements::None ? std::nullopt : std::optional(GetElementColor(event.Elements));
}

// True if nothing got through: a base damage of 0 with 12 shielded counts, but 5 with 12 shielded
// doesn't.
static bool IsTakenByShield(const MonsterDamagedEvent& event) { return event.BaseDamage <= 0 && event.ShieldedDamage >= 1; }

Routine MonsterDamageEvents::ShowBlow(const MonsterDamagedEvent& event) {
    // A dodge goes before effectiveness, so a dodged blow never appears as resistant or critical.
    auto message = event.WasDodged                                    ? FeedbackMessage::Dodged
                   : event.Effectiveness == AttackEffectiveness::Bad  ? FeedbackMessage::ResistantHit
                   : event.Effectiveness == AttackEffectiveness::Good ? FeedbackMessage::CriticalHit
                                                                      : FeedbackMessage::Damage;
    auto options = OptionsOf(event);
    auto& monster = battle.Monster(event.MonsterId);
    auto& audio = world.The<Platform::Audio>();
    if (event.Source == MonsterDamageSource::CounterAttack && !event.WasDodged && !IsTakenByShield(event)) audio.Play("HeroAtkCounter");
    hub.EffectHandler->InstantiateFeedback(monster.Owner(), message, TextOf(event), options);
    if (event.WasDodged) {
        monster.Dodge();
        battle.SkillSounds->FadeBlows(0.5f, 0.05f);
        audio.Play("StatusEffect", {.Variation = "StatusDodge"});
    } else {
        // The CriticalHit message stands for a strong element here. A true critical may come with
        // any effectiveness, so both are tested for the shake.
        if (message == FeedbackMessage::CriticalHit || event.WasCritical) {
            battle.Dungeon->Shake(0.2f, 0.1f);
            screen.BattleScreen->SetTrigger("Shake");
        }
        monster.Damage();
    }
    if (event.DestroyInflictedDamage <= 0) co_return;
    co_yield WaitSeconds(0.2f);
    // The second number reuses the place of the first, but drops its traits, elements and
    // reflection, so that these aren't shown twice.
    options.Color = ColorOf(event);
    options.Traits = Traits::None;
    options.Elements = Elements::None;
    options.Reflect = false;
    options.Destroy = true;
    auto text = Format("+{0}", event.DestroyInflictedDamage);
    hub.EffectHandler->InstantiateFeedback(battle.Monster(event.MonsterId).Owner(), FeedbackMessage::Damage, text, options);
}

std::string MonsterDamageEvents::TextOf(const MonsterDamagedEvent& event) const {
    // The order decides: what the shield took goes before a dodge, and a dodge before a
    // counterattack.
    if (IsTakenByShield(event)) return Format("{0}", event.ShieldedDamage);
    if (event.WasDodged) return rules.Metagame.GetLocalization("battle.dodged_hit");
    if (event.Source == MonsterDamageSource::CounterAttack)
        return Format("{0} -{1}", rules.Metagame.GetLocalization("battle.counterattack"), event.BaseDamage);
    int32_t bonus = 0;
    // Negative entries don't lower the bonus: a base of 40 with trait damages of 10 and -5 reads
    // "40 +10".
    for (auto& [trait, damage] : event.TraitDamages) bonus += std::max(damage, 0);
    return bonus > 0 ? Format("{0} +{1}", event.BaseDamage, bonus) : Format("{0}", event.BaseDamage);
}

// Numbers of one stand climb and change sides; at the edges they stay on the display.
FeedbackOptions MonsterDamageEvents::OptionsOf(const MonsterDamagedEvent& event) {
    static constexpr float edge = 200, higher = 50;
    static constexpr int32_t seenTogether = 3;                              // then the first ones have gone
    FeedbackOptions options{.Parent = &*screen.FeedbackTexts};
    auto& figure = battle.Monster(event.MonsterId).Owner();
    // The distance is random, the side is not: even blows go to the right, odd ones to the left.
    float x = std::uniform_real_distribution<float>(15, 50)(chance) * (event.BlowIndex % 2 ? 1 : -1), place = figure.AnchoredPosition().X;
    // Near the left edge a number that would go left stays in the middle, and the others move at
    // least 30 inwards. A monster at -250 gets 0 or 30 to 50. The right edge mirrors this.
    if (place < -edge) x = x < 0 ? 0 : std::max(x, 30.0f);
    if (place > edge) x = x > 0 ? 0 : std::min(x, -30.0f);
    // Blows 0, 1 and 2 rise by 0, 50 and 100, and blow 3 starts at the bottom again. For a figure
    // 200 high that gives 70, 120, 170 and 70.
    options.Offset = {x, figure.Size().Y / 2 + float(event.BlowIndex % seenTogether) * higher - 30};
    options.Critical = event.WasCritical;
    if (IsTakenByShield(event)) {
        // What the shield took is plain grey, so it leaves before colour, traits and elements are
        // filled in.
        options.Shielded = true;
        options.Color = {0.7f, 0.7f, 0.7f, 1};
        return options;
    }
    options.Color = ColorOf(event);
    options.Traits = event.BlockedTraits;
    // Traits that added damage join those that were blocked, as flags in one value.
    for (auto& [trait, damage] : event.TraitDamages)
        if (damage > 0) options.Traits |= trait;
    options.Elements = event.AffectingElements;
    options.Reflect = event.Source == MonsterDamageSource::Reflect;
    return options;
}

}
