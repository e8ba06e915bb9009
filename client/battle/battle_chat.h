#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// The guild chat over a battle.
class BattleChat : public BattlePart {
public:
    explicit BattleChat(BattleClient& battle);
    ~BattleChat() override;

    bool IsOpen() const;
    void RefreshFeed();
    void Toggle();
};

}
