/*
 * Shows how monsters change, arrive and die. The short handlers pass new values on to the
 * monster's figure, and both shield bars go through ShowShield. Summoned monsters and children
 * share ShowArrival and Appear, with a pause between effect and figure. Death is the longest path:
 * it clears the target, lets the fall run beside a last ability, waits for it, then brings the
 * children and removes the monster at the end.
 */
#include "client/battle/monster_events.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_music.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/field_rewards.h"
#include "client/battle/loot_counters.h"
#include "client/battle/monster_field.h"
#include "client/battle/monster_info.h"
#include "client/shell/client_handler.h"
#include "client/visuals/effect_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/config/monster_data.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;

MonsterEvents::MonsterEvents(BattleClient& battle) : BattlePart(battle) {}

// --- values ---------------------------------------------------------------------------------------------------------------

Routine MonsterEvents::HandleEvent(const MonsterTokensAddedEvent& event) {
    auto& monster = battle.Monster(event.MonsterId);
    auto* unit = rules.GetMonster(event.MonsterId);
    // Without a unit the requirement is 0, and the count is still shown.
    int32_t needed = unit ? unit->GetPvPAbilityTokenRequirement() : 0, count = event.NewTokenCount;
    // The event brings the new count, so the start is worked out backwards: with 5 now and 2
    // added, it runs from 3 to 5. If nothing was added, the count is set without animation.
    if (event.AddedTokens < 1) monster.SetTokens(count, needed);
    else monster.AnimateTokens(count - event.AddedTokens, count, needed);
    co_return;
}

Routine MonsterEvents::HandleEvent(const MonsterComboTokensAddedEvent& event) {
    auto& monster = battle.Monster(event.MonsterId);
    int32_t needed = rules.GetMonsterComboTokenRequirement(event.MonsterId), count = event.NewComboTokenCount;
    // If nothing was added, the count comes from the battle's state and not from the event.
    if (event.AddedTokens < 1) monster.SetComboTokens(rules.State().GetMonsterComboTokenCount(event.MonsterId), needed);
    else monster.AnimateComboTokens(count - event.AddedTokens, count, needed);
    co_return;
}

Routine MonsterEvents::HandleEvent(const MonsterElementsChangedEvent& event) {
    // Only a guild boss shows a change of elements; for others nothing happens, not even the wait.
    if (rules.GetMonsterData(event.MonsterId).Type != MonsterType::GuildBoss) co_return;
    auto& monster = battle.Monster(event.MonsterId);
    monster.RefreshElements(event.Elements, true);
    // The effect is chosen by the name of the first element, even if there are several.
    hub.EffectHandler->InstantiateAbilityHitEffect(monster.Owner(), NameOf(First(event.Elements)));
    // The info panel may be showing another monster, which must not be redrawn for this one.
    if (battle.MonsterInfo->Monster() == event.MonsterId) battle.MonsterInfo->RefreshElements();
    co_yield WaitSeconds(0.5f);                                             // to see it, before it acts
}

Routine MonsterEvents::HandleEvent(const MonsterHealthChangeEvent& event) {
    battle.Monster(event.MonsterId).RefreshHealth(event.NewHealth);
    co_return;
}

Routine MonsterEvents::HandleEvent(const MonsterHealedEvent& event) {
    auto& monster = battle.Monster(event.MonsterId);
    // The lower of the two values is shown: if the event says 80 but the state already holds 50,
    // the bar goes to 50. So healing never shows more health than the monster has.
    monster.RefreshHealth(std::min(event.NewHealth, rules.State().GetMonsterHealth(event.MonsterId)));
    FeedbackOptions options{.Parent = &*screen.FeedbackTexts, .Leech = event.IsLeech};
    hub.EffectHandler->InstantiateFeedback(monster.Owner(), FeedbackMessage::MonsterHeal, Format("+{0}", event.Amount), options);
    co_return;
}

Routine MonsterEvents::HandleEvent(const DungeonRewardsChangeEvent& event) {
    // Without rewards the counters stay as they are.
    if (event.DungeonRewards) battle.LootCounters->RefreshTopMenuStatsPvE(*event.DungeonRewards);
    co_yield Nothing;
}

// --- shields and statuses -------------------------------------------------------------------------------------------------

Routine MonsterEvents::HandleEvent(const MonsterShieldChangedEvent& event) {
    auto& monster = battle.Monster(event.MonsterId);
    // The arena shield has its own bar and is left alone in other dungeons.
    if (rules.IsPvPDungeon()) ShowShield(monster, monster.PvpShield(), {event.PrevPvpShield, event.PvpShield, event.MaxPvpShield});
    ShowShield(monster, monster.Shield(), {event.PrevShield, event.Shield, event.MaxShield});
    co_return;
}

