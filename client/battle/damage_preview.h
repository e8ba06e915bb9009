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
    void Advise();                                                          // on the buttons: would anybody strike, and what is better
private:
    enum Part { Remains, Loss, Held };                                      // of a health bar, over its fill
    Engine::BattleMonsterId LikelyTarget(const Engine::BattleState& state) const;
    bool fells = false;
};

}
