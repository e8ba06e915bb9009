/*
 * Goes through the workshop as a player does, making potions and scrolls available and crafting,
 * tuning, keeping and dismantling runes. Touch taps something and lets time run, so that screens
 * and results can follow; the checks then compare texts on the screen with the player's data in
 * the engine. A rune that is in the works has a crafting state there until it is accepted, and
 * many checks go by that state. Where a test depends on chance or cost, it changes the
 * configuration first.
 */
#include "client/screens/runes/rune_element.h"
#include "engine/config/rune_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

struct WorkshopTest : PlayedBattle {
    WorkshopTest() : PlayedBattle("champion") {}
    // Starts from a screen that shows TinkererButton, so an open workshop has to be closed before
    // this is called again.
    void Open(const std::string& tab) {
        Touch("TinkererButton");
        Touch("Tinkerer/TabManager/" + tab);
    }
    // The default leaves time for a screen to open. Tests pass their own time where it matters
    // whether a result has already come.
    void Touch(std::string_view name, double seconds = 0.6) {
        Stage.Tap(name);
        Stage.Run(seconds);
    }
    // The elements of the list can't be told apart by name, so the wanted one gets a name of its
    // own for the length of the tap.
    void TouchRune(const RuneId& id) {                                      // in the list of runes
        for (auto& rune : Stage.At("RunesInventory/InventoryList").AllInChildren<Qor::Client::RuneElement>())
            if (rune->Id == id) {
                rune->Owner().Name = "Touched";
                Touch("Touched");
                // Given back at once, or the next call could find this element under the name it
                // gives to another.
                rune->Owner().Name = "Rune";
                return;
            }
        FAIL() << id.StringValue() << " is not in the list";
    }
    std::string TextOf(std::string_view name) { return Stage.At(name).Get<Qor::Platform::Text>()->GetText(); }
};

TEST_F(WorkshopTest, APotionIsListedThoughOneOfItsMaterialsIsUnknown) {
    Begin();
    // Replaces every requirement of every item before the tab is opened, so the list is built with
    // ids that the configuration doesn't know.
    for (auto& [id, item] : Game.Configs().items) std::ranges::fill(item.MaterialRequirements, ItemDataId("of tomorrow"));
    Open("Potions");
    EXPECT_TRUE(CanTap("PotionsList/CraftButton"));
}

TEST_F(WorkshopTest, AScrollIsMadeOfOthers) {
    Begin();
    Open("Scrolls");
    // Both counts are taken before the craft: it has to add one royal scroll and use up four skill
    // scrolls of the same element.
    int32_t royal = Game.Player().GetScrollCount(ScrollType::Royal, Elements::Fire),
            skill = Game.Player().GetScrollCount(ScrollType::Skill, Elements::Fire);
    Touch("ScrollsList/CraftButton");
    EXPECT_EQ(Game.Player().GetScrollCount(ScrollType::Royal, Elements::Fire), royal + 1);
    EXPECT_EQ(Game.Player().GetScrollCount(ScrollType::Skill, Elements::Fire), skill - 4);
    EXPECT_EQ(TextOf("CraftResult/Rarity"), "Epic");
    Touch("CraftResult/Dismiss");
    EXPECT_TRUE(CanTap("ScrollsList/CraftButton"));
}

