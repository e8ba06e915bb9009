/*
 * Puts a rune list and its filter panel on a canvas of the game's interface and checks which runes
 * are seen, and in which order. Each screen test calls Show first, changes something by a tap or a
 * call, lets the stage run for a moment, and then reads the rows back as a string of digits
 * through Shown. The last test needs no screen and asks the sort weights directly.
 */
#include "client/screens/runes/rune_element.h"
#include "client/screens/runes/rune_filter.h"
#include "client/screens/runes/rune_list.h"
#include "engine/player/rune.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

// A list with its filter panel beside it. "champion" has eight runes, and a hero wears the second and the third.
struct RuneListTest : ScreenRun {
    // Null until Show has run, so Shown and the checks on the list need Show first.
    RuneList* List = nullptr;
    std::vector<std::string> Touched;

    RuneListTest() : ScreenRun("champion") {}
    void Show() {
        Begin();
        auto& content = Stage.World.The<Platform::Content>();
        // The attributes of RuneList name their partners: RuneFilter is the panel below it,
        // SortingDropdown a part of the list's own template.
        content.AddFile("runes.xml", R"(<content><box id="Runes" style="ground">
            <runelist name="List" dock="top" h="400"><RuneList RuneFilter="Panel" SortingDropdown="RuneSortingDropdown"/></runelist>
            <use from="Menu/RuneFilterPanel" name="Panel" dock="bottom" h="400"/></box></content>)");
        List = content.Make("Runes", Hub->DialogCanvas).Search("List")->TryGet<RuneList>();
        List->Init([this](RuneElement& rune) { Touched.push_back(rune.Id.StringValue()); }, {});
        Stage.Run(0.3);
    }
    std::string Shown() const {                                             // the numbers of the runes, in their order
        std::string numbers;
        // Cuts the four letters of "rune", so "rune8" adds "8". The string shows the order too, as
        // long as each number has one digit.
        for (auto& element : List->GetElements()) numbers += std::any_cast<RuneId>(element->source).StringValue().substr(4);
        return numbers;
    }
};

TEST_F(RuneListTest, OrdersAndFiltersDecideWhatIsSeen) {
    Show();
    EXPECT_EQ(Shown(), "856471") << "by rarity";
    Stage.Tap("List/RunePrefabSlot");
    EXPECT_THAT(Touched, ElementsAre("rune8"));
    List->SortingDropdown->SetValue(2);
    Stage.Run(0.1);
    std::vector<int32_t> slots;
    // The digits are turned back into ids to look up the slots. Runes of the same slot may stand
    // in either order, since is_sorted accepts equal neighbours.
    for (char number : Shown()) slots.push_back(Game.Player().GetCollectedRune(RuneId(std::string("rune") + number))->Slot);
    EXPECT_TRUE(std::ranges::is_sorted(slots));
    List->SortingDropdown->SetValue(0);

    Stage.Tap("Panel/Star6");
    Stage.Run(0.1);
    EXPECT_EQ(Shown(), "56471");
    List->SetRuneRarity(RuneRarity::Epic);
    Stage.Run(0.1);
    EXPECT_EQ(Shown(), "64");
    List->AddExcludeId(RuneId("rune6"));
    List->SetRuneLevel(10);
    Stage.Run(0.1);
    EXPECT_EQ(Shown(), "4");
    // Rune 4 passed at 10 and fails at 9, so nothing is left and the message takes the place of
    // the rows.
    List->SetRuneLevel(9);
    Stage.Run(0.1);
    EXPECT_TRUE(Stage.At("NoRunesMessage").Active());
    List->SetRuneLevel(0);
    List->SetRuneRarity(RuneRarity::None);

    List->RuneFilter()->LoadFilters();                                      // what was chosen has been kept
    EXPECT_FALSE(List->RuneFilter()->NoFilter());
    Stage.Tap("Panel/RuneFilterResetButton");
    Stage.Run(0.1);
    EXPECT_EQ(Shown(), "85471") << "all but the excluded one";
    // An empty set of slots lets no rune through; it does not mean that all slots are welcome.
    List->RuneFilter()->SetSlots({});
    Stage.Run(0.1);
    EXPECT_EQ(Shown(), "");
}

TEST_F(RuneListTest, AConsumedRuneStaysUntilItsAnimationIsOver) {
    Show();
    auto rune = Game.Player().GetCollectedRune(RuneId("rune5"));
    // The player loses the rune before the list hears of it. The shared pointer keeps it alive for
    // the animation.
    Game.Player().RemoveRune(*rune, {});
    List->AddSacrifices({rune});
    List->TriggerSacrifices(1);
    List->Refresh();
    // The two looks, after 0.5 and 1.5 seconds, lie on either side of the 1 given to
    // TriggerSacrifices.
    Stage.Run(0.5);
    EXPECT_EQ(Shown(), "856471");
    Stage.Run(1);
    EXPECT_EQ(Shown(), "86471");
}

TEST_F(RuneListTest, EveryOrderHasItsWeights) {
    auto rune = World.Player().Runes().front();
    rune->Rarity = RuneRarity::Epic, rune->Quality = RuneQuality::Good, rune->Level = 5, rune->Slot = 2;
    rune->MainBonusStat = RuneStat::Defence, rune->RuneSetStat = RuneSetStat::Attack;
    std::vector<int64_t> priorities;
    for (int32_t order = 0; order < 6; order++) priorities.push_back(RuneList::SortPriority(*rune, order));
    // Orders 0 and 5 agree for this rune, and order 4 lies exactly 980,000,000 below them.
    EXPECT_THAT(priorities, ElementsAre(-4'305'897, -534'897, -8'430'597, -9'743'058, -984'305'897, -4'305'897));
}