void MonsterEvents::ShowShield(BattleMonster& monster, ShieldBar& bar, ShieldChange change) {
    auto [before, now, most] = change;
    // Without a maximum there is nothing to measure against, so the bar is simply emptied.
    // Otherwise it starts from where it stands now, or from 0 if there was no shield before.
    if (most < 1) bar.SetFillAmount(0);
    else bar.Animate(before < 1 ? 0 : bar.FillAmount(), ShieldBar::RatioOf(now, most));
    auto& audio = world.The<Platform::Audio>();
    // Only coming and going have an effect and a sound. From 0 to 30 a shield appears, from 30 to
    // 0 it breaks, and from 30 to 10 only the bar moves.
    if (now >= 1 && before <= 0) {
        hub.EffectHandler->AddStatusEffect(monster.Owner(), ActorStatus::Shielded);
        audio.Play("SkillImpact", {.Volume = 0.8f, .Delay = 0.1f, .Variation = "Shield"});
    } else if (now <= 0 && before >= 1) {
        hub.EffectHandler->RemoveStatusEffect(monster.Owner(), ActorStatus::Shielded);
        audio.Play("StatusEffect", {.Volume = 0.8f, .Delay = 0.1f, .Variation = "StatusShieldBreak"});
    }
    monster.RefreshMonsterStatusIcons();
}

Routine MonsterEvents::HandleEvent(const MonsterStatusChangeEvent& event) {
    auto& monster = battle.Monster(event.MonsterId);
    // Hidden statuses are taken out of both sets, so they neither start nor end an effect.
    auto added = event.Added & ~ActorStatus::HiddenStatuses, removed = event.Removed & ~ActorStatus::HiddenStatuses;
    bool lives = rules.State().GetMonsterHealth(event.MonsterId) > 0;
    // A dead monster gets no new effects, but old ones are still taken off it.
    if (lives) hub.EffectHandler->AddStatusEffect(monster.Owner(), added);
    hub.EffectHandler->RemoveStatusEffect(monster.Owner(), removed);
    monster.RefreshMonsterStatusIcons();
    monster.RefreshAbilityBuffIndicator(rules.GetMonsterAbilityBuff(event.MonsterId));
    monster.RefreshComboAbilityBuffIndicator(rules.GetMonsterComboAbilityBuff(event.MonsterId));
    co_return;
}

Routine MonsterEvents::HandleEvent(const MonsterResistedDeathEvent& event) {
    hub.EffectHandler->InstantiateEffect(battle.Monster(event.MonsterId).Owner(), Effect::Ability, "ResistDeath");
    co_return;
}

Routine MonsterEvents::HandleEvent(const MonsterResistedEvent& event) {
    auto effect = hub.EffectHandler->InstantiateEffect(battle.Monster(event.MonsterId).Owner(), Effect::Ability, "ResistedEffect");
    // Both the effect and its icon may be missing. The picture is found by the name of the status
    // with "StatusIcon" added.
    if (auto icon = effect ? effect->Search("Icon") : nullptr) icon->GetOrAdd<Platform::Image>().Sprite = NameOf(event.ResistedStatus) + "StatusIcon";
    co_return;
}

// --- coming ---------------------------------------------------------------------------------------------------------------

Routine MonsterEvents::HandleEvent(const MonsterSummonedEvent& event) {
    co_yield WaitSeconds(0.2f);
    // The effect starts first and the figure follows 0.8 seconds later, so it seems to come out of
    // it.
    ShowArrival(event.MonsterId, "sSummonTarget");
    co_yield WaitSeconds(0.8f);
    Appear(event.MonsterId);
}

Routine MonsterEvents::HandleEvent(const MonsterChildSpawnedEvent& event) {
    co_yield WaitSeconds(0.2f);
    // The child takes its place behind the parent before the effect, which is shown where the
    // child stands.
    battle.MonsterField->PutBehind(event.MonsterId, event.ParentMonsterId);
    if (!event.MonsterCastHitEffectId.empty()) ShowArrival(event.MonsterId, event.MonsterCastHitEffectId);
    world.The<Platform::Audio>().Play("SkillImpact", {.Variation = "DeathRattle"});
    co_yield WaitSeconds(0.8f);
    Appear(event.MonsterId);
}

void MonsterEvents::ShowArrival(const BattleMonsterId& monster, const std::string& effect) {
    // The effect hangs in the monster field's item field, not at the default parent.
    hub.EffectHandler->InstantiateAbilityHitEffect(battle.Monster(monster).Owner(), effect, {.Parent = &battle.MonsterField->ItemField()});
}

