#pragma once

#include "client/battle/ability_charge.h"
#include "client/battle/shield_bar.h"
#include "client/battle/status_row.h"
#include "client/ui/widgets/progress_bar.h"
#include "platform/scene/signal.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

// A monster is aimed at as soon as a finger touches it.
class BattleMonsterTouchArea : public Platform::Button {
public:
    Platform::Signal<> PointerDown;
    void OnPointerDown(Platform::PointerEvent& event) override;
};

struct MonsterView : Platform::ViewOf<MonsterView> {
    static inline const Platform::Strings Of{"Heroes/UILayouts/BattleMonsterLargeUILayoutPrefab"};
    Platform::Link<Platform::Animator> Clips{*this, ""};
    Platform::Link<Platform::Object> Portrait{*this, "HeroPortrait"}, Effects{*this, "Effects"};
    Platform::Link<BattleMonsterTouchArea> TouchArea{*this, "TouchArea"};
    Platform::Link<Platform::Image> Charge{*this, "Charge"};
    Platform::Cue Appear{*this, "Appear"}, MyTurn{*this, "MyTurn"}, Attack{*this, "Attack"}, Cast{*this, "SpellAttack"};
    Platform::Cue TakeDamage{*this, "TakeDamage"}, Dodge{*this, "Dodge"};
    Platform::Cue Die{*this, "Die", "BattleMonster.TriggerDeath"}, BossDie{*this, "BossDie", "BattleMonster.TriggerDeath"};
};

struct HealthBarView : Platform::ViewOf<HealthBarView> {
    static inline const Platform::Strings Of{"Heroes/UILayouts/HealthBar", "Heroes/UILayouts/PvPHealthBar", "Heroes/UILayouts/BossHealthBar",
                                             "Heroes/UILayouts/GuildBossHealthBar"};
    Platform::Link<ProgressBar> Health{*this, ""};
    Platform::Link<Platform::Image> Element{*this, "Element/Icon"};
    Platform::Link<Platform::Animator> Turns{*this, "Turns"};               // its value "Turns"
    Platform::Link<Platform::Text> TurnsUntilAttack{*this, "TurnsUntilAttack"};
    Platform::Link<Platform::Image> AttackType{*this, "AttackType"};
    Platform::Link<Platform::Text> Action{*this, "AttackingText"};
    Platform::Link<Platform::Object> SpellReady{*this, "SpellReady"};
    Platform::Link<Platform::Animator> Defence{*this, "DefenceBar"};        // "Show", "Hide", "Trigger"
    Platform::Link<ShieldBar> Shield{*this, "ShieldBar"}, PvpShield{*this, "PVPShieldBar"};
    Platform::Link<StatusRow> Statuses{*this, "StatusIcons"};
    Platform::Link<Platform::Object> Abilities{*this, "Abilities"};
    Platform::Link<AbilityCharge> Ability{*this, "Ability1"}, Combo{*this, "Ability2"};
    Platform::Cue ElementsChanged{*this, "ElementsChanged"};
};

// A monster's figure. It knows no menu and no event: others tell it what to do.
class BattleMonster : public Platform::Component {
public:
    MonsterView View;
    HealthBarView Bar;
    Platform::Signal<> Touched;
    void Init(BattleClient& battle, const Engine::BattleMonsterId& monster);
    const Engine::BattleMonsterId& Id() const { return id; }
    void Appear();                                                          // made hidden

    void Refresh();                                                         // all that its health bar tells, from the state
    void RefreshHealth(int32_t health);
    void RefreshTurnsUntilAttack(int32_t turns, int32_t previous);
    void RefreshElements(Engine::Elements elements, bool effect = false);
    void RefreshShield();                                                   // from the state
    void HideShieldPreview();
    ProgressBar& Health() { return Bar.Health; }                            // parts of the health bar
    ShieldBar& Shield() { return Bar.Shield; }
    ShieldBar& PvpShield() { return Bar.PvpShield; }
    Platform::Animator& DefenceBar() { return Bar.Defence; }

    void RefreshTokens();                                                   // from the state; only opponents in PvP gather some
    void SetTokens(int32_t count, int32_t needed) { Bar.Ability->Set(count, needed, count >= needed); }
    void SetComboTokens(int32_t count, int32_t needed) { Bar.Combo->Set(count, needed, count >= needed); }
    void AnimateTokens(int32_t from, int32_t to, int32_t needed);
    void AnimateComboTokens(int32_t from, int32_t to, int32_t needed);
    void SetAttackType(Engine::AttackType type) { Bar.AttackType->Sprite = NameOf(type); }
    void RefreshAbilityBuffIndicator(int32_t boost) { Bar.Ability->SetBoost(boost); }
    void RefreshComboAbilityBuffIndicator(int32_t boost) { Bar.Combo->SetBoost(boost); }
    void RefreshMonsterStatusIcons();                                       // from the state
    void RefreshStatusProgression();
    void RefreshWillDoAbilityOnNextTurn(bool will) { Bar.SpellReady->SetActive(will); }

    void ShowTurn() { View.MyTurn.Go(); }
    void ShowAction(const std::string& what);                               // over its health bar; "" ends it
    void SetBarShown(bool value);
    void Dodge();
    void Damage() { View.TakeDamage.Go(); }
    void Attack() { View.Attack.Go(); }
    void PrepareAttack();                                                   // called by that clip as the figure winds up
    void Cast();                                                            // gathers light of its element
    // ends with its clip; in the middle of it calls once, when the loot drops
    Yielded Die(bool isGreat, Action whenItFalls);
    void TriggerDeath();                                                    // called by that clip,
    void Quake(float seconds);                                              // like the ground below the great ones
private:
    void ExplainAbilities();                                                // to whoever touches their badges
    BattleClient* battle = nullptr;
    Engine::BattleMonsterId id;
    int32_t maxHealth = 1;
    std::function<void()> falls;
};

}
