#pragma once

#include "client/battle/ability_charge.h"
#include "client/battle/status_row.h"
#include "client/ui/widgets/rolling_number.h"
#include "platform/scene/signal.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

struct BattleHeroView : Platform::ViewOf<BattleHeroView> {
    static inline const Platform::Strings Of{"Heroes/UILayouts/BattleHeroUILayoutPrefab"};
    Platform::Link<Platform::Animator> Clips{*this, ""};                    // its values: "HasMana", "NotActive", "Boosted", "ElementBoost", "SkillReady"
    Platform::Link<Platform::Button> Button{*this, ""};
    Platform::Link<Platform::Image> Portrait{*this, "HeroPortrait"}, Element{*this, "Power/Element"};
    Platform::Link<RollingNumber> Strength{*this, "Strength"};
    Platform::Link<Platform::Text> Multiplier{*this, "MultiplierText"};
    Platform::Links<Platform::Object> States{*this, "States/*"};
    Platform::Link<Platform::Object> Abilities{*this, "Abilities"}, AreaAttack{*this, "AreaAttack"};
    Platform::Link<AbilityCharge> Ability{*this, "Ability1"}, Combo{*this, "Ability2"};
    Platform::Link<StatusRow> Statuses{*this, "StatusIcons"};
    Platform::Link<Platform::Object> Stronger{*this, "Stronger"}, Weaker{*this, "Weaker"};             // than the monster in focus
    Platform::Cue ManaBounce{*this, "ManaBounce"}, PositiveBounce{*this, "PositiveBounce"};
    Platform::Cue Melee{*this, "Melee"}, TakeDamage{*this, "TakeDamage"};
};

// A hero's card. It knows no menu and no event: others tell it what to do.
class BattleHero : public Platform::Component {
public:
    BattleHeroView View;
    Platform::Signal<> Touched;
    void Init(BattleClient& battle, const Engine::BattleHeroId& hero);
    const Engine::BattleHeroId& Id() const { return id; }

    void SetActivated(bool value);                                          // powered by the hand
    void SetNonActive(bool value);                                          // left out of it
    bool HasBeenActivated = false;                                          // in this hand
    void SetElementBoost() { View.Clips->SetBool("ElementBoost", true); }   // combo glow
    void SetStrengthMultiplier(int32_t hundredths);                         // 135 shows "x 1.4"
    Platform::Running GatherStrength(int32_t strength, int32_t steps = 1);  // the number rolls up, by one of so many steps

    void Refresh();                                                         // all that its card tells, from the state
    void ActivateAreaAttack();
    void MeleeAttack();                                                     // then it has spent its strength
    void Damage() { View.TakeDamage.Go(); }

    void RefreshTokens(int32_t count);                                      // at once
    void RefreshComboTokens(int32_t count);
    void ResetTokens();
    void AnimateTokens(int32_t from, int32_t to);                           // with a flash
    void AnimateComboTokens(int32_t from, int32_t to);
    void SetAbilityIcons();
    void RefreshAbilityInfo(bool allowReady);                               // the ready look
    void RefreshAbilityBuffIndicator(int32_t boost) { View.Ability->SetBoost(boost); }
    void RefreshComboAbilityBuffIndicator(int32_t boost) { View.Combo->SetBoost(boost); }
    void ResetAbilityBuffIndicators();
    void RefreshStatuses(Engine::ActorStatus statuses);

    void RefreshEffectiveness(const Engine::BattleMonsterId& monster);      // empty: no mark
    void HideDecorations() { SetDecorated(false); }                         // abilities, status icons, area mark, effects
    void ShowDecorations() { SetDecorated(true); }
private:
    const Engine::BattleHero* Unit() const;                                 // null for the stand-in
    void RefreshStrength();
    void SetDecorated(bool value);
    Routine Striking();
    BattleClient* battle = nullptr;
    Engine::BattleHeroId id;
};

}