void MonsterEvents::Appear(const BattleMonsterId& id) {
    battle.Monster(id).Appear();
    // Its values are refreshed along with the entrance.
    battle.Monster(id).Refresh();
}

// --- and dying ------------------------------------------------------------------------------------------------------------

Routine MonsterEvents::HandleEvent(const MonsterDiedEvent& event) {
    // Whatever points to the dying monster is let go first: the info panel, then the target.
    if (battle.MonsterInfo->Monster() == event.MonsterId) battle.MonsterInfo->HideMonsterInfo();
    if (battle.Shown.Target == event.MonsterId) {
        battle.Shown.Target = {};
        battle.MonsterInfo->ShowMonsterInfo({}, false);
    }
    battle.Monster(event.MonsterId).RefreshWillDoAbilityOnNextTurn(false);
    co_await battle.Show(event.MonsterStatusChangeEvent);
    // Stands in for the fall of a monster that is unspawned, so that the wait below has something
    // to wait for in either case.
    Yielded falling = SoftYield();
    if (!event.IsUnspawned) {
        // The fall starts here and runs on while the last ability is shown; its end is awaited
        // further down.
        falling = Fall(event);
        if (event.WasLastMonsterInDungeon) EndFight(event.MonsterId);
    }
    if (event.MonsterUseSpecialAbilityEvent) {
        co_await battle.Show(event.MonsterUseSpecialAbilityEvent);
        // Leaves time to see the heroes hurt before anything else follows.
        if (event.MonsterUseSpecialAbilityEvent->HeroesDamagedEvent) co_yield WaitSeconds(1);
    }
    co_yield std::move(falling);
    battle.LootCounters->RefreshTopMenuStatsPvPPoints(event.TotalPvPPoints);
    co_await battle.Show(event.MonsterChildSpawnedEvent);
    co_await battle.ShowAll(event.MonsterChildAbortedEvents);
    // Last of all, since the children that are put behind the parent still need it on the field.
    battle.MonsterField->Remove(event.MonsterId);
}

Yielded MonsterEvents::Fall(const MonsterDiedEvent& event) {
    auto type = rules.GetMonsterData(event.MonsterId).Type;
    // Being a guild boss goes before being the last monster, in the puff as well as in the sound
    // below.
    auto* puff = type == MonsterType::GuildBoss        ? "Effects/MonsterGuildBossDisappearPuff"
                 : event.WasLastMonsterInDungeon ? "Effects/MonsterBossDisappearPuff"
                                                 : "Effects/MonsterDisappearPuff";
    // Taken now, because the drop comes later, and passed on by value.
    auto place = battle.MonsterField->PlaceOf(event.MonsterId);
    auto& audio = world.The<Platform::Audio>();
    if (type == MonsterType::GuildBoss) {
        audio.Play("GuildBoss", {.Variation = "Death"});
        audio.Fade("GuildBossDamage", 0, 0.1f);
    } else if (event.WasLastMonsterInDungeon) audio.Play("BossDie");
    else audio.Play("MonsterDie", {.Delay = battle.Shown.AutoPlay ? 0 : 0.1f});
    bool isGreat = type == MonsterType::GuildBoss || event.WasLastMonsterInDungeon;
    // Handed to Die to be called later, so it holds copies of all it needs and never touches the
    // event.
    auto drop = [this, place, puff, isGreat, id = event.MonsterId, captured = event.Captured, loot = event.DungeonRewards] {
        if (isGreat) screen.BattleScreen->SetTrigger("Shake");
        world.The<Platform::Content>().Make(puff, screen.EffectPanel).SetPosition(place);
        if (captured) battle.FieldRewards->DropSoul(id, place);
        if (loot) battle.FieldRewards->Drop(*loot, place);
    };
    // The result is what HandleEvent waits for, so this must not wait for the fall itself.
    return battle.Monster(event.MonsterId).Die(isGreat, drop);
}

void MonsterEvents::EndFight(const BattleMonsterId& last) {
    // Auto play is read before it is switched off below. With it on, the rewards on the field are
    // opened at once, without waiting for the player.
    if (battle.Shown.AutoPlay) battle.FieldRewards->OpenAll();
    battle.BattleControls->DisableAutoPlay();
    battle.BattleControls->AllowAutoPlay(false);
    // The music takes longer to fade after a guild boss: 1 instead of 0.4.
    battle.BattleMusic->FadeOut(rules.GetMonsterData(last).Type == MonsterType::GuildBoss ? 1 : 0.4f);
}

}
