#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// What a stand with the present hand would take from a monster, before and after its defence.
class DamagePreview : public BattlePart {
public:
    explicit DamagePreview(BattleClient& battle);
    ~DamagePreview() override;

    // empty: the likely target
    void Show(std::shared_ptr<const Engine::BattleState> state, const Engine::BattleMonsterId& monster);
    void Reset();
    void Reset(const Engine::BattleMonsterId& monster);
private:
    enum Part { Remains, Loss, Held };                                      // of a health bar, over its fill
    struct Damage {
        int32_t Total = 0, Passed = 0;                                      // the second one is what defence lets through
        int32_t PvpShield = 0, Shield = 0;                                  // what is left of them
    };
    Engine::BattleMonsterId LikelyTarget(const Engine::BattleState& state) const;
    Damage Predict(const Engine::BattleState& state, const Engine::BattleMonsterId& monster) const;
    void AddBlow(const Engine::BattleState& state, const Engine::BattleHeroId& hero, const Engine::BattleMonster& target, Damage& damage) const;
    void Show(const Engine::BattleState& state, const Engine::BattleMonsterId& monster, const Damage& damage) const;
};

}
