#pragma once

#include "client/fwd.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "platform/scene/component.h"
#include "platform/scene/routines.h"
#include "platform/scene/signal.h"

namespace Qor::Client {

// A monster's figure. It knows no menu and no event: others tell it what to do.
class BattleMonster : public Platform::Component {
public:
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
    Engine::BattleMonsterId id;
};

}
