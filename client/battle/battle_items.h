#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// The row of items, and the question to which hero.
class BattleItems : public BattlePart {
public:
    explicit BattleItems(BattleClient& battle);
    ~BattleItems() override;

    void Show();
    void Hide();
    void HideUseMenu();
    void DecreaseStackCount(const Engine::ItemDataId& item);                // after its use
    bool TryUseItem(const Engine::BattleHeroId& hero);                      // true: the touch was for the chosen item
};

// An item's button; whoever makes it sets the id.
class BattleItem : public Platform::Component {
public:
    Engine::ItemDataId Id;
};

}
