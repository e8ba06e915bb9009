#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// A window over the battle; the rules wait for the player anyway.
class PauseMenu : public BattlePart {
public:
    explicit PauseMenu(BattleClient& battle);
    ~PauseMenu() override;

    void Show();
};

}
