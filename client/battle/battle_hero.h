#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "platform/content/animator.h"
#include "platform/scene/component.h"
#include "platform/scene/geometry.h"
#include "platform/scene/routines.h"
#include "platform/scene/signal.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

struct BattleHeroView : Platform::View {
    static inline const Platform::Strings Of{"Heroes/UILayouts/BattleHeroUILayoutPrefab"};
    Platform::Link<Platform::Animator> Clips{*this, ""};                    // its values: "HasMana", "NotActive", "Boosted"
    Platform::Link<Platform::Button> Button{*this, ""};
    Platform::Link<Platform::Image> Portrait{*this, "HeroPortrait"}, Element{*this, "Power/Element"};
    Platform::Link<Platform::Text> Strength{*this, "Strength"}, Multiplier{*this, "MultiplierText"};
    Platform::Links<Platform::Object> States{*this, "States/*"};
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
    void SetElementBoost();                                                 // combo glow
    void SetStrengthMultiplier(int32_t hundredths);                         // 135 shows "x 1.4"
    Platform::Running GatherStrength(int32_t strength);                     // the number rolls up

    void ActivateAreaAttack();
    Platform::Running MeleeAttack(Platform::Vec3 target, bool dodged);
    void Damage();

    void RefreshTokens(int32_t count);                                      // at once
    void RefreshComboTokens(int32_t count);
    void ResetTokens();
    void AnimateTokens(int32_t from, int32_t to);                           // with the flash at the end
    void AnimateComboTokens(int32_t from, int32_t to);
    void SetAbilityIcons();
    void RefreshAbilityInfo(bool allowReady);                               // the ready look
    void RefreshAbilityBuffIndicator(int32_t boost);
    void RefreshComboAbilityBuffIndicator(int32_t boost);
    void ResetAbilityBuffIndicators();

    void RefreshEffectiveness(const Engine::BattleMonsterId& monster);
    void HideDecorations();                                                 // abilities, status icons, particles, area mark, effects
    void ShowDecorations();
    Platform::Vec3 SpeechBubbleMount(std::string_view bubble) const;        // where a bubble points
private:
    Routine Striking();
    BattleClient* battle = nullptr;
    Engine::BattleHeroId id;
};

}
