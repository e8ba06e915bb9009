#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// A hero's abilities.
class AbilityMenu : public BattlePart {
public:
    explicit AbilityMenu(BattleClient& battle);
    ~AbilityMenu() override;

    void Toggle(const Engine::BattleHeroId& hero);
    void Hide();
    void EnableSkillUi();                                                   // it may be opened
    void DisableSkillUi();                                                  // and hides it
};

}
