/*
 * Plays the monsters' turn on screen. The OpponentTurnEvent handler clears the player's controls
 * and board away, and the PostOpponentTurnEvent handler then runs one routine per monster, each
 * starting after a delay computed from the turns before it, so that turns may overlap. Within a
 * turn the steps are mostly awaited one by one, while token and status displays are started
 * alongside. The party's loss is shown once, after all turns, from the combined health.
 */
#include "client/battle/monster_turn_events.h"

#include "client/battle/ability_menu.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_items.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_music.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/damage_preview.h"
#include "client/battle/monster_attack_events.h"
#include "client/battle/monster_field.h"
#include "client/battle/monster_info.h"
#include "client/battle/party_events.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/monster_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;

MonsterTurnEvents::MonsterTurnEvents(BattleClient& battle) : BattlePart(battle) {}

Routine MonsterTurnEvents::HandleEvent(const OpponentTurnEvent& event) {
    battle.MonsterInfo->RefreshNoTargetInfo(false);
    battle.MonsterInfo->HidePanel();                                        // nothing covers those who attack now
    battle.AbilityMenu->DisableSkillUi();
    battle.BattleControls->Lock();
    battle.BattleItems->Hide();
    battle.Board->Clear();
    battle.Board->EndSupercharge();
    co_return;
}

Routine MonsterTurnEvents::HandleEvent(const OpponentTurnUpdateActorStatusesEvent& event) { return battle.ShowAll(event.ActorStatusChangeEvents); }
Routine MonsterTurnEvents::HandleEvent(const OpponentTurnUpdateShieldsEvent& event) { return battle.ShowAll(event.ShieldChangedEvents); }

// --- all of them ----------------------------------------------------------------------------------------------------------

static Routine Later(float seconds, Routine turn) {
    // The first turn has a delay of 0 and starts without a wait.
    if (seconds > 0) co_yield WaitSeconds(seconds);
    // The turn is taken by value and moved, so this coroutine owns it during the wait.
    co_await std::move(turn);
}

// What the next one waits for: who only counts down takes no time.
static float TimeOf(const MonsterPlayTurnEvent& turn) {
    static constexpr float acting = 0.7f, special = 1.5f;
    // A monster that acts, uses a special ability and strikes twice more takes 0.7 + 1.5 + 2 * 1.5
    // = 5.2 seconds. This only spaces out the starts; it doesn't cut a turn short.
    return (turn.MonsterDidAct ? acting : 0) + (turn.MonsterUseSpecialAbilityEvent ? special : 0) + special * float(turn.MonsterMultiattackEvents.size());
}

Routine MonsterTurnEvents::HandleEvent(const PostOpponentTurnEvent& event) {
    // Lets every monster show its shield icon once more in the coming round.
    battle.MonsterField->ForgetShieldIcons();
    std::vector<Routine> turns;
    float begin = 0;
    for (auto& turn : event.MonsterPlayTurnEvents) {
        // If the first monster attacks, the second only counts down and the third attacks, they
        // begin at 0, 0.7 and 0.7 seconds.
        turns.push_back(Later(begin, battle.Show(turn)));
        begin += TimeOf(*turn);
    }
    co_await battle.RunAll(std::move(turns));
    co_await battle.PartyEvents->TakeLoss(event.CombinedHealth);
    // Zero or less means that the party has fallen; the loss has been shown by then.
    if (event.CombinedHealth <= 0) co_await MournParty();
}

Routine MonsterTurnEvents::MournParty() {
    for (auto& id : rules.Heroes()) battle.Hero(id).SetNonActive(true);
    screen.BattleScreen->SetTrigger("Shake");
    co_yield WaitSeconds(0.5f);
    // The sound and the fading music belong to the tutorial's boss room alone; elsewhere it ends
    // with the shake and the pause.
    if (battle.MonsterAttackEvents->RoomType() != RoomType::TutorialBoss) co_return;
    world.The<Platform::Audio>().Play("BattleIntro", {.Variation = "StartHit"});
    battle.BattleMusic->FadeOut(0.3f);
}

// --- one of them ----------------------------------------------------------------------------------------------------------

