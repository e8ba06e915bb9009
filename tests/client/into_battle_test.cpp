/*
 * Checks the way from the menus into a battle: choosing a dungeon, borrowing a friend's hero, what
 * it costs, how the back key and links lead away, and what must not get in between. Each test
 * builds a Ways by hand, calls Begin or waits for the first screen, and then walks by touches and
 * links. What the rules hold, such as the borrowed hero or the party being edited, is compared
 * with the screen that the player sees.
 */
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/menu/client_link_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/power_manager.h"
#include "engine/config/dungeon_data.h"
#include "engine/foundation/language.h"
#include "engine/messages/game_events.h"
#include "engine/player/records.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/audio/audio.h"
#include "tests/support/battle_kinds.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

// The way into a battle and out of its result.
struct Ways : PlayedBattle {
    explicit Ways(const std::string& player = "champion", const PlayerChange& change = {}) : PlayedBattle(player, change) {}
    // A googletest fixture can't be created while TestBody is pure virtual. This empty one lets a
    // test build as many players as it likes, one for each link or battle kind. The framework
    // doesn't call SetUp or TearDown on them.
    void TestBody() override {}
    void Touch(const std::string& name) {
        Stage.Tap(name);
        Stage.Run(1);
    }
    // False as well while one screen still gives way to another, so that a test doesn't touch
    // things halfway.
    bool IsAt(ScreenType screen) const { return Hub->ScreenHandler->CurrentScreen() == screen && !Hub->ScreenHandler->ScreenChangeInProgress(); }
    const HeroId& Borrowed() const { return Game.Metagame().PartyEngine->PartyFriendHero; }
    // The answer is that of the link handler, taken before the stage runs on. Where the link led
    // has to be checked separately.
    bool FollowLink(const std::string& link) {
        bool isThere = Meta().ClientLinkHandler->TryHandle(link);
        Stage.Run(1);
        return isThere;
    }
    void ChooseDungeon() {                                                  // from the main menu
        // The last step leads to the reinforcements screen, where a friend's hero is already
        // chosen.
        for (auto* step : {"StoryButton", "area1", "Map/DungeonSelector/DungeonListItem", "Map/DungeonSelector/GoButton"}) Touch(step);
    }
    // The time that passes first would let the display fall back to rest if nothing held it.
    bool IsKeptOn() {
        Stage.Run(5);
        return Stage.World.The<PowerManager>().CurrentPowerState == WakeState::Active;
    }
};

TEST(WaysIn, ABorrowedHeroComesAlongToHisBattleOnly) {
    // Each link leads away from the reinforcements, and each gets a fresh player, so a hero left
    // over from one can't hide a mistake in the next.
    for (auto* link : {"map", "guild_boss", "portal", "maze", "arena", "story_dungeon(dung2)"}) {
        SCOPED_TRACE(link);
        Ways player;
        player.Begin();
        // In Turkish the capital of "i" has a dot, so "guild_boss" would no longer match if its
        // letters were changed by the language's rules. The setting outlives the player, hence the
        // return to "EN" after the loop.
        CountIn("TR");                                                      // where a small i has another large one
        player.ChooseDungeon();
        ASSERT_TRUE(player.IsAt(ScreenType::Reinforcements));
        ASSERT_FALSE(player.Borrowed().IsEmpty());
        EXPECT_TRUE(player.FollowLink(link));
        EXPECT_TRUE(player.Borrowed().IsEmpty());
    }
    CountIn("EN");
}

TEST(WaysIn, CostWhatIsShown) {
    using namespace BattleKinds;
    Pb::Messages::S2C_ConfigEvents news;
    auto& half = AddRecord(news.Events, &Pb::Game::ConfigEvent::Id, std::string("half"));
    half.StartTime = "2026-01-01", half.EndTime = "2026-02-01", half.HalfEnergyCost = true;
    // Each dungeon costs 3. Half of that is 1.5, shown and taken as 2 for the story, events,
    // portal and maze. The arena stays at 3, and the titan asks 3+2, which is 5 in all. The first
    // entry spells out the tuple, so the bare braces after it take the same type.
    for (auto [choose, shown, taken] : {std::tuple(&EnterStory, "2", 2), {EnterEvent, "2", 2}, {EnterPortal, "2", 2}, {EnterMaze, "2", 2},
                                        {EnterArena, "3", 3}, {EnterTitan, "3+2", 5}}) {
        Ways player;
        player.Begin();
        player.Messages.OnMessage(news.MessageId, Pb::Write(news));
        player.Stage.Run(0.5);
        for (auto& [id, dungeon] : player.Game.Configs().dungeons) dungeon.EnergyCost = 3;
        ASSERT_TRUE(choose(player.Game));
        // Choosing sets the current dungeon in the rules. It is taken out and left empty here, and
        // the id is then handed to the reinforcements screen, where the price can be read before
        // anything is paid.
        auto dungeon = std::exchange(player.Game.Metagame().DungeonEngine->CurrentDungeonId, {});      // he looks at his party first
        SCOPED_TRACE(dungeon.StringValue());
        player.Meta().Reinforcements->GoToReinforcements(dungeon);
        player.Stage.Run(1);
        if (choose == EnterTitan) player.Touch("Reinforcements/Friends/PlayerName");
        EXPECT_EQ(player.Stage.TextOf("Reinforcements/EnergyCost/Cost"), shown);

        // The kinds of battle draw on different stores of energy, so the three are added up and
        // one comparison serves them all.
        auto energy = [&own = player.Game.Player()] { return own.Energy() + own.PvPEnergy() + own.GuildBossEnergy(); };
        int32_t before = energy();
        player.Touch("Reinforcements/QuestButton");
        while (player.CanTap("YesButton")) player.Touch("YesButton");       // without potions
        EXPECT_EQ(before - energy(), taken);
    }
}

