/*
 * Draws a forecast of the present hand's damage over a monster's health and shield bars, and sets
 * the flags by which the buttons advise to strike or draw. Show clears the earlier forecast, picks
 * a target if none is asked for, fills the bars and ends with Advise. The two share fells, which
 * must be set before the advice is worked out and is cleared by the Reset without arguments.
 */
#include "client/battle/damage_preview.h"

#include "client/battle/auto_play.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/monster_field.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/messages/battle_events.h"

namespace Qor::Client {

using namespace Engine;

DamagePreview::DamagePreview(BattleClient& battle) : BattlePart(battle) {}
DamagePreview::~DamagePreview() = default;

// Who taunts, else the first who can be seen.
BattleMonsterId DamagePreview::LikelyTarget(const BattleState& state) const {
    // Only spawned monsters with health left count. Hidden is tested before Taunting, so a hidden
    // taunter isn't preferred. With a hidden one, a plain one and a taunter, in this order, the
    // third is chosen; without it the second; the hidden one only when it is alone. The id stays
    // empty if nobody lives.
    BattleMonsterId first, seen;
    for (auto& id : rules.AllMonsters()) {
        if (!state.HasMonsterSpawned(id) || state.GetMonsterHealth(id) < 1) continue;
        auto statuses = state.GetActorStatus(id);
        if (first.IsEmpty()) first = id;
        if (HasAny(statuses, ActorStatus::Hidden)) continue;
        if (HasAny(statuses, ActorStatus::Taunting)) return id;
        if (seen.IsEmpty()) seen = id;
    }
    return seen.IsEmpty() ? first : seen;
}

static void PreviewShield(ShieldBar& bar, int32_t before, int32_t after, int32_t most) {
    if (before < 1 || most < 1) bar.SetFillAmount(0);
    else if (after >= before) bar.SetFillAmount(ShieldBar::RatioOf(before, most));
    else bar.Preview(ShieldBar::RatioOf(after, most), ShieldBar::RatioOf(before, most));
}

void DamagePreview::Show(std::shared_ptr<const BattleState> state, const BattleMonsterId& asked) {
    // A state from another room would be drawn over the wrong monsters.
    if (!state || state->GetRoomIndex() != rules.State().GetRoomIndex()) return;
    Reset();
    auto id = asked.IsEmpty() ? LikelyTarget(*state) : asked;
    auto* target = rules.GetMonster(id);
    if (!target) return;
    auto& monster = battle.Monster(id);
    // The view found may stand for another monster; its bars must then stay untouched.
    if (monster.Id() != id) return;
    auto forecast = target->ForecastStand(battle.Shown.Hand);
    int32_t health = state->GetMonsterHealth(id), left = health - forecast.Damage();
    auto most = float(state->GetMonsterMaxHealth(id));
    auto& bar = monster.Health();
    // With 50 health, 30 undefended and 20 after defence, Remains reaches 20, Loss 50 and Held 30:
    // the piece from 20 to 30 is what the defence saves. If nothing is left after the damage, Held
    // is hidden even when the defence took some of it.
    bar.SetSubBarFill(Remains, float(health - forecast.Undefended), most);
    bar.SetSubBarFill(Loss, float(health), most);
    bool defends = forecast.Damage() < forecast.Undefended && left >= 1;
    if (defends) bar.SetSubBarFill(Held, float(left), most);
    else bar.HideSubBar(Held);
    monster.DefenceBar().SetTrigger(defends ? "Show" : "Hide");
    bar.Owner().GetOrAdd<Platform::Animator>().SetBool("Dies", left < 1);
    fells = left < 1;
    Advise();
    if (rules.IsPvPDungeon()) PreviewShield(monster.PvpShield(), state->GetMonsterPvpShield(id), forecast.Left.PvpShield, state->GetMonsterMaxPvpShield(id));
    PreviewShield(monster.Shield(), state->GetMonsterShield(id), forecast.Left.Shield, state->GetMonsterMaxShield(id));
}

void DamagePreview::Reset() {
    fells = false;
    for (auto& id : battle.MonsterField->Ids()) Reset(id);
}

void DamagePreview::Reset(const BattleMonsterId& id) {
    auto& monster = battle.Monster(id);
    if (monster.Id() != id) return;
    monster.Health().HideSubBars(false);
    monster.DefenceBar().SetTrigger("Hide");
    monster.Health().Owner().GetOrAdd<Platform::Animator>().SetBool("Dies", false);
    monster.HideShieldPreview();
}

void DamagePreview::Advise() {
    static constexpr int32_t enough = 17;                                   // also where an ace could still count one
    if (!battle.BattleControls->CanAct()) return;                           // the last hand is still being played
    auto& hand = battle.Shown.Hand;
    auto willStrike = [&](auto& id) { return rules.GetHero(id).CanMeleeAttack(hand); };
    bool strikes = hand.CardCount() == 0 || std::ranges::any_of(rules.Heroes(), willStrike);
    bool suffices = fells || hand.BestValue() >= enough || !DrawsByItself(hand);
    screen.BattleScreen->SetBool("Strikes", strikes);
    // If somebody would strike, drawing is advised only while the hand doesn't suffice. If nobody
    // would, even 18 is worth another card, as long as it is below the limit.
    screen.BattleScreen->SetBool("Draws", strikes ? !suffices : hand.BestValue() < Hand::Limit);
}

}
