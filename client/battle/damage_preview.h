#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// What a stand would do.
class DamagePreview : public BattlePart {
public:
    explicit DamagePreview(BattleClient& battle);
    ~DamagePreview() override;

    // empty: the likely target
    void Show(std::shared_ptr<const Engine::BattleState> state, const Engine::BattleMonsterId& monster);
    void Reset();
    void Reset(const Engine::BattleMonsterId& monster);
};

}