TEST(WaysIn, ATooWeakPartyIsToldWhatItNeeds) {
    Ways player;
    player.Begin();
    // The number is far beyond the champion's power. It has to be set before the dungeon is
    // chosen, and it appears without separators.
    for (auto& [id, dungeon] : player.Game.Configs().dungeons) dungeon.RecommendedPower = 1'000'000;
    player.ChooseDungeon();
    EXPECT_THAT(player.Stage.TextOf("Reinforcements/PartyPower"), HasSubstr("/1000000"));
}

TEST(WaysIn, APartyIsReadyBeforeALinkLeadsToAnotherDungeon) {
    Ways player;
    player.Begin();
    player.ChooseDungeon();
    player.Touch("Reinforcements/PartyEditButton");
    // Without this the last expectation would hold even if editing had not begun.
    ASSERT_TRUE(player.Meta().PartyEditor->EditingParty());
    EXPECT_TRUE(player.FollowLink("story_dungeon(dung2)"));
    EXPECT_TRUE(player.IsAt(ScreenType::Map));
    EXPECT_FALSE(player.Meta().PartyEditor->EditingParty());
}

TEST(WaysIn, AnEventsDungeonIsChosenAgainAfterTurningBack) {
    Ways player;
    player.Begin();
    player.FollowLink("portal");
    // The second round proves that turning back leaves the event list as it was, ready for the
    // same steps. One more back press after the loop leads out to the map.
    for (int32_t times = 0; times < 2; times++) {
        for (auto* step : {"EventList/Event", "Events/DungeonList/DungeonListItem", "Events/DungeonList/GoButton"}) player.Touch(step);
        EXPECT_TRUE(player.IsAt(ScreenType::Reinforcements));
        EXPECT_EQ(player.Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
        player.Stage.PressBack();
        player.Stage.Run(1);
    }
    player.Stage.PressBack();
    player.Stage.Run(1);
    EXPECT_TRUE(player.IsAt(ScreenType::Map));
}

TEST(WaysIn, ADoubleTapBorrowsAHero) {
    Ways player;
    player.Begin();
    player.ChooseDungeon();
    player.Touch("Friends/PlayerName");                                   // who was chosen beforehand
    // The first touch has to have let the friend go. If the double tap merely chose him and let
    // him go again, the last expectation would fail.
    ASSERT_TRUE(player.Borrowed().IsEmpty());
    player.Stage.TapTwice("Friends/PlayerName");
    player.Stage.Run(1);
    EXPECT_FALSE(player.Borrowed().IsEmpty());
}

TEST(WaysIn, TheMenusSongThatIsJustComingBackStaysOutOfTheBattle) {
    Ways player;
    player.Begin();
    player.Hub->ResumeMenuMusic();
    // The battle begins while the menu's song is still rising. The rise must not win, so the
    // volume has to be 0 in the end.
    player.Enter("dung1");
    player.Stage.Run(3);
    EXPECT_EQ(player.Stage.World.The<Platform::Audio>().Playlist(MainMusic).Volume(), 0);
}

TEST(WaysIn, TheFirstBattleIsNotLeftByTheBackKey) {
    // This player starts in the middle of the tutorial, so the test waits for the screen of the
    // first choice instead of calling Begin.
    Ways player("new", [](auto& state) { state.TutorialStage = "InitialHeroSelection"; });
    ASSERT_TRUE(player.Stage.RunUntil([&] { return player.IsAt(ScreenType::InitialHeroSelection); }, 30));
    // Several messages may come one after the other, so they are closed until none is left.
    auto understand = [&] {
        player.Stage.Run(1);
        while (player.CanTap("Tutorials/OKButton")) player.Touch("Tutorials/OKButton");
    };
    understand();
    player.Touch("InitialHeroSelection/OKButton");
    ASSERT_TRUE(player.Stage.RunUntil([&] { return player.IsAt(ScreenType::MainMenuNavigation); }, 30));
    understand();
    player.Touch("MainMenuNavigation/MainContent/PartyEditButton");
    understand();
    EXPECT_FALSE(player.CanTap("ReadyBar/PartyReadyButton")) << "the others want to come along";
    // Taps the first cards that may still be taken, as many as asked. Children without an overlay
    // and cards whose overlay is active are passed over before count goes down. With take(1) the
    // first free card makes 1 into 0 and is tapped, and the next finds 0 and is left alone.
    auto take = [&](int32_t count) {
        for (auto& card : player.Stage.At("MainMenuNavigation/HeroList/Content").Children())
            if (auto goes = card->Search("InactiveOverlay"); goes && !goes->Active() && count-- > 0) player.Stage.Tap(*card);
        EXPECT_TRUE(player.CanTap("ReadyBar/PartyReadyButton"));
        player.Touch("ReadyBar/PartyReadyButton");
        understand();
    };
    take(5);
    player.Touch("PartyPanel/AddParty");
    take(1);                                                                // a second one may go as he likes
    // Two presses leave the party's screen but not the path to the first battle: the quest button
    // must still be there and lead into it.
    for (int32_t press = 0; press < 2; press++) {
        player.Stage.PressBack();
        player.Stage.Run(1);
    }
    player.Touch("MainMenuNavigation/QuestButton");
    EXPECT_TRUE(player.Stage.RunUntil([&] { return bool(player.Hub->BattleClient); }, 20));
}

// The rules answer after the next frame; the player may have gone on by then.
TEST(WaysIn, ANewPartyIsMadeWhereTheHeroesAre) {
    Ways player;
    player.Begin();
    player.Touch("Navigation/Shop");
    // Asked for while the shop is open, so the answer has to bring the player to his heroes by
    // itself.
    player.Game.Metagame().PartyEngine->CreateNewParty(PartyType::Normal);
    player.Stage.Run(1);
    EXPECT_TRUE(player.CanTap("MainMenuNavigation/HeroList/MenuHeroUILayoutPrefab"));
    player.Stage.PressBack();
    player.Stage.Run(1);
    player.Touch("Navigation/Main");
    EXPECT_TRUE(player.CanTap("StoryButton")) << "nothing keeps him";

    player.Touch("Navigation/Heroes");
    player.Game.Events().Post(std::make_shared<GuildFuseDonateEvent>());
    player.Touch("PartyPanel/AddParty");
    EXPECT_TRUE(player.Meta().PartyEditor->EditingParty()) << "while he is still thanked for his help";
}

TEST(WaysIn, ThanksForHelpKeepNobodyFromHisBattle) {
    Ways player;
    player.Begin();
    player.Game.Events().Post(std::make_shared<GuildFuseDonateEvent>());
    player.ChooseDungeon();
    // The thanks for his help must not have swallowed a touch on the way here, nor the friend who
    // is chosen beforehand.
    EXPECT_FALSE(player.Borrowed().IsEmpty());
    player.Game.Events().Post(std::make_shared<GuildFuseDonateEvent>());
    Platform::Onlooker(player.Stage.World).Tap(player.Stage.At("Reinforcements/QuestButton"));          // quicker than a frame
    EXPECT_TRUE(player.Stage.RunUntil([&] { return bool(player.Hub->BattleClient); }, 3));
}

TEST(WaysIn, TheMapKnowsWhatWasOpen) {
    Ways player;
    player.Begin();
    player.Touch("StoryButton");
    player.Touch("area1");
    auto area = player.Stage.TextOf("AreaName");
    player.Touch("DungeonSelector/CloseButton");
    // A refresh of the player's numbers must not make the map forget its area. The dungeon,
    // however, was closed by the player and stays unselected.
    player.Hub->RefreshPlayerStats();                                       // something was collected
    player.Stage.Run(0.5);
    player.Touch("StoryButton");
    EXPECT_EQ(player.Stage.TextOf("AreaName"), area);
    EXPECT_TRUE(player.Meta().DungeonClient->SelectedDungeonId.IsEmpty());
}

TEST(WaysIn, ATouchedDungeonCanBeEntered) {
    Ways player;
    player.Begin();
    player.Touch("StoryButton");
    player.Touch("area1");
    player.Stage.Drag("DungeonSelector/DungeonList", {{0, 400}});           // to the end of the list
    player.Stage.Run(2);
    auto& rows = *player.Stage.World.Root.Search("DungeonSelector/DungeonList/Content");
    // The last row is the hardest case: its button appears with the touch, and the list has to
    // make room for it at its lower end.
    auto& last = rows.Child(rows.ChildCount() - 1);
    player.Stage.Tap(last);
    player.Stage.Run(2);
    EXPECT_TRUE(player.Stage.IsWithinReach(*last.Search("GoButton")));
}

TEST(Autoplay, KeepsTheDisplayOn) {
    Ways player;
    player.Begin();
    // Entering alone proves nothing about the display; the check comes after autoplay is switched
    // on and the player touches nothing more.
    player.Enter("dung2");
    player.Touch("AutoPlay/Button");
    EXPECT_TRUE(player.IsKeptOn());
}
