/*
 * Checks what the client tells about players: the card, the level-up dialogs, the purse, a price
 * on a button and following someone. Tests that need another starting state derive a local struct
 * from PlayedBattle and pass its constructor a lambda that changes the saved player before the
 * game begins.
 */
#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/player_info.h"
#include "client/shell/notification.h"
#include "engine/player/player.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

TEST_F(PlayedBattle, ThePlayersCardShowsWhoLeads) {
    Begin();
    Stage.Run(0.5);
    Stage.Tap("Overlays/Player");
    Stage.Run(1);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::PlayerInfo));
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::PlayerInfo));

    // The dialog is triggered directly, so no battle has to be won for it. One tap on OK must
    // leave no notification behind.
    Meta().Dialogs->TriggerLevelUp(Game.Player(), 1);
    Stage.Run(0.5);
    Stage.Tap("Notifications/OkButton");
    Stage.Run(0.5);
    EXPECT_EQ(Hub->NotificationHandler->ActiveCount(), 0u);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

// The dialogs come one after another: LevelUp, then AskForRating, and a No there leads to
// AskForFeedback. After the last No nothing may be left open.
TEST(Dialogs, AskForAnOpinionAtLevelSix) {
    struct Risen : PlayedBattle {
        Risen() : PlayedBattle("apprentice", [](auto& player) { player.Rank = 6; }) {}
        // Checks that the dialog is there before it taps. The ASSERT needs a void function and
        // leaves only this one, so the test itself goes on.
        void Answer(const char* dialog, const char* button) {
            ASSERT_TRUE(Hub->NotificationHandler->TryGetNotification(NotificationDataId(dialog))) << dialog;
            Stage.Run(0.3);
            Stage.Tap(std::string("Notifications/") + button);
            Stage.Run(0.3);
        }
        // GoogleTest declares TestBody pure virtual; without this empty one the struct could not
        // be created by hand.
        void TestBody() override {}
    } player;
    player.Begin();
    player.Stage.Run(2);
    player.Stage.Tap("Tutorials/OKButton");                                 // what is explained is read first
    player.Meta().Dialogs->TriggerLevelUp(player.Game.Player(), 1);
    player.Answer("LevelUp", "OkButton");
    player.Answer("AskForRating", "NoButton");
    player.Answer("AskForFeedback", "NoButton");
    EXPECT_EQ(player.Hub->NotificationHandler->ActiveCount(), 0u);
}

TEST(PlayersCard, HasNothingLeftToReachAtTheHighestLevel) {
    struct Highest : PlayedBattle {
        // Far more experience than the last level asks for; the card must then show 0 as still
        // required, not a negative number or a blank.
        Highest() : PlayedBattle("champion", [](auto& player) { player.Experience = 1'000'000; }) {}
        void TestBody() override {}
    } player;
    player.Begin();
    player.Stage.Run(0.5);
    player.Stage.Tap("Overlays/Player");
    player.Stage.Run(1);
    EXPECT_EQ(player.Stage.TextOf("PlayerInfo/ExperienceRequired"), "0");
}

TEST(Purse, ShowsThatItIsEmpty) {
    struct Poor : PlayedBattle {
        // Free and paid gems are kept apart, so both have to be zero before the purse can show 0.
        Poor() : PlayedBattle("apprentice", [](auto& player) { player.FreeGems = player.PaidGems = 0; }) {}
        void TestBody() override {}
    } player;
    player.Begin();
    player.Stage.Run(1);
    EXPECT_EQ(player.Stage.TextOf("GemsAmount"), "0");
}

TEST_F(PlayedBattle, APriceStandsOnTheButtonThatPaysIt) {
    Begin();
    // The first variable, 500, has to turn up on the button. The search starts at the dialog that
    // Send returned, so a button of another notification cannot be mistaken for it.
    auto dialog = Hub->NotificationHandler->Send(NotificationDataId("BuyEventEntry"), {.Variables = {500, "the fair"}});
    Stage.Run(0.3);
    EXPECT_EQ(dialog->Owner().Search("UseCurrencyButton")->InChildren<Qor::Platform::Text>()->GetText(), "Use 500");
}

// One button does both: the first tap follows, the second one stops following. The player's own
// state is asked, not the label.
TEST_F(PlayedBattle, AnotherPlayerIsFollowed) {
    Begin();
    PlayerId other("aldis");
    Meta().PlayerInfo->OpenPlayerInfo(other);
    Stage.Run(1);
    Stage.Tap("PlayerInfo/Follow");
    Stage.Run(0.5);
    EXPECT_TRUE(Game.Player().IsFollowingPlayer(other));
    // This message is optional; if it stayed open it would lie over the button that is tapped
    // next.
    if (CanTap("Notifications/OkButton")) Stage.Tap("Notifications/OkButton");          // the rules tell that it is so
    Stage.Run(0.5);
    Stage.Tap("PlayerInfo/Follow");
    Stage.Run(0.5);
    EXPECT_FALSE(Game.Player().IsFollowingPlayer(other));
}
