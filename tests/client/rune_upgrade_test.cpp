/*
 * Plays the rune upgrade window by taps, from the workshop to the results, and compares what is
 * shown with the player's rune, gold and stones. Open leads to the window and sets Own, which the
 * other helpers and the tests build on. Chances are written into the configuration, so that an
 * upgrade surely fails or surely succeeds, and the requests that reached the test world tell how
 * many tries were paid for. The tests cover series of tries, enchanting with another rune, drawing
 * bonuses anew and resetting them.
 */
#include "client/screens/runes/rune_element.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "platform/content/animator.h"
#include "platform/ui/text.h"
#include "protocol/messages.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace testing;

struct RuneUpgradeTest : PlayedBattle {
    // Shared with the player, so a change made here is a change to the rune that the window shows.
    std::shared_ptr<Rune> Own;

    RuneUpgradeTest() : PlayedBattle("champion") {}
    void Open(const char* rune) {                                           // by way of the workshop
        Own = Game.Player().GetCollectedRune(RuneId(rune));
        Begin();
        for (auto button : {"TinkererButton", "Tinkerer/TabManager/Runes", "RunesTab/InventoryButton"}) Touch(button);
        TouchRune("RunesInventory/InventoryList", Own->Id());
        Touch("RuneCard/UpgradeButton");
        // A failed ASSERT leaves only this function. The test that called Open goes on, though it
        // is already marked as failed.
        ASSERT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::RuneUpgrade));
    }
    // The time after the tap lets windows and pages settle before the next name is looked up.
    void Touch(std::string_view name, double seconds = 0.6) {
        Stage.Tap(name);
        Stage.Run(seconds);
    }
    // The rows of a list share one name, so a tap by name could not choose between them. The row
    // with the wanted id is renamed for the length of the tap and then gets the common name back.
    // The function has to return void, because FAIL leaves it with an empty return.
    void TouchRune(std::string_view list, const RuneId& id) {
        for (auto& rune : Stage.At(list).AllInChildren<Client::RuneElement>()) {
            if (rune->Id != id) continue;
            rune->Owner().Name = "Touched";
            Touch("Touched");
            rune->Owner().Name = "Rune";
            return;
        }
        FAIL() << id.StringValue() << " is not in the list";
    }
    // Fills all nine entries with the same number, so it doesn't matter which of them a try reads.
    // It uses the rarity that Own has at this moment, so Open must come first.
    void SetChance(int32_t percent) { Game.Configs().runeRarityGlobals[Own->Rarity].UpgradeSuccessRates.assign(9, percent); }
    // Counts from the start of the test and is not set back between series, which is why the
    // expected numbers below keep growing.
    size_t Tries() const { return World.Requests.Of<Pb::Messages::C2S_RuneUpgrade>().size(); }
    std::string TextOf(std::string_view name) { return Stage.At(name).Get<Platform::Text>()->GetText(); }
};

