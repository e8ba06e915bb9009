#pragma once

#include "client/battle/battle_client.h"
#include "core/ordered_map.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

struct ItemFieldView : Platform::ViewOf<ItemFieldView> {
    static inline const Platform::Strings Of{"Battle/Items"};
    Platform::Link<Platform::Animator> Clips{*this, ""};                    // its values: "Shown", and "Open" while the items are out
    Platform::Link<Platform::Button> Bag{*this, "ItemButton"};
    Platform::Links<Platform::Object> Slots{*this, "ItemSlots/Slot0*"};
};

struct ItemUseView : Platform::ViewOf<ItemUseView> {
    static inline const Platform::Strings Of{"Battle/ItemUseMenu"};
    Platform::Link<Platform::Text> Name{*this, "ItemName"}, Description{*this, "Description"};
    Platform::Link<Platform::Object> Single{*this, "SingleButtons"}, Area{*this, "AreaButtons"};
    Platform::Link<Platform::Button> CancelSingle{*this, "SingleButtons/CancelButton"}, CancelArea{*this, "AreaButtons/CancelButton"};
    Platform::Link<Platform::Button> Use{*this, "UseButton"};
    Platform::Cue Hide{*this, "Hide"};
};

// The bag with the party's items. One that was touched asks for a hero, or helps all of them.
class BattleItems : public BattlePart {
public:
    explicit BattleItems(BattleClient& battle);
    ~BattleItems() override;

    void Show();                                                            // before the cards are dealt; an empty bag stays away
    void Hide();
    void Fold();                                                            // the items go back into the bag
    void Toggle();                                                          // out, or back again
    void HideUseMenu();
    void RefreshItems();                                                    // their numbers
    void RefreshStackCount(const Engine::ItemDataId& item);
    void DecreaseStackCount(const Engine::ItemDataId& item);                // after its use
    bool TryUseItem(const Engine::BattleHeroId& hero);                      // true: the touch was for the chosen item
private:
    void Fill();
    void Unfold();
    void Choose(const Engine::ItemDataId& item);
    void Mark();
    void UseForAll();
    void Use(const Engine::BattleHeroId& hero);
    void Refuse(Engine::ItemUseProhibitedReason reason, Engine::ActorStatus missing);
    Routine Closing();

    ItemFieldView field;
    ItemUseView menu;
    OrderedMap<Engine::ItemDataId, Platform::Ref<Platform::Object>> buttons;
    Engine::ItemDataId chosen;                                              // the menu is open for it
};

}
