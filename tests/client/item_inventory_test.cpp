/*
 * Plays the way into a dungeon up to the reinforcements screen and changes the three item slots
 * there by touch alone. Each step goes through the stage, which taps a named element and then runs
 * for a while, and the result is read from the player as one string. The steps build on each
 * other, so a slot keeps what the step before has left in it.
 */
#include "client/screens/runes/inventory_list.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace testing;

// On the way into a dungeon.
struct ItemInventoryTest : PlayedBattle {
    ItemInventoryTest() : PlayedBattle("champion") {}
    void Touch(std::string_view name, double seconds = 0.6) {
        Stage.Tap(name);
        Stage.Run(seconds);
    }
    void TouchItem(const char* item) {                                      // in the list
        // Rows share the name "Row", so the wanted one is renamed for the tap to find it and gets
        // its old name back afterwards.
        auto& row = *Stage.At("ItemInventory/Items").Get<Client::InventoryList>()->TryGetItemElement(ItemDataId(item))->instance;
        row.Name = "Touched";
        Touch("Touched", 0.2);
        row.Name = "Row";
    }
    // Writes id and count of each slot with a blank behind it; an empty slot has no id and shows
    // as "0 ", as in "HealLarge3 Rage1 0 ".
    std::string Slots() const {
        std::string text;
        auto& player = Game.Player();
        for (size_t i = 0; i < Player::ItemSlots; i++) text += Format("{0}{1} ", player.EquippedItems()[i], player.EquippedItemCounts()[i]);
        return text;
    }
};

TEST_F(ItemInventoryTest, ItemsGoIntoTheSlotsAndOutAgain) {
    Begin();
    Touch("StoryButton", 3);
    Touch("area1");
    Touch("Map/DungeonSelector/DungeonListItem");
    Touch("Map/DungeonSelector/GoButton", 2);
    ASSERT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Reinforcements);
    EXPECT_EQ(Slots(), "HealLarge2 EnergySmall3 0 ") << "Free slots fill themselves.";
    // Given after the slots have filled themselves, so Rage lies in the list and in no slot.
    Game.Player().GiveItem(ItemDataId("Rage"), 1, {});

    Touch("ItemsUI/EquipSlot1");                                            // opens the panel for this slot
    Touch("ItemInventory/EquipSlot1");                                      // there it is emptied
    EXPECT_EQ(Slots(), "0 EnergySmall3 0 ");
    TouchItem("HealLarge");
    TouchItem("HealLarge");
    EXPECT_EQ(Slots(), "HealLarge3 EnergySmall3 0 ") << "three at most";
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Stage.At("ItemInventory").Active());
    EXPECT_EQ(Game.Metagame().InventoryEngine->GetUnviewedItemCount(), 0);

    Touch("ItemsUI/EquipSlot2");
    TouchItem("Rage");                                                      // takes the place of what was there
    EXPECT_EQ(Slots(), "HealLarge3 Rage1 0 ");
    EXPECT_EQ(Stage.At("ItemInventory/EquipSlot2/ItemCount").Get<Platform::Text>()->GetText(), "1/3");
    Touch("ItemInventory/CloseButton");
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Reinforcements);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}