// Whatever the tries bring: the rune stays in the works until the player keeps it, also when he leaves the workshop meanwhile.
TEST_F(WorkshopTest, ARuneIsMadeTunedAndKept) {
    Begin();
    Open("Runes");
    EXPECT_FALSE(CanTap("CraftRuneButton")) << "no set is chosen";
    Touch("RunesTab/RuneSetList/SetName");
    size_t owned = Game.Player().Runes().size();
    Touch("CraftRuneButton", 1);
    ASSERT_EQ(Game.Player().Runes().size(), owned + 1);
    // The new rune is the last one in the collection. Its id is kept to find the same rune again
    // after the workshop was closed.
    auto rune = Game.Player().Runes().back()->Id();

    int32_t gems = Game.Player().Gems();
    // With no chance in any quality each try fails, so the card to wait for is known.
    for (auto& [quality, data] : Game.Configs().runeQualityGlobals) data.TuneChance = 0;
    Touch("TuneButton", 0.5);
    Touch("TuneButton", 0.5);                                               // too early: the first result is still to come
    EXPECT_EQ(Game.Player().GetRuneCraftingState(rune)->TimesTuned, 1);
    // Only the first touch was taken: one try is counted and 10 gems are paid once.
    EXPECT_EQ(Game.Player().Gems(), gems - 10);
    EXPECT_TRUE(Stage.RunUntil([&] { return Stage.At("TuneCard/Failed").Pose->Alpha > 0; }, 3));
    Stage.Run(4);
    EXPECT_EQ(TextOf("TuneLimit"), "1/10");
    // The first tap makes the second try; the other one must not make a third, so the card goes
    // from 1/10 to 2/10 and no further.
    Stage.TapTwice("TuneButton", 2.1);                                      // the second one as soon as the result is there
    Stage.Run(0.5);
    EXPECT_EQ(TextOf("TuneLimit"), "2/10");
    EXPECT_EQ(Game.Player().GetRuneCraftingState(rune)->TimesTuned, 2) << "The next one costs more, and nobody can have read that yet.";

    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Tinkerer));
    Open("Runes");
    Touch("RunesTab/InventoryButton");
    // The rune is in the list although it is not yet kept, and touching it brings back the card on
    // which it can be accepted.
    TouchRune(rune);
    Touch("TuneCard/AcceptButton");
    EXPECT_FALSE(Game.Player().GetRuneCraftingState(rune));
    EXPECT_FALSE(CanTap("TuneCard/AcceptButton"));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(WorkshopTest, RunesLeftInTheWorksAreShownOneAfterTheOther) {
    Begin();
    std::vector runes{RuneId("rune1"), RuneId("rune4")};
    // The states are put into the player's data first, because the event names only the ids and
    // the cards show what is stored for them.
    for (auto& rune : runes) Game.Player().AddRuneCraftingState(rune);
    RuneTuningInProgressEvent event;
    event.RuneIds = runes;
    Hub->Handle(event);
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("TuneButton"); }, 5));
    Touch("TuneButton", 1);
    // Accepts the first rune 1 s after its try, while the result is still on its way. That result
    // must not land on the card of the second rune, which is why its count is read 4 s later.
    Touch("TuneCard/AcceptButton", 0.5);                                             // before its result is seen
    EXPECT_FALSE(Game.Player().GetRuneCraftingState(runes[0]));
    Stage.Run(4);
    EXPECT_EQ(TextOf("TuneLimit"), "0/10") << "The next rune's card stays as it is.";
    Touch("TuneCard/AcceptButton");
    EXPECT_FALSE(Game.Player().GetRuneCraftingState(runes[1]));
    EXPECT_NE(TextOf("KeeperPanel/SpeechBubble/Text"), "");
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(WorkshopTest, WhoLeavesARuneInTheWorksIsNotCalledBackForTheNext) {
    Begin();
    RuneTuningInProgressEvent event;
    event.RuneIds = {RuneId("rune1"), RuneId("rune4")};
    for (auto& rune : event.RuneIds) Game.Player().AddRuneCraftingState(rune);
    Hub->Handle(event);
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("TuneButton"); }, 5));
    Stage.PressBack();
    // Long enough for a card of the second rune to open the workshop again, if leaving didn't end
    // the sequence.
    Stage.Run(2);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Tinkerer));
}

TEST_F(WorkshopTest, TheBackKeyEndsThePickingOfRunesBeforeItLeavesThem) {
    Begin();
    Open("Runes");
    Touch("RunesTab/InventoryButton");
    Touch("RunesInventory/PickButton");
    // The first press only leaves the picking: the list is still open and offers PickButton again.
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_TRUE(CanTap("RunesInventory/PickButton"));
}

TEST_F(WorkshopTest, AnExplanationStaysBesideWhatItExplains) {
    Begin();
    Open("Runes");
    Touch("RunesTab/RuneSetList/SetName");
    Touch("RunesTab/Info");
    Touch("Resources/Resource1");                                           // closes the one above
    // Over 200 units away from the first button in Y, so the explanation seen now belongs to the
    // resource and has not stayed in the old place.
    EXPECT_LT(Stage.At("InfoPopup").Position().Y, Stage.At("RunesTab/Info").Position().Y - 200);
}

