/*
 * Turns the pages of the main menu by swipes, buttons, the back key and links, and checks which
 * page or screen results. Pages are counted from 0 to 4, with the main page at 2. Holds returned
 * by KeepPage restrict turning for as long as they live, and links lead to their places from
 * wherever the one before has ended.
 */
#include "client/screens/menu/client_link_handler.h"
#include "client/screens/menu/navigation.h"
#include "client/shell/deep_link.h"
#include "engine/player/player.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;

TEST_F(ScreenRun, PagesOfTheMainMenuAreTurned) {
    Begin();
    Stage.Run(1);
    auto& navigation = *Meta().Navigation;
    EXPECT_EQ(navigation.CurrentTab(), 2);
    struct Case { float Aside; int32_t Page; };
    // Starting from 2, two swipes to the left reach 4 and a third changes nothing, since that is
    // the last page. A swipe of 60 is too short to turn, so 3 stays; three long ones then lead
    // down to 0.
    for (auto [aside, page] : {Case{-250, 3}, Case{-250, 4}, Case{-250, 4}, Case{250, 3}, Case{60, 3}, Case{250, 2}, Case{250, 1}, Case{250, 0},
                              Case{-250, 1}}) {
        Stage.Drag("Screens", {{aside / 2, 0}, {aside, 5}});
        Stage.Run(1);
        EXPECT_EQ(navigation.CurrentTab(), page);
        EXPECT_TRUE(navigation.Shows(page));
    }
    Stage.Tap("Navigation/Main");
    Stage.Run(1);
    EXPECT_EQ(navigation.CurrentTab(), 2);

    {
        auto kept = navigation.KeepPage(false), keptToo = navigation.KeepPage(false);
        // Lets go of one hold while the other remains; swiping has to stay blocked until both are
        // gone.
        kept = {};
        Stage.Drag("Screens", {{-250, 0}});
        Stage.Run(1);
        EXPECT_EQ(navigation.CurrentTab(), 2) << "only buttons lead away";
        Stage.Tap("Navigation/PVP");
        Stage.Run(1);
        EXPECT_EQ(navigation.CurrentTab(), 3);
        // Without the argument the hold also stops the buttons, so the tap on the main page leads
        // nowhere.
        auto all = navigation.KeepPage();
        Stage.Tap("Navigation/Main");
        Stage.Run(1);
        EXPECT_EQ(navigation.CurrentTab(), 3);
    }
    Stage.Tap("Navigation/Main");
    // Hidden and shown again before the page has finished turning; it must still arrive at 2.
    navigation.ShowNavigation(false);
    navigation.ShowNavigation(true);
    Stage.Run(1);
    EXPECT_EQ(navigation.CurrentTab(), 2);
    Stage.Drag("Screens", {{250, 0}});
    Stage.Run(1);
    EXPECT_EQ(navigation.CurrentTab(), 1);
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_EQ(navigation.CurrentTab(), 2);
}

TEST_F(ScreenRun, LinksLeadToTheirPlaces) {
    Begin();
    struct Case { std::string Link; const char* Seen; };
    // The names come in upper, lower and mixed case, and all of them have to be understood.
    for (auto& [link, seen] : {Case{"CRAFTING", "HeroCodex/CraftPage"}, {"shop_pvp", "PvPShopPage"}, {"SHOP_GUILD", "GuildShopPage"}, {"SHOP", "ShopTab"},
                               {"ARENA", "MainMenuNavigation/PVP"},
                               {"ALTAR", "Screens/SuperiorHeroes"}, {"DAILY_QUEST", "Screens/DailyQuests"},
                               {"GUILD_BOSS", "Screens/GuildBossMenu"}, {"MAZE", "Screens/Maze"}, {"Portal", "Screens/Events"}, {"MAP", "Screens/Map"}}) {
        EXPECT_TRUE(Meta().ClientLinkHandler->TryHandle(link));
        Stage.Run(1.5);
        EXPECT_TRUE(Stage.At(seen).Active()) << link;
    }
    EXPECT_FALSE(Meta().ClientLinkHandler->TryHandle(std::string("NOWHERE")));
}

TEST_F(ScreenRun, WhoSentTheLinkToTheGameIsFollowed) {
    auto follows = [this](const char* id) { return Game.Player().IsFollowingPlayer(Engine::PlayerId(id)); };
    // The link comes before the game has begun, so it has to be kept until there is a player who
    // can follow somebody.
    OnDeepLink(*Hub, "qor://open?from=mail&ref=early");
    Begin();
    Stage.Run(0.5);
    EXPECT_TRUE(follows("early"));
    // No link at all, no scheme, no sender and an empty sender: none of them may add anyone or
    // disturb the valid link that comes next.
    for (auto* useless : {"", "ref=none", "qor://open", "qor://open?ref="}) OnDeepLink(*Hub, useless);
    OnDeepLink(*Hub, "qor://open?ref=late");
    Stage.Run(0.5);
    EXPECT_TRUE(follows("late"));
    EXPECT_FALSE(follows("none"));
}
