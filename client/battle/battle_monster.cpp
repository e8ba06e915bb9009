/*
 * Keeps one monster's figure and health bar in step with the battle rules. Init ties the component
 * to a running battle and a monster id; from then on the Refresh methods read the rules' state by
 * that id and write it to Bar, while the movement methods start clips in View. Until Init has run,
 * battle is null, and the methods that need the rules, the dungeon or the effect handler leave
 * that work out. Death takes two steps: Die stores a callback, and the death clip reaches
 * TriggerDeath by name to call it.
 */
#include "client/battle/battle_monster.h"

#include "client/battle/battle_client.h"
#include "client/dungeon/dungeon.h"
#include "client/shell/client_handler.h"
#include "client/visuals/effect_handler.h"
#include "client/visuals/icons.h"
#include "client/visuals/info_client.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/config/ability_data.h"
#include "engine/config/monster_data.h"

namespace Qor::Client {

using Engine::ActorStatus;

// The base button handles the press first. The signal then fires on the press itself, not on the
// finished click, and only while the button is interactable.
void BattleMonsterTouchArea::OnPointerDown(Platform::PointerEvent& event) {
    Button::OnPointerDown(event);
    if (IsInteractable()) PointerDown();
}

void BattleMonster::Init(BattleClient& run, const Engine::BattleMonsterId& monster) {
    battle = &run;
    id = monster;
    auto state = run.Rules().State();
    // Must be set before RefreshHealth, which measures against it: with the initial value of 1, a
    // monster with 50 of 200 health would be drawn as 50 of 1.
    maxHealth = state.GetMonsterMaxHealth(monster);
    RefreshHealth(state.GetMonsterHealth(monster));
    RefreshElements(state.GetMonsterElements(monster));
    // A previous count of 0 keeps the number still: 3 turns against 0 is no decrease, so the
    // Change clip isn't triggered when the monster is set up.
    RefreshTurnsUntilAttack(state.GetMonsterTurnsUntilAttack(monster), 0);
    View.TouchArea->PointerDown.Add(*this, [this] { Touched(); });
    View.TouchArea->OnClick.Add(*this, [this] { World().The<Platform::Input>().IgnoreSecondTap(); });      // it would take the aim back
}

void BattleMonster::Appear() {
    Owner().SetActive(true);
    View.Appear.Go();
    RefreshShield();
    RefreshMonsterStatusIcons();
}

// --- its health bar -------------------------------------------------------------------------------------------------------

void BattleMonster::Refresh() {
    if (!battle) return;
    auto& rules = battle->Rules();
    auto state = rules.State();
    int32_t turns = state.GetMonsterTurnsUntilAttack(id);
    RefreshHealth(state.GetMonsterHealth(id));
    // The same count goes in twice, so the number is written without the Change clip. A caller
    // that wants the clip has to pass the older count itself.
    RefreshTurnsUntilAttack(turns, turns);
    RefreshElements(state.GetMonsterElements(id));
    RefreshShield();
    RefreshTokens();
    RefreshAbilityBuffIndicator(rules.GetMonsterAbilityBuff(id));
    RefreshComboAbilityBuffIndicator(rules.GetMonsterComboAbilityBuff(id));
    RefreshWillDoAbilityOnNextTurn(rules.WillMonsterDoAbilityOnNextTurn(id));
    RefreshMonsterStatusIcons();
}

void BattleMonster::RefreshHealth(int32_t health) { Bar.Health->SetFillAmount(float(health), float(maxHealth), true); }

// The count goes to the animator as well as into the text. Change plays when the count falls, as
// from 3 to 2; when it jumps back from 1 to 3 after an attack, the new number just appears. The
// text may have no animator, hence the check.
void BattleMonster::RefreshTurnsUntilAttack(int32_t turns, int32_t previous) {
    Bar.Turns->SetInt("Turns", turns);
    Bar.TurnsUntilAttack->SetText(turns);
    auto clips = Bar.TurnsUntilAttack->Get<Platform::Animator>();
    if (turns < previous && clips) clips->SetTrigger("Change");
}

void BattleMonster::RefreshElements(Engine::Elements elements, bool effect) {
    Bar.Element->Sprite = ElementIcon(elements);
    if (effect) Bar.ElementsChanged.Go();
    // The icon above is chosen by the whole set of elements, but the glow's sprite name is built
    // from the first element alone.
    View.Charge->Sprite = NameOf(First(elements)) + "Glow";
}

void BattleMonster::RefreshShield() {
    if (!battle) return;
    auto state = battle->Rules().State();
    Shield().SetFillAmount(ShieldBar::RatioOf(state.GetMonsterShield(id), state.GetMonsterMaxShield(id)));
    if (battle->Rules().IsPvPDungeon()) PvpShield().SetFillAmount(ShieldBar::RatioOf(state.GetMonsterPvpShield(id), state.GetMonsterMaxPvpShield(id)));
}

void BattleMonster::HideShieldPreview() {
    Shield().HidePreview();
    PvpShield().HidePreview();
}

void BattleMonster::RefreshTokens() {
    auto* unit = battle ? battle->Rules().GetMonster(id) : nullptr;
    if (!unit) return;
    int32_t needed = unit->GetPvPAbilityTokenRequirement(), neededForCombo = battle->Rules().GetMonsterComboTokenRequirement(id);
    // Shown or hidden before the early return below, so that badges from an earlier state don't
    // stay visible once both requirements are under 1.
    Bar.Abilities->SetActive(needed >= 1 || neededForCombo >= 1);
    if (needed < 1 && neededForCombo < 1) return;
    auto *ability = unit->GetPvPAbilityData(), *combo = unit->GetPvPComboAbilityData();
    Bar.Ability->SetIcon(ability && needed >= 1 ? ability->IconId : "");
    Bar.Combo->SetIcon(combo && neededForCombo >= 1 ? combo->IconId : "");
    auto state = battle->Rules().State();
    SetTokens(state.GetMonsterTokenCount(id), needed);
    SetComboTokens(state.GetMonsterComboTokenCount(id), neededForCombo);
    ExplainAbilities();
}

// The badge counts as charged when the new count reaches the requirement: 3 to 5 of 5 is charged,
// 3 to 4 is not. The explanation is rebuilt from the count in the state, not from the arguments.
void BattleMonster::AnimateTokens(int32_t from, int32_t to, int32_t needed) {
    Bar.Ability->Animate(from, to, needed, to >= needed);
    ExplainAbilities();
}

void BattleMonster::AnimateComboTokens(int32_t from, int32_t to, int32_t needed) {
    Bar.Combo->Animate(from, to, needed, to >= needed);
    ExplainAbilities();
}

void BattleMonster::ExplainAbilities() {
    auto* unit = battle ? battle->Rules().GetMonster(id) : nullptr;
    if (!unit) return;
    auto explain = [](AbilityCharge& badge, const Engine::AbilityData* ability, int32_t level, int32_t missing) {
        if (!ability) return;
        // Reuses the button from an earlier call, as this runs again after each change of tokens.
        auto& button = badge.Owner().GetOrAdd<InfoButton>();
        button.InfoId = Engine::InfoDataId("Ability.Description");
        // A monster can hold more tokens than it needs: 5 needed and 7 held gives -2, which is
        // told as 0 missing.
        ExplainAbility(button, *ability, level, std::max(missing, 0));
    };
    auto state = battle->Rules().State();
    auto& kind = battle->Rules().GetMonsterData(id);
    int32_t needed = unit->GetPvPAbilityTokenRequirement(), neededForCombo = battle->Rules().GetMonsterComboTokenRequirement(id);
    explain(Bar.Ability, unit->GetPvPAbilityData(), kind.PvpAbilityLevel, needed - state.GetMonsterTokenCount(id));
    explain(Bar.Combo, unit->GetPvPComboAbilityData(), kind.PvpComboAbilityLevel, neededForCombo - state.GetMonsterComboTokenCount(id));
}

void BattleMonster::RefreshMonsterStatusIcons() {
    if (!battle) return;
    auto state = battle->Rules().State();
    auto statuses = state.GetActorStatus(id);
    // The shield icon follows the shield points: 1 or more adds the flag to this local value,
    // whatever the status in the state says.
    if (state.GetMonsterShield(id) >= 1) statuses |= ActorStatus::Shielded;
    Bar.Statuses->Show(battle->Rules(), id, statuses);
}

void BattleMonster::RefreshStatusProgression() {
    if (battle) Bar.Statuses->Refresh(battle->Rules(), id);
}

// --- its movements --------------------------------------------------------------------------------------------------------

void BattleMonster::Dodge() {
    if (View.Clips->Playing("Dodge")) return;                               // it is already out of the way
    View.Dodge.Go();
    if (battle) battle->Hub().EffectHandler->InstantiateAbilityHitEffect(Owner(), "Dodge");
}

void BattleMonster::PrepareAttack() {
    if (battle) battle->Hub().EffectHandler->InstantiateEffect(Owner(), Effect::HitEffect, "Slash");
}

void BattleMonster::Cast() { View.Cast.Go(); }

// An empty text only lowers the flag on the bar's animator. The last words stay in the label
// instead of being blanked at once.
void BattleMonster::ShowAction(const std::string& what) {
    Bar.Health->Owner().GetOrAdd<Platform::Animator>().SetBool("AttackingText", !what.empty());
    if (!what.empty()) Bar.Action->SetText(what);
}

void BattleMonster::SetBarShown(bool value) {
    if (Bar) Bar.Root().SetShown(value);
}

// The callback is stored before the clip starts, because the clip itself calls TriggerDeath.
// Whoever waits for the result waits for the whole clip, so the callback comes earlier than that.
Yielded BattleMonster::Die(bool isGreat, Action whenItFalls) {
    falls = std::move(whenItFalls);
    return isGreat ? View.BossDie.Play() : View.Die.Play();
}

void BattleMonster::Quake(float seconds) {
    if (battle) battle->Dungeon->Shake(seconds, 0.2f);
}

void BattleMonster::TriggerDeath() {
    SetBarShown(false);
    // The callback is taken out before it is called, so a second event from the clip finds nothing
    // to call, and a callback that starts Die again doesn't lose the new one.
    if (auto call = std::exchange(falls, nullptr)) call();
}

}