TEST_F(RuneUpgradeTest, ASeriesHasTenTriesAndCanBeStopped) {
    Open("rune6");
    SetChance(0);
    Touch("Upgrade10Button", 1);
    // The tries go out one after another: a second into the series there has been only one.
    EXPECT_EQ(Tries(), 1u);
    // The button can be tapped again only when the series is over, so this waits for the end
    // without knowing how long ten tries take.
    EXPECT_TRUE(Stage.RunUntil([&] { return CanTap("LevelUpPage/UpgradeButton"); }, 60));
    EXPECT_EQ(Tries(), 10u);
    EXPECT_EQ(Own->Level, 1);

    Touch("Upgrade10Button", 1);
    // 12 is the ten of the first series and two of this one. The stop comes after the second, and
    // the number must not grow any more.
    EXPECT_TRUE(Stage.RunUntil([&] { return Tries() == 12; }));
    Touch("StopUpgradeButton");
    EXPECT_TRUE(Stage.RunUntil([&] { return CanTap("LevelUpPage/UpgradeButton"); }, 60));
    EXPECT_EQ(Tries(), 12u);

    Touch("Upgrade10Button", 1);
    // The back key in the middle of a try works like the stop button: the try under way is the
    // thirteenth and the last, and the window stays open.
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::RuneUpgrade)) << "A result is seen to its end.";
    EXPECT_TRUE(Stage.RunUntil([&] { return CanTap("LevelUpPage/UpgradeButton"); }, 60));
    EXPECT_EQ(Tries(), 13u) << "Nobody pays for more after the back key.";

    SetChance(100);
    // A success ends the series. Of the ten possible tries only the first is sent, and the level
    // goes from 1 to 2.
    Touch("Upgrade10Button", 4);
    EXPECT_EQ(Tries(), 14u);
    EXPECT_EQ(Own->Level, 2);
    EXPECT_EQ(TextOf("LevelUpPage/RuneLevel"), "2");
    EXPECT_TRUE(CanTap("LevelUpPage/UpgradeButton"));
    // No series is running now, so the same key closes the window.
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::RuneUpgrade));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(RuneUpgradeTest, AFailureIsCalledOne) {
    Open("rune6");
    // The label is judged by its alpha, as it is there whether or not it can be seen.
    auto isCalled = [&] { return Stage.At("UpgradeCircle/Failed").Pose->Alpha > 0; };
    EXPECT_FALSE(isCalled());
    SetChance(0);
    Touch("LevelUpPage/UpgradeButton", 3);
    EXPECT_TRUE(isCalled());
    SetChance(100);
    Touch("LevelUpPage/UpgradeButton", 3);
    EXPECT_FALSE(isCalled());

    auto given = Game.Player().GetCollectedRune(RuneId("rune4"));
    // Bonus02 on the page is entry 0 of the secondary bonuses and Bonus03 is entry 1, so this
    // prepares the row that is touched below.
    Own->SecondaryBonuses.at(0).HiddenRank = 1;
    Game.Configs().runeGlobals->BonusUpgradeChances5 = {100, 0, 0, 0, 0};
    Touch("Enchant");
    Touch("EnchantPage/Bonus02");
    TouchRune("EnchantPage/RuneList", given->Id());
    Touch("EnchantButton");
    Touch("Notifications/YesButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("Top.Rewards/OkButton"); })) << "what is left of the other rune";
    EXPECT_TRUE(Stage.At("Top.Rewards/Remains").Active());
    EXPECT_FALSE(Stage.At("Top.Rewards/Feast").Active());
}

TEST_F(RuneUpgradeTest, ATryThatCantBePaidGivesTheButtonsBack) {
    Open("rune6");
    // Takes exactly what the player has, so not even the first try can be paid. No request may go
    // out, and the window has to leave the state of a running series by itself.
    Game.Player().TryConsumeGold(Game.Player().Gold(), {});
    Touch("Upgrade10Button", 1);
    EXPECT_EQ(Tries(), 0u);
    EXPECT_TRUE(Hub->NotificationHandler->IsAsking());
    EXPECT_TRUE(Stage.At("LevelUpPage/UpgradeButton").Get<Platform::Button>()->IsInteractable());
    EXPECT_FALSE(Stage.At("StopUpgradeButton").Active());
}

TEST_F(RuneUpgradeTest, ARuneIsGivenUpForABetterBonus) {
    Open("rune6");
    auto given = Game.Player().GetCollectedRune(RuneId("rune4"));
    Own->SecondaryBonuses.at(0).HiddenRank = 1;
    Game.Configs().runeGlobals->BonusUpgradeChances5 = {20, 30, 50, 0, 0};            // it is one quality lower
    Touch("Enchant");
    // Neither a bonus nor a rune is chosen yet. The notice has to be closed before the page takes
    // taps again.
    Touch("EnchantButton");
    EXPECT_TRUE(Hub->NotificationHandler->IsAsking()) << "no bonus is chosen";
    Stage.RunUntil([&] { return CanTap("OkButton"); });
    Touch("OkButton");
    Touch("EnchantPage/Bonus02");
    // A bonus alone gives no chance to show; that needs the other rune as well.
    EXPECT_FALSE(Stage.At("EnchantPage/SuccessChance").Active());
    TouchRune("EnchantPage/RuneList", given->Id());
    // 80 is 30 + 50: the first entry, 20, does not count as a success.
    EXPECT_EQ(TextOf("SuccessChance/Text"), "80%");
    Touch("EnchantButton");
    Touch("Notifications/NoButton");                                        // it is of worth
    // The pointer in the test keeps the rune readable, so its id can still be asked for after the
    // player has lost it.
    EXPECT_TRUE(Game.Player().GetCollectedRune(given->Id()));
    Touch("EnchantButton");
    Touch("Notifications/YesButton", 1);
    EXPECT_EQ(Own->Modifications, 1);
    EXPECT_FALSE(Game.Player().GetCollectedRune(given->Id()));
    Touch("RuneSlot");                                                      // what is left of its picture
    Touch("Convert");
    Touch("Enchant", 4);
    // One of ten modifications is used, so nine are left.
    EXPECT_EQ(TextOf("EnchantPage/ModificationsLeft"), "9");
    EXPECT_TRUE(Stage.At("EnchantPage/NoRunesMessage").Active());

    Own->Modifications = Rune::MaxModifications;                            // now it takes one that is as good and of the highest level
    auto equal = std::make_shared<Rune>(Game.Metagame(), Own->Rarity, Own->Quality, RuneSetStat::Health);
    Game.Player().GiveRune(equal, {});
    // Going to another page and back makes the list of fitting runes anew. Right rarity and
    // quality are not enough at first; after the level is raised, the same detour lets the rune
    // appear.
    Touch("Reset");
    Touch("Enchant");
    EXPECT_TRUE(Stage.At("EnchantPage/NoRunesMessage").Active());
    equal->Level = Rune::MaxLevel;
    Touch("Reset");
    Touch("Enchant");
    TouchRune("EnchantPage/RuneList", equal->Id());
    Touch("EnchantButton");
    Touch("Notifications/YesButton", 2);
    // At the limit, the sacrifice does not count as one more modification but sets the count back
    // to 0.
    EXPECT_EQ(Own->Modifications, 0);
    EXPECT_FALSE(Game.Player().GetCollectedRune(equal->Id()));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(RuneUpgradeTest, BonusesAreDrawnAnewAsLongAsThereAreStones) {
    Open("rune6");
    auto& bonuses = Own->SecondaryBonuses;
    // A copy, while bonuses is a reference into the rune, so the two can be compared after the
    // draw.
    auto before = bonuses;
    // Leaves enough for one draw, while two bonuses get chosen below.
    Game.Player().TryConsumeRuneStone(RuneStone::Alchemical, 4, {});
    Touch("Convert");
    Touch("ConvertPage/Bonus03");
    Touch("ConvertPage/Bonus02");
    EXPECT_THAT(TextOf("ConvertPage/StoneCost/Text"), HasSubstr("color")) << "one stone is missing";
    Touch("ConvertPage/GoButton", 1);
    EXPECT_EQ(Own->Modifications, 1);
    EXPECT_EQ(bonuses[0], before[0]) << "The one that was touched first is drawn first.";
    EXPECT_NE(bonuses[1].Stat, before[1].Stat);
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("OkButton"); })) << "The second one is refused.";
    Stage.Tap("OkButton");
    auto standsOut = [&](const char* row) { return Stage.At(row).Get<Platform::Animator>()->Playing("BonusUpgraded"); };
    // Only the row whose bonus was really drawn anew is highlighted, and only once the notice is
    // closed.
    EXPECT_TRUE(Stage.RunUntil([&] { return standsOut("ConvertPage/Bonus03"); }, 3));
    EXPECT_FALSE(standsOut("ConvertPage/Bonus02"));
    Stage.Run(1);

    // The higher rarity makes the rune one that is not reset without a question.
    Own->Rarity = RuneRarity::Epic;
    Touch("Reset");
    Touch("ResetPage/GoButton");
    EXPECT_EQ(Own->Modifications, 1) << "It is of worth, and he is asked first.";
    Touch("YesButton", 3);
    EXPECT_EQ(Own->Modifications, 0);
    EXPECT_EQ(TextOf("ResetPage/ModificationsLeft"), "10");
    EXPECT_EQ(Game.Player().RuneStoneCount(RuneStone::Spiritual), 1);
    // Takes the last stone. The next touch must lead straight to the notice about missing stones,
    // without the question that came before.
    Game.Player().TryConsumeRuneStone(RuneStone::Spiritual, 1, {});
    Touch("ResetPage/GoButton");
    EXPECT_THAT(Stage.TextOf("Notifications/Description"), HasSubstr("You need more")) << "Nobody is asked about what can't be.";
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(RuneUpgradeTest, NobodyPaysForAResetThatGivesNothing) {
    Open("rune1");                                                          // it has only its main bonus
    int32_t gold = Game.Player().Gold();
    Touch("Reset");
    Touch("ResetPage/GoButton", 1);
    EXPECT_TRUE(Hub->NotificationHandler->IsAsking());
    EXPECT_EQ(Game.Player().Gold(), gold);
    EXPECT_EQ(Game.Player().RuneStoneCount(RuneStone::Spiritual), 2);
}
