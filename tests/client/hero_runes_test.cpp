/*
 * Checks the runes tab of a hero: putting a rune on, taking it off, dismantling picked ones, and
 * the card for a rune whose crafting was left unfinished. Each test opens the tab through OpenTab
 * and then works with names on the screen, while RuneOf asks the rules what the hero really wears.
 * Several actions raise a question first, and Answer waits for its button before touching it.
 */
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/content/animator.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

// The champion's first hero wears rune2 and rune3; the others lie in the list.
struct HeroRunesTest : PlayedBattle {
    HeroRunesTest() : PlayedBattle("champion") {}
    void OpenTab() {
        Begin();
        Touch("Navigation/Heroes");
        Touch("PartySlots/Slot1");
        Touch("HeroInfo/TabManager/Runes");
        // The tutorial's message doesn't have to appear; it is closed when it does, since it would
        // lie over the tab.
        if (CanTap("Tutorials/OKButton")) Touch("Tutorials/OKButton");
    }
    void Touch(std::string_view name) {
        Stage.Tap(name);
        Stage.Run(0.6);
    }
    // Slots count from 0 here but from 1 in the names on the screen, so slot 0 is "Slot01". An
    // empty slot gives a null pointer.
    std::shared_ptr<Rune> RuneOf(int32_t slot) { return Game.Metagame().HeroEngine->GetHero(HeroId("h1")).GetRuneInSlot(slot); }
    bool IsPicking() { return Stage.At("HeroInfo/RuneDismantling").Get<Qor::Platform::Animator>()->GetBool("On"); }
    void Answer(std::string_view button) {
        EXPECT_TRUE(Stage.RunUntil([&] { return CanTap(button); }, 3));
        Touch(button);
    }
};

TEST_F(HeroRunesTest, ARuneIsPutOnAndTakenOff) {
    OpenTab();
    // Looks for the first empty slot, so the hero must have one. If slot 0 is free the loop stops
    // at once and "Slot01" is touched.
    int32_t slot = 0;
    while (RuneOf(slot)) slot++;
    Touch(Qor::Format("RuneBase/Slot0{0}", slot + 1));                      // an empty one: the list shows what fits it
    Touch("HeroInfo/RuneList/IconImage");
    Touch("RunePanel/EquipButton");
    Answer("YesButton");
    ASSERT_TRUE(RuneOf(slot));
    EXPECT_TRUE(Stage.RunUntil([&] { return CanTap("RunePanel/UnequipButton"); }, 3)) << "The panel returns when the rune has flown in.";
    Stage.Run(0.3);

    // Read after the rune was put on, so the comparison sees just what taking it off costs.
    int32_t gold = Game.Player().Gold();
    Touch("RunePanel/UnequipButton");
    Answer("YesButton");
    EXPECT_FALSE(RuneOf(slot));
    EXPECT_LT(Game.Player().Gold(), gold);
    Stage.Run(1);
    EXPECT_TRUE(Stage.At(Qor::Format("RuneBase/Slot0{0}/Highlighted", slot + 1)).ActiveSelf()) << "The list still shows what fits it.";
    for (auto window : {"RunePanel", "RuneSetView"}) {                      // the back key leaves one after the other
        EXPECT_TRUE(Stage.At(window).Active());
        Stage.PressBack();
        Stage.Run(0.5);
        EXPECT_FALSE(Stage.At(window).Active());
    }
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
    Touch(Qor::Format("RuneBase/Slot0{0}", slot + 1));
    // The search gives null when nothing is found, so an empty list fails the expectation.
    EXPECT_TRUE(Stage.World.Root.Search("HeroInfo/RuneList/IconImage")) << "What it held is offered again.";
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(HeroRunesTest, ASecondRuneLightsItsSetAndPickedOnesAreTakenApart) {
    OpenTab();
    // Both slots get a rune of the same set, which needs two. After slot 0 the panel counts
    // "(1/2)"; after slot 4 it counts "(2/2)" in the green that marks an active bonus.
    for (int32_t slot : {0, 4}) {
        Touch(Qor::Format("RuneBase/Slot0{0}", slot + 1));
        Touch("HeroInfo/RuneList/IconImage");                               // the rarest first: both are of one set
        Touch("RunePanel/EquipButton");
        Answer("YesButton");
        Stage.Run(2);
        EXPECT_THAT(Stage.At("RunePanel/RuneSetName").Get<Qor::Platform::Text>()->GetText(),
                    HasSubstr(slot == 0 ? "(1/2)" : "#4DFF4D>(2/2)"));
        Stage.PressBack();
        Stage.Run(0.5);
    }
    Touch("RuneBase/Slot04");
    Touch("HeroInfo/PickButton");
    Touch("HeroInfo/RuneList/IconImage");
    Touch("RuneBase/Slot01");                                               // worn: it can't be picked
    Touch("HeroInfo/DismantleButton");
    Answer("NoButton");
    EXPECT_TRUE(IsPicking()) << "The choice stays.";
    // Counted after the "no", which changes nothing. If the worn rune had been picked too, the
    // number would fall by two instead of one.
    size_t owned = Game.Player().Runes().size();
    Touch("HeroInfo/DismantleButton");
    Answer("YesButton");
    EXPECT_EQ(Game.Player().Runes().size(), owned - 1);
    EXPECT_FALSE(IsPicking());
}

TEST_F(HeroRunesTest, ARuneLeftInTheWorksIsKeptBeforeItChanges) {
    OpenTab();
    // Each rune gets such a state, so it doesn't matter which one the list shows first.
    for (auto& rune : Game.Player().Runes()) Game.Player().AddRuneCraftingState(rune->Id());
    Touch("HeroInfo/RuneSetList/SetName");
    Touch("HeroInfo/RuneList/IconImage");
    Touch("RunePanel/UpgradeButton");
    ASSERT_TRUE(CanTap("TuneCard/AcceptButton"));
    Touch("TuneCard/AcceptButton");
    Stage.PressBack();
    Stage.Run(0.5);
    // The first touch brought the card about the unfinished change. With that accepted, the same
    // button now leads to the upgrade itself.
    Touch("RunePanel/UpgradeButton");
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::RuneUpgrade));
}

// A slow device takes both touches in one frame: the question comes when the card is open already.
TEST_F(HeroRunesTest, TheTuningCardOfARuneThatWasTakenApartCloses) {
    OpenTab();
    for (auto& rune : Game.Player().Runes()) Game.Player().AddRuneCraftingState(rune->Id());
    Touch("HeroInfo/RuneSetList/SetName");
    Touch("HeroInfo/RuneList/IconImage");
    Qor::Platform::Onlooker eyes(Stage.World);
    // No frame runs between the two taps, so the question about dismantling and the card end up
    // open together. Once the rune is gone, accepting on the card has to close it.
    for (auto* button : {"RunePanel/DisenchantButton", "RunePanel/UpgradeButton"}) eyes.Tap(Stage.At(button));
    Answer("YesButton");
    Answer("OkButton");
    Answer("TuneCard/AcceptButton");
    EXPECT_FALSE(CanTap("TuneCard/AcceptButton"));
}
