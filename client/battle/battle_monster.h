#pragma once

#include "client/fwd.h"
#include "client/ui/widgets/progress_bar.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "platform/content/animator.h"
#include "platform/scene/component.h"
#include "platform/scene/routines.h"
#include "platform/scene/signal.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

struct MonsterView : Platform::View {
    static inline const Platform::Strings Of{"Heroes/UILayouts/BattleMonsterLargeUILayoutPrefab"};
    Platform::Link<Platform::Object> Portrait{*this, "HeroPortrait"}, Effects{*this, "Effects"};
    Platform::Link<Platform::Button> TouchArea{*this, "TouchArea"};
    Platform::Cue Appear{*this, "Appear"}, Attack{*this, "Attack"}, TakeDamage{*this, "TakeDamage"}, Dodge{*this, "Dodge"};
    Platform::Cue Die{*this, "Die", "BattleMonster.TriggerDeath"}, BossDie{*this, "BossDie", "BattleMonster.TriggerDeath"};
};

struct HealthBarView : Platform::View {
    static inline const Platform::Strings Of{"Heroes/UILayouts/HealthBar", "Heroes/UILayouts/BossHealthBar"};
    Platform::Link<ProgressBar> Health{*this, ""};
    Platform::Links<Platform::Object> Elements{*this, "Element/*"};
    Platform::Link<Platform::Animator> Turns{*this, "Turns"};               // its value "Turns"
    Platform::Link<Platform::Text> TurnsUntilAttack{*this, "TurnsUntilAttack"};
};

// A monster's figure. It knows no menu and no event: others tell it what to do.
class BattleMonster : public Platform::Component {
public:
    MonsterView View;
    HealthBarView Bar;
    Platform::Signal<> Touched;
    // also whether it is a boss or the guild boss
    void Init(BattleClient& battle, const Engine::BattleMonsterId& monster);
    const Engine::BattleMonsterId& Id() const { return id; }
    void Appear();                                                          // made hidden

    void RefreshHealth(int32_t health);
    void RefreshTurnsUntilAttack(int32_t turns, int32_t previous);
    void RefreshElements(Engine::Elements elements, bool effect = false);
    void RefreshShield(int32_t pvpShield, int32_t maxPvpShield, int32_t shield, int32_t maxShield);
    void HideShieldPreview();
    ProgressBar& Health();                                                  // parts of the health bar
    ShieldBar& Shield();
    ShieldBar& PvpShield();
    Platform::Animator& DefenceBar();

    void SetTokensVisible(bool visible);                                    // at once
    void SetTokens(int32_t count, int32_t needed);
    void SetComboTokens(int32_t count, int32_t needed);
    void AnimateTokens(int32_t from, int32_t to, int32_t needed);
    void AnimateComboTokens(int32_t from, int32_t to, int32_t needed);
    void SetAttackType(Engine::AttackType type);
    void SetPvpAbilityIcons(const Engine::AbilityDataId& ability, const Engine::AbilityDataId& combo);
    void RefreshAbilityBuffIndicator(int32_t boost);
    void RefreshComboAbilityBuffIndicator(int32_t boost);
    void RefreshMonsterStatusIcons();                                       // from the state
    void RefreshStatusProgression();
    void RefreshWillDoAbilityOnNextTurn(bool will);

    void InstantiateChargeEffect();
    void Dodge();
    void Damage();
    void Attack();
    // ends with its clip; in the middle of it calls once, when the loot drops
    Yielded Die(Action whenItFalls);
    void TriggerDeath();                                                    // called by that clip
private:
    BattleClient* battle = nullptr;
    Engine::BattleMonsterId id;
    int32_t maxHealth = 1;
    std::function<void()> falls;
};

}