TEST_F(WorkshopTest, MillionsOfShardsLeaveRoomForWhatARuneTakes) {
    Begin();
    // Makes the price long as well, since it needs room beside the amount that the player owns.
    for (auto& cost : Game.Configs().runeGlobals->LowCraftResources) cost = 1000;
    Open("Runes");
    Touch("RunesTab/RuneSetList/SetName");
    // The gifts add up, so the second round shows an amount of about 98 million.
    for (int32_t more : {80'000, 98'000'000}) {
        Game.Player().GiveRuneShards(RuneShardType::Rune, more, {});
        Touch("LowCraftButton");
        // Text that was cut for lack of room ends in an ellipsis, so no piece of the line may end
        // in one.
        for (auto& run : Stage.At("Resources/Resource1/Amount").Get<Qor::Platform::Text>()->Block().Runs) EXPECT_THAT(run.Text, Not(EndsWith("…")));
    }
}

// Each time something that costs more appears below the finger.
TEST_F(WorkshopTest, ADoubleTapPressesOnlyWhatWasMeant) {
    Begin();
    // The second tap goes to the same name's place after the given time. The second that follows
    // lets a wrongly taken tap show its effect before anything is checked.
    auto touchTwice = [this](std::string_view name, double secondsApart = 0.25) {
        Stage.TapTwice(name, secondsApart);
        Stage.Run(1);
    };
    Open("Runes");
    Touch("RunesTab/RuneSetList/SetName");
    touchTwice("CraftRuneButton");
    // Counted after the double tap on crafting, as the basis for the next one: accepting must not
    // craft again with its second tap.
    size_t owned = Game.Player().Runes().size();
    EXPECT_TRUE(Game.Player().GetRuneCraftingState(Game.Player().Runes().back()->Id())) << "It is not yet kept.";
    touchTwice("TuneCard/AcceptButton", 0.6);
    EXPECT_EQ(Game.Player().Runes().size(), owned) << "No second one is made.";
    Touch("RunesTab/InventoryButton");
    touchTwice("RunesInventory/PickButton");
    // The list is still in picking mode, so the second tap has not pressed the button to cancel.
    EXPECT_TRUE(CanTap("RunesInventory/CancelButton"));
    Touch("RunesInventory/CancelButton");
    TouchRune(RuneId("rune6"));
    int32_t gold = Game.Player().Gold();
    // The first tap leads on to the upgrade. Unchanged gold shows that the second one has not paid
    // for a try.
    touchTwice("RuneCard/UpgradeButton", 0.6);
    EXPECT_EQ(Game.Player().Gold(), gold) << "No level is tried.";
    Stage.PressBack();
    Stage.Run(0.5);
    Stage.PressBack();
    Stage.Run(0.5);
    touchTwice("RunesInventory/InventoryBG");
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Tinkerer)) << "Its own button to close lies below that of the list.";
}

TEST_F(WorkshopTest, RunesArePickedAndTakenApartTogether) {
    Begin();
    Open("Runes");
    Touch("RunesTab/InventoryButton");
    Touch("RunesInventory/PickButton");
    // Touching a picked rune again lets it go, so rune8 and rune4 remain and the count reads 2.
    for (auto id : {"rune1", "rune8", "rune1", "rune4"}) TouchRune(RuneId(id));        // the first one is left out again
    EXPECT_EQ(TextOf("RunesInventory/RuneCount"), "2");
    Touch("RunesInventory/DismantleButton");
    // Dismantling asks first, and the question may take a moment to appear.
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("YesButton"); }, 3));
    Touch("YesButton");
    EXPECT_TRUE(Game.Player().GetCollectedRune(RuneId("rune1")));
    // Fails if either of the two is still there; rune1, which was let go, has to survive.
    EXPECT_FALSE(Game.Player().GetCollectedRune(RuneId("rune4")) || Game.Player().GetCollectedRune(RuneId("rune8")));
}