Routine MonsterTurnEvents::HandleEvent(const MonsterPlayTurnEvent& event) {
    // Awaited before anything else, so the countdown and status progress are up to date before the
    // monster acts.
    co_await battle.Show(event.MonsterPreTurnEvent);
    co_await battle.Show(event.MonsterElementsChangedEvent);
    if (event.MonsterDidAct) co_await Act(event);
    // Started without waiting, so tokens may still be appearing when this turn ends.
    battle.Start(battle.Show(event.MonsterTokensAddedEvent));
    battle.Start(battle.Show(event.MonsterComboTokensAddedEvent));
    // Removes the label that Act has put up; for a monster that didn't act there is nothing to
    // remove.
    battle.Monster(event.MonsterId).ShowAction("");
    // The countdown is set again from this event, since the one shown before the turn came from
    // MonsterPreTurnEvent.
    battle.Monster(event.MonsterId).RefreshTurnsUntilAttack(event.TurnsUntilAttack, event.PrevTurnsUntilAttack);
}

Routine MonsterTurnEvents::Act(const MonsterPlayTurnEvent& event) {
    auto& attacks = *battle.MonsterAttackEvents;
    battle.MonsterField->PutMonsterInFront(event.MonsterId);
    bool casts = rules.GetMonsterAttackType(event.MonsterId) == AttackType::Spell;
    battle.Monster(event.MonsterId).ShowTurn();
    battle.Monster(event.MonsterId).ShowAction(rules.Metagame.GetLocalization(casts ? "battle.casting" : "battle.attacking"));
    // The boss's turn sound gives way to its damage sound: it isn't played while that one is still
    // running.
    auto& audio = world.The<Platform::Audio>();
    if (rules.GetMonsterData(event.MonsterId).Type == MonsterType::GuildBoss && !audio.IsPlaying("GuildBossDamage"))
        audio.Play("GuildBossTurn", {.Delay = 0.1f});
    // Runs beside the attack and isn't waited for, unlike the heroes' status changes, which follow
    // the blow.
    battle.Start(battle.ShowAll(event.MonsterStatusChangeEvents));
    if (event.MonsterUseSpecialAbilityEvent) {
        co_await battle.Show(event.MonsterUseSpecialAbilityEvent);
        // The pause only separates the ability from a following attack or skill; without one it
        // would be an empty wait.
        if (event.MonsterAttackEvent || event.MonsterUseSpecialSkillEvent) co_yield WaitSeconds(0.5f);
    }
    // A skill that comes with an attack is handed to Attack, which shows both together. It is
    // shown by itself only if there is no attack.
    if (event.MonsterAttackEvent) co_await attacks.Attack(event.MonsterAttackEvent, true, event.MonsterUseSpecialSkillEvent);
    else co_await battle.Show(event.MonsterUseSpecialSkillEvent);
    co_await battle.ShowAll(event.HeroStatusChangeEvents);
    // The extra attacks follow one another, which is why TimeOf adds time for each of them.
    for (auto& attack : event.MonsterMultiattackEvents) co_await attacks.Attack(attack, true);
}

Routine MonsterTurnEvents::HandleEvent(const MonsterPreTurnEvent& event) {
    battle.DamagePreview->Reset(event.MonsterId);
    auto& monster = battle.Monster(event.MonsterId);
    monster.RefreshTurnsUntilAttack(event.TurnsUntilAttack, event.PrevTurnsUntilAttack);
    // The announced turn has come, so the mark for an ability on the next turn is taken off.
    monster.RefreshWillDoAbilityOnNextTurn(false);
    battle.MonsterField->RefreshMonsterStatusProgress(event.MonsterId);
    co_return;
}

Routine MonsterTurnEvents::HandleEvent(const MonsterUseAbilitiesAtSpawnEvent& event) {
    // Each ability is awaited before the next one begins, so they appear in the order of the list.
    for (auto& ability : event.UseAbilityAtSpawnEvents) co_await battle.Show(ability);
}

Routine MonsterTurnEvents::HandleEvent(const MonsterTurnsChangedEvent& event) {
    battle.Monster(event.MonsterId).RefreshTurnsUntilAttack(event.TurnsUntilAttack, event.PrevTurnsUntilAttack);
    co_return;
}

}
