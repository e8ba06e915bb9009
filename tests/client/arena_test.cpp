/*
 * Plays the arena from its page through a raid to the result, tapping a staged game and comparing
 * what the screens say with what PvPEngine and the player hold. Tests start with Begin or
 * GoToArena; Visit and Touch then tap and let time run, so that the next look finds the windows
 * settled. Receive plays the server's part with a message, often built on the copy that Season
 * returns. LineIsDown keeps answers away, which lets a test act while the client is still waiting.
 */
#include "client/screens/arena/fort.h"
#include "client/screens/arena/league_bar.h"
#include "client/screens/menu/client_link_handler.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/options/settings_client.h"
#include "client/shell/power_manager.h"
#include "engine/config/hero_data.h"
#include "engine/config/pvp_data.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::Contains, testing::ElementsAre, testing::Field;

struct ArenaTest : PlayedBattle {
    // Can be bound here because the base class, which holds Game, is constructed before the
    // members.
    PvPEngine& PvP = *Game.Metagame().PvPEngine;
    ArenaTest() : PlayedBattle("champion") {}
    void Visit(const std::string& page) {
        Stage.Tap("Navigation/" + page);
        Stage.Run(1);
    }
    void Touch(const std::string& name) {
        Stage.Tap(name);
        Stage.Run(0.7);
    }
    void TouchTwice(const std::string& name, double secondsApart = 0) {     // the second one goes to whatever lies there then
        Stage.TapTwice(name, secondsApart);
        Stage.Run(0.7);
    }
    // Goes on until no OK is left to tap. The season's end is announced on the first visit, so a
    // test about that dialog has to use Begin and Visit instead.
    void GoToArena() {                                                      // and read its news
        Begin();
        Visit("PVP");
        while (CanTap("Notifications/OkButton")) Touch("Notifications/OkButton");
    }
    // The name has to be on the stage and carry a text, as the results are used unchecked. A path
    // such as "PvpOpponents/GoButton" tells widgets of the same name apart.
    std::string Text(const std::string& name) const { return Stage.World.Root.Search(name)->Get<Platform::Text>()->GetText(); }
    // The names come in the order of the rows, so an index here is also the index of the row to
    // click.
    std::vector<std::string> Rivals() const {
        std::vector<std::string> names;
        for (auto& row : Stage.World.Root.Search("OpponentList/Content")->Children())
            names.push_back(row->Search("PlayerName")->Get<Platform::Text>()->GetText());
        return names;
    }
    // A copy, so that a test can change trophies or drop a rival without touching the engine's own
    // record before the message arrives. There has to be a current season.
    std::shared_ptr<Pb::Game::PvPSeason> Season() const {
        return std::make_shared<Pb::Game::PvPSeason>(*FindRecord(PvP.PvPSeasons(), &Pb::Game::PvPSeason::SeasonId, PvP.PvPSeasonId()));
    }
    // The message is handed over in its written form, so the client has to read it as it would one
    // from the server.
    template<class Message>
    void Receive(const Message& message) { Messages.OnMessage(Message::MessageId, Pb::Write(message)); }
};

TEST_F(ArenaTest, ARivalIsBeaten) {
    for (auto& rival : Neighbours.Seasons.back()->Opponents) {
        auto& party = rival->Player->Heroes;
        party.insert(party.begin(), std::make_shared<Pb::Game::PvPHero>());                               // a free place
    }
    GoToArena();
    EXPECT_THAT(Stage.Texts(), Contains(Field(&::Stage::ReadText::Text, Format("{0}/{1}", Game.Player().PvPEnergy(), PvPEngine::PvPEnergyMax))));
    Touch("RaidButton");
    EXPECT_FALSE(CanTap("GoButton")) << "whom?";
    auto& list = *Stage.World.Root.Search("OpponentList/Content");
    list.Child(2).Get<Platform::Button>()->Click();                         // the weakest
    Touch("GoButton");
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::PvpOpponents));
    // Works without choosing again: the choice has to survive the way back from the
    // reinforcements.
    Touch("GoButton");
    EXPECT_EQ(Text("OpponentName"), "Hesper");
    // Read before the raid, because the promise is held against the trophies won once the battle
    // is over.
    auto promised = Text("WinTrophies");
    int32_t passes = Game.Player().PvPEnergy(), trophies = PvP.PvPTrophies();
    Touch("Reinforcements/QuestButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 30)) << State();
    EXPECT_EQ(Game.Player().PvPEnergy(), passes - 1);
    // At most 100 rounds, so a battle that doesn't end fails at the assertion below instead of
    // running forever.
    for (int moves = 0; moves < 100 && !IsOver(); moves++) {
        if (CanMove()) TapMove();
        Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30);
    }

    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }, 20));
    // The promise carries its sign: going from 400 to 412 trophies would have to have been
    // announced as "+12".
    EXPECT_EQ(Format("+{0}", PvP.PvPTrophies() - trophies), promised);
    EXPECT_EQ(Text("PvPPointTotal"), Format("{0}", PvP.PvPBattleAttacks()[0]->AttackerPvpPointsAwarded));
    EXPECT_THAT(Stage.Texts(), testing::Not(Contains(Field(&::Stage::ReadText::Text, "Survived"))));
    Touch("DungeonReward/HomeButton");                                      // the records
    EXPECT_FALSE(CanTap("DungeonReward/HomeButton")) << "they play first";
    // The result and the records both close with a button of this name, so waiting for it again
    // means waiting for the second page.
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }, 20));
    EXPECT_EQ(Text("PvPSeasonBest/LeagueTrophies"), Format("{0}", PvP.PvPTrophies()));
    Stage.Tap("DungeonReward/HomeButton");
    Stage.Run(2);
    // Page 3 is the arena, where the battle log is opened from.
    EXPECT_TRUE(Meta().Navigation->Shows(3));
    Touch("BattleLogButton");
    EXPECT_EQ(Text("AttacksList/OpponentName"), "Hesper");
}

TEST_F(ArenaTest, ADefeatCostsTrophiesButNoRecord) {
    GoToArena();
    Touch("RaidButton");
    Stage.World.Root.Search("OpponentList/Content")->Child(0).Get<Platform::Button>()->Click();
    Touch("GoButton");
    int32_t trophies = PvP.PvPTrophies();
    auto warned = Text("LostTrophies");
    Touch("Reinforcements/QuestButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 30)) << State();
    // Giving up is tried in two ways: the exit of the dungeon asks first and is declined, then the
    // settings ask and are told yes.
    Touch("TopMenu/MenuButton");
    Touch("DungeonExitButton");
    EXPECT_THAT(Stage.TextOf("UrgentNotifications/Description"), testing::HasSubstr("given up"));
    Touch("UrgentNotifications/NoButton");
    Touch("Settings/ForfeitButton");
    EXPECT_THAT(Stage.TextOf("Notifications/Description"), testing::HasSubstr("has lost"));
    // Cut before the Yes, so that the result is sent but stays unanswered while the game is being
    // closed.
    LineIsDown = true;
    Touch("Notifications/YesButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return !World.Requests.Of<C2S_PvPBattleResult>().empty(); }, 30));
    Meta().SettingsClient->CloseGame();
    EXPECT_EQ(World.Callbacks.Quits, 1) << "It is over, though the server has yet to answer.";
    LineIsDown = false;
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }, 30));
    // Needed beside the next line, which a loss of 0 announced as "0" would also satisfy.
    EXPECT_LT(PvP.PvPTrophies(), trophies);
    // The warning has no sign, unlike the promise of a victory: 8 trophies lost have to be
    // announced as "8".
    EXPECT_EQ(Format("{0}", trophies - PvP.PvPTrophies()), warned);
    EXPECT_THAT(Stage.Texts(), Contains(Field(&::Stage::ReadText::Text, "Best of this season")));
    // The best of the season is still the count from before the battle, since a defeat can't
    // improve it.
    EXPECT_EQ(Text("SeasonKept/LeagueTrophies"), Format("{0}", trophies));
    Touch("DungeonReward/HomeButton");
    EXPECT_TRUE(Stage.RunUntil([&] { return Meta().Navigation->Shows(3); }, 5));
}

// A rival's card leads to his hero, and from there to wherever such a hero is found.
TEST_F(ArenaTest, AResultIsLeftByALink) {
    GoToArena();
    auto& player = Game.Player();
    int32_t needed = player.GetPlayerLevelProgressionData(player.Level()).ExperienceRequired;
    // Leaves the player one point short of the next level: with 100 required and 40 gathered, 59
    // are given. Any experience from the battle then raises the level while the result is shown.
    player.GiveExperience(needed - player.Experience() - 1, TrackingSource::pvp, "");
    Touch("RaidButton");
    Stage.World.Root.Search("OpponentList/Content")->Child(2).Get<Platform::Button>()->Click();
    Touch("GoButton");
    Touch("Reinforcements/QuestButton");
    while (Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30) && !IsOver()) TapMove();
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }, 20));
    EXPECT_FALSE(CanTap("LevelUp/OkButton")) << "it belongs to the next page";
    // Leaves the result by a link instead of its button, so the celebration of the level has to
    // turn up on the page that follows.
    Meta().ClientLinkHandler->TryHandle("map");
    Stage.Run(2);
    Touch("LevelUp/OkButton");
    Stage.Run(5);
    // This way out, too, has to end what belonged to the battle: the power state is no longer
    // Active, and the music is back at full volume.
    EXPECT_NE(Stage.World.The<PowerManager>().CurrentPowerState, WakeState::Active);
    EXPECT_EQ(Stage.World.The<Platform::Audio>().Playlist("PlaylistController1").Volume(), 1);
}

TEST_F(ArenaTest, ARaidThatBeginsIsNotLeft) {
    GoToArena();
    Touch("RaidButton");
    Stage.World.Root.Search("OpponentList/Content")->Child(0).Get<Platform::Button>()->Click();
    Touch("GoButton");
    // Without an answer the raid stays between tap and battle, which is when going back and
    // closing the game are tried.
    LineIsDown = true;
    Touch("Reinforcements/QuestButton");
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Reinforcements);
    Meta().SettingsClient->CloseGame();
    Stage.Run(0.5);
    EXPECT_EQ(World.Callbacks.Quits, 0) << "It is paid for.";
    // Declines the question that closing has raised; the raid then goes on as soon as the line is
    // back.
    Touch("UrgentNotifications/NoButton");
    LineIsDown = false;
    EXPECT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 30)) << State();
}

TEST_F(ArenaTest, WithoutAPassNoGemsAreSpentUnasked) {
    GoToArena();
    Touch("RaidButton");
    Stage.World.Root.Search("OpponentList/Content")->Child(0).Get<Platform::Button>()->Click();
    Touch("GoButton");
    // Spends exactly the passes he has, and only now that the reinforcements are open, so it is
    // the button there that meets an empty store.
    Game.Player().TryConsumePvPEnergy(Game.Player().PvPEnergy(), TrackingSource::battle, "");
    int32_t gems = Game.Player().Gems();
    Touch("Reinforcements/QuestButton");
    EXPECT_EQ(Text("YesButton/GemAmount"), "40");
    // Declining costs nothing and leads on to page 0, the shop.
    Touch("Notifications/NoButton");
    EXPECT_EQ(Game.Player().Gems(), gems);
    EXPECT_TRUE(Meta().Navigation->Shows(0)) << "the shop has them, too";
}

TEST_F(ArenaTest, WhoWasRaidedIsNoRivalAnyMore) {
    GoToArena();
    auto season = Season();
    // Marks the first of three rivals as raided, which has to take his row away though the season
    // still lists him.
    season->Opponents[0]->Attacked = true;
    Receive(S2C_PvPRefreshOpponents{.Season = season});
    Stage.Run(0.1);
    Touch("RaidButton");
    EXPECT_THAT(Rivals(), ElementsAre("Garrick", "Hesper"));
    // Row 1 is now the season's third rival, because the raided one has no row. Choosing by the
    // row's index in the season would pick Garrick.
    Stage.World.Root.Search("OpponentList/Content")->Child(1).Get<Platform::Button>()->Click();
    Touch("GoButton");
    EXPECT_EQ(PvP.GetSelectedPvPOpponentInfo()->Name, "Hesper");
    Stage.PressBack();
    Stage.Run(1);

    // The first look is free and the second costs 500 gold. The amount is compared on the button
    // and again in the purse.
    for (int32_t price : {0, 500}) {
        auto before = Rivals();
        int32_t gold = Game.Player().Gold();
        Touch("PvpOpponents/RefreshButton");
        EXPECT_EQ(Text("NormalRefreshButton/Text"), price ? "500" : "Free");
        Stage.TapAt({411, 395});                                            // where each question has its Yes
        Stage.Run(0.5);
        EXPECT_EQ(Game.Player().Gold(), gold - price);
        EXPECT_EQ(Rivals().size(), 3u);
        EXPECT_NE(Rivals(), before);
        // Hesper was chosen before the first look, but new rivals come with nobody chosen.
        EXPECT_FALSE(CanTap("GoButton"));
    }
}

TEST_F(ArenaTest, OtherRivalsArePaidForOnce) {
    GoToArena();
    Touch("RaidButton");
    for (int i = 0; i < 2; i++) {                                           // the first ones of a day are free
        Touch("PvpOpponents/RefreshButton");
        // Set between the two taps, so the first round is answered and only the second is left
        // waiting.
        LineIsDown = i > 0;
        Touch("NormalRefreshButton");
    }
    EXPECT_FALSE(CanTap("PvpOpponents/RefreshButton"));
    // A season that arrives meanwhile is not the awaited answer, so it must not free the button.
    Receive(S2C_PvPAttackedNotification{.Season = Season()});               // which has the old ones
    Stage.Run(2);
    EXPECT_FALSE(CanTap("PvpOpponents/RefreshButton"));
    LineIsDown = false;
    Stage.Run(0.5);
    EXPECT_TRUE(CanTap("PvpOpponents/RefreshButton"));
    LineIsDown = true;
    Touch("PvpOpponents/RefreshButton");
    Touch("NormalRefreshButton");
    // With no answer at all, the button has to come back by itself after this time, or the player
    // could never look again.
    Stage.Run(61);                                                          // the answer is lost
    EXPECT_TRUE(CanTap("PvpOpponents/RefreshButton"));
}

TEST_F(ArenaTest, EachLookForGemsIsDearerButLeavesThePriceInGold) {
    GoToArena();
    Touch("RaidButton");
    // The gems rise from 5 to 10 while the gold stays at "Free". A look that isn't paid in gems
    // does raise the gold, from "Free" to 500, as WhoWasRaidedIsNoRivalAnyMore shows.
    for (auto* gems : {"5", "10"}) {
        Touch("PvpOpponents/RefreshButton");
        EXPECT_EQ(Text("GemRefreshCost"), gems);
        EXPECT_EQ(Text("NormalRefreshButton/Text"), "Free");
        EXPECT_THAT(Text("GemRefreshDescription"), testing::EndsWith("If you pay in gems, the price in gold doesn't rise."));
        Touch("GemRefreshButton");
    }
}

TEST_F(ArenaTest, TheChosenRivalIsFoughtOrNobody) {
    GoToArena();
    Touch("RaidButton");
    Stage.World.Root.Search("OpponentList/Content")->Child(2).Get<Platform::Button>()->Click();
    Stage.Run(0.5);
    auto season = Season();
    auto hesper = season->Opponents.back();
    ASSERT_EQ(hesper->Player->Name, "Hesper");
    // Moves Hesper from the last row to the first, so a choice remembered by row would now mean
    // somebody else.
    std::ranges::reverse(season->Opponents);
    Receive(S2C_PvPInfo{.Seasons = {season}});
    Stage.Run(0.5);
    EXPECT_EQ(Rivals().front(), "Hesper");
    Stage.World.Root.Search("OpponentList/Content")->Child(0).Get<Platform::Button>()->Click();
    season = std::make_shared<Pb::Game::PvPSeason>(*season);
    // The copy made above still lists the same rival, so the one taken from the earlier season is
    // found and removed here.
    std::erase(season->Opponents, hesper);
    Receive(S2C_PvPInfo{.Seasons = {season}});
    Stage.Run(0.5);
    EXPECT_EQ(Rivals().size(), 2u);
    // The list still has two rivals, but the choice goes with the rival and doesn't pass to a
    // neighbour.
    EXPECT_FALSE(CanTap("GoButton"));
}

// While the player was away somebody tried, and lost enough trophies to lift him into another league.
TEST_F(ArenaTest, WhoseRivalHasGoneChoosesAnother) {
    GoToArena();
    Touch("RaidButton");
    Stage.World.Root.Search("OpponentList/Content")->Child(2).Get<Platform::Button>()->Click();
    // The rival is taken away only after this, when the reinforcements are already open. Their
    // button then has to lead back to the list instead of into a battle.
    Touch("PvpOpponents/GoButton");
    auto season = Season();
    season->Opponents.pop_back();
    Receive(S2C_PvPInfo{.Seasons = {season}});
    Stage.Run(0.5);
    Touch("Reinforcements/QuestButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::PvpOpponents); }, 5));
    EXPECT_EQ(Rivals().size(), 2u);
}

TEST_F(ArenaTest, ADefenceLeadsIntoAnotherLeague) {
    GoToArena();
    EXPECT_EQ(Text("MainMenuNavigation/Content/PVP/PvPLeagueName"), "Bronze I");
    Visit("Main");
    auto season = Season();
    // With 30 trophies gained, the bar has to rise from 380 to 410 and so passes the league's
    // limit of 400.
    season->Trophies = 410;
    AddRecord(season->Leagues, &Pb::Game::PvPLeague::LeagueId, std::string("league4"));
    // Copied from an earlier defence to have all its fields filled; the id and the end time make
    // it a new one.
    auto raid = std::make_shared<Pb::Game::PvPHistory>(*PvP.PvPBattleDefences()[0]);
    raid->BattleId = "raid";
    raid->EndTime = CreateTimestamp(World.Clock.Now);
    raid->DefenderTrophyChange = 30;
    Receive(S2C_PvPAttackedNotification{.Result = raid, .Season = season});
    Stage.Run(3);
    int32_t gold = Game.Player().Gold();
    EXPECT_FALSE(CanTap("Notifications/OkButton")) << "not on this page";
    Visit("PVP");
    // The news came in on another page, so the bar starts from the old league and the rise is seen
    // here.
    EXPECT_EQ(Text("MainMenuNavigation/Content/PVP/PvPLeagueName"), "Bronze I");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("Notifications/OkButton"); }, 5));
    // The bar stops at the limit while the prize is shown. Only after the OK does it go on, to 410
    // of the next league's 530.
    EXPECT_EQ(Text("MainMenuNavigation/Content/PVP/PvPLeagueProgressBar/Text"), "400/400");
    Stage.Run(0.5);
    Touch("Notifications/OkButton");
    EXPECT_GT(Game.Player().Gold(), gold);
    EXPECT_EQ(Text("MainMenuNavigation/Content/PVP/PvPLeagueName"), "Silver III");
    Stage.Run(5);
    EXPECT_EQ(Text("MainMenuNavigation/Content/PVP/PvPLeagueProgressBar/Text"), "410/530");
    EXPECT_FALSE(CanTap("Notifications/OkButton"));
}

TEST_F(ArenaTest, ARaidIsShownOnce) {
    GoToArena();
    auto season = Season();
    // With 10 gained, the rise goes from 380 to 390 and stays below 400, so no league's prize gets
    // in its way.
    season->Trophies = 390;
    auto raid = std::make_shared<Pb::Game::PvPHistory>(*PvP.PvPBattleDefences()[0]);
    raid->BattleId = "raid";
    raid->EndTime = CreateTimestamp(World.Clock.Now);
    raid->DefenderTrophyChange = 10;
    Receive(S2C_PvPAttackedNotification{.Result = raid, .Season = season});
    auto bar = [&] { return Text("MainMenuNavigation/Content/PVP/PvPLeagueProgressBar/Text"); };
    EXPECT_TRUE(Stage.RunUntil([&] { return bar() == "390/400"; }, 5));
    // Leaving and coming back must not play the same raid again, which would start the bar below
    // 390.
    Visit("Main");
    Visit("PVP");
    EXPECT_EQ(bar(), "390/400");

    Visit("Main");
    auto old = std::make_shared<Pb::Game::PvPHistory>(*raid);
    old->SeasonId = "season0";
    old->EndTime = CreateTimestamp(World.Clock.Now);
    Receive(S2C_PvPAttackedNotification{.Result = old, .Season = season});
    Visit("PVP");
    EXPECT_EQ(bar(), "390/400") << "a raid of the last season moves nothing";
}

TEST_F(ArenaTest, TheOpenBattleLogGrows) {
    GoToArena();
    Touch("BattleLogButton");
    Touch("BattleLog/Defences");
    auto count = [&] { return Stage.World.Root.Search("DefencesList/Content")->ChildCount(); };
    size_t before = count();
    auto raid = std::make_shared<Pb::Game::PvPHistory>(*PvP.PvPBattleDefences()[0]);
    // An id of its own, so the log has to take it for a further raid and not for the one it was
    // copied from.
    raid->BattleId = "raid";
    Receive(S2C_PvPAttackedNotification{.Result = raid, .Season = Season()});
    Stage.Run(0.5);
    // The row has to appear while the log stays open.
    EXPECT_EQ(count(), before + 1);
}

TEST_F(ArenaTest, WhoeverIsSaidFarewellToLeavesTheRanks) {
    GoToArena();
    Touch("LeaderboardsButton");
    Touch("Leaderboard/Friends");
    auto count = [&] { return Stage.World.Root.Search("Leaderboard/FriendList/Content")->ChildCount(); };
    size_t friends = count();
    Touch("FriendList/RemoveButton");
    Touch("Notifications/YesButton");
    // The row goes as soon as the question is answered, without opening the ranks again.
    EXPECT_EQ(count(), friends - 1);
}

TEST_F(ArenaTest, ASeasonEndsWithAGift) {
    // Not GoToArena, which would tap away the very dialogs this test looks at.
    Begin();
    int32_t gems = Game.Player().Gems();
    Visit("PVP");
    EXPECT_EQ(Text("Notifications/SeasonName"), "First Season");
    Touch("Notifications/OkButton");
    EXPECT_GT(Game.Player().Gems(), gems);
    // True as soon as one league has its overlay, so it tells when the showing of the claimed ones
    // begins, not when it is complete.
    auto isRevealed = [&] {
        return std::ranges::any_of(Stage.World.Root.Search("LeagueRewardsList/Content")->Children(),
                                   [](auto& row) { return row->Search("ClaimedOverlay")->Active(); });
    };
    EXPECT_FALSE(isRevealed());                                             // now the new one, whose leagues show what was taken one by one
    EXPECT_TRUE(Stage.RunUntil(isRevealed, 8));
    Touch("Notifications/OkButton");
    // A second visit has to stay quiet, since the season was already paid and the new one
    // introduced.
    Visit("Main");
    Visit("PVP");
    Stage.Run(1);
    EXPECT_FALSE(CanTap("Notifications/OkButton"));
}

TEST_F(ArenaTest, ASeasonPaysAlsoWhereTheServerHasNoWordsForIt) {
    Begin();
    // With its notification gone there is no dialog whose OK could pay, so the visit alone has to
    // bring the gems.
    Game.Configs().notifications.Erase(NotificationDataId("pvp.seasonendrewards"));
    int32_t gems = Game.Player().Gems();
    Visit("PVP");
    EXPECT_GT(Game.Player().Gems(), gems);
}

// Somebody who was away for months: each season has leagues of its own, though they have the same names.
TEST_F(ArenaTest, EachSeasonPaysForItsLeagues) {
    GoToArena();
    // Leaves the page first, so that the seasons arrive elsewhere and their prizes are met on the
    // next visit.
    Visit("Main");
    S2C_PvPInfo info{.Seasons = {Season()}};
    // Opens the current leagues for claiming again, so they stand beside the finished seasons'
    // unclaimed ones.
    for (auto& league : info.Seasons.front()->Leagues) league->Claimed = false;
    for (auto* id : {"season202603", "season202605", "forgotten"}) {         // the last one has left the configuration
        auto& over = *info.Seasons.emplace_back(std::make_shared<Pb::Game::PvPSeason>(
            Pb::Game::PvPSeason{.SeasonId = id, .Status = Pb::Game::PvPSeason::SeasonStatus::Finished, .Trophies = 300}));
        for (auto* league : {"league1", "league2"}) AddRecord(over.Leagues, &Pb::Game::PvPLeague::LeagueId, std::string(league));
    }
    // Forgets the claims made on the way here, so the count below starts at zero.
    World.Requests.All.clear();
    Receive(info);
    Visit("PVP");
    for (int dialogs = 0; dialogs < 3; dialogs++) {
        Stage.RunUntil([&] { return CanTap("Notifications/OkButton"); });
        Stage.Run(1);
        EXPECT_EQ(Stage.TextOf("GemsAmount"), Format("{0}", Game.Player().Gems())) << "the purse follows each prize";
        Touch("Notifications/OkButton");
    }
    std::map<std::string, int> paid;
    // Counted by season: league1 and league2 occur in each, so a claim remembered by league alone
    // would leave one of the seasons short of its 2.
    for (auto& claim : World.Requests.Of<C2S_PvPLeagueClaimRewards>()) paid[claim.SeasonId.Get()]++;
    EXPECT_EQ(paid["season202603"], 2);
    EXPECT_EQ(paid["season202605"], 2);
    // The same news once more, with leagues still marked as unclaimed, must not open anything
    // again.
    Receive(info);
    Stage.Run(2);
    EXPECT_FALSE(CanTap("Notifications/OkButton")) << "a season begins once";
}

// Its prize waits while the bar moves, and is shown when it stands.
TEST_F(ArenaTest, ALeagueIsCelebratedThoughTheBarMoves) {
    GoToArena();
    Visit("Main");
    auto season = Season();
    auto own = FindRecord(season->Leagues, &Pb::Game::PvPLeague::LeagueId, PvP.GetCurrentPvPLeague()->Id);
    ASSERT_TRUE(own);
    own->Claimed = false;
    // A single trophy is enough to set the bar moving while the prize of his own league is still
    // due.
    season->Trophies += 1;
    auto raid = std::make_shared<Pb::Game::PvPHistory>(*PvP.PvPBattleDefences()[0]);
    raid->BattleId = "raid";
    raid->EndTime = CreateTimestamp(World.Clock.Now);
    raid->DefenderTrophyChange = 1;
    Receive(S2C_PvPAttackedNotification{.Result = raid, .Season = season});
    Visit("PVP");
    EXPECT_TRUE(Stage.RunUntil([&] { return CanTap("Notifications/OkButton"); }));
}

TEST_F(ArenaTest, ALeagueStopsGlowingWhenItIsReached) {
    GoToArena();
    LeagueBar bar;
    bar.Bind(*Stage.World.Root.Search("MainMenuNavigation/Content/PVP"));
    bool skip = false;
    // Run directly, without a message or a page change, from 390 to 410 and so across the limit of
    // 400.
    auto rise = Stage.World.Coroutines.Start("Rise", bar.Win(Meta(), 390, 410, skip, false));
    EXPECT_TRUE(Stage.RunUntil([&] { return bar.Glow->ActiveSelf(); }));
    // The coroutine works on bar, which lives in this test, so it has to be over before the test
    // returns.
    EXPECT_TRUE(Stage.RunUntil([&] { return !rise; }));
    EXPECT_FALSE(bar.Glow->ActiveSelf());
}

TEST_F(ArenaTest, TheDefenceIsChanged) {
    GoToArena();
    auto before = PvP.PvpParty().Heroes();
    Touch("col/Fort");
    Touch("Fort/PartyEditButton");
    Meta().SettingsClient->AdvancedFiltering = true;
    // The option is set behind the settings page's back, so its change has to be announced by
    // hand.
    Meta().SettingsClient->AdvancedFilteringChanged();
    Stage.Run(0.1);
    Touch("Fort/FilterButton");
    EXPECT_TRUE(CanTap("Fort/ResetButton"));
    Stage.PressBack();                                                      // closes the filter alone
    Stage.Run(0.5);
    EXPECT_FALSE(CanTap("Fort/ResetButton"));
    EXPECT_TRUE(CanTap("Fort/PartyReadyButton"));
    auto slots = Stage.World.Root.Search("Fort/MainContent")->Search("PartySlots");
    // Slots are counted from 1 and the party's heroes from 0: touching slot 2 empties Heroes()[1].
    auto touch = [&](int32_t slot) {
        slots->Search(Format("Slot{0}/HeroCard", slot))->InChildren<Platform::Button>()->Click();
        Stage.Run(0.1);
    };
    touch(2);
    // The place stays empty; the heroes behind it don't move up.
    EXPECT_TRUE(PvP.PvpParty().Heroes()[1].IsEmpty());
    // Takes out the first hero as well. Without a leader the party can't be left, so going back
    // must keep the fort open.
    touch(1);
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Fort)) << "nobody leads it";
    while (CanTap("Notifications/OkButton")) Touch("Notifications/OkButton");
    slots->Search("Slot1/BG")->Get<Platform::Button>()->Click();            // the last one comes back
    Stage.Run(0.1);
    Touch("Fort/PartyReadyButton");
    EXPECT_EQ(PvP.PvpParty().Heroes()[0], before[0]);
    EXPECT_EQ(PvP.PvpParty().Heroes()[1], HeroId());
    // Outside editing, the same touch opens the hero's page and leaves the party as it is.
    touch(3);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
    Stage.PressBack();
    Stage.Run(0.5);

    int32_t level = Game.Player().PvPFortLevel();
    Touch("Fort/UpgradeButton");
    EXPECT_EQ(Game.Player().PvPFortLevel(), level + 1);
}

TEST_F(ArenaTest, ADoubleTapIsOneTouch) {
    GoToArena();
    Touch("col/Fort");
    TouchTwice("Fort/PartyEditButton");
    // Were the second tap to count, it could end the editing that the first one has just begun.
    EXPECT_TRUE(Meta().Fort->EditingPvPParty());
    TouchTwice("Fort/PartyReadyButton");
    EXPECT_FALSE(Meta().Fort->EditingPvPParty());
    int32_t level = Game.Player().PvPFortLevel();
    // Even at 0.6 seconds apart the two taps may buy only one level.
    TouchTwice("Fort/UpgradeButton", 0.6);
    EXPECT_EQ(Game.Player().PvPFortLevel(), level + 1);
    TouchTwice("Fort/ScreenBackground");
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None) << "the ranks lie below it";

    Touch("RaidButton");
    TouchTwice("PvpOpponents/RefreshButton");
    // The question has to stay open: the second tap may neither answer nor close it.
    EXPECT_TRUE(CanTap("NormalRefreshButton"));
    Stage.PressBack();
    Stage.Run(0.5);
    Stage.World.Root.Search("OpponentList/Content")->Child(2).Get<Platform::Button>()->Click();
    TouchTwice("PvpOpponents/GoButton");
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Reinforcements) << "it is the next button that starts the raid";
}

TEST_F(ArenaTest, ASoldHeroIsNotCalledBackToTheDefence) {
    GoToArena();
    auto before = PvP.PvpParty().Heroes();
    Touch("col/Fort");
    Touch("Fort/PartyEditButton");
    auto heroes = Game.Player().HeroCollection().CollectedHeroes();
    auto& sale = *Game.Metagame().FusionEngine;
    // Dereferenced unchecked, so the collection has to hold at least one hero that can be sold.
    HeroId guest = *std::ranges::find_if(heroes, [&](auto& hero) { return sale.CanSellHero(hero); });
    // The guest is the last to leave the party, so he is the one whom an empty place would call
    // back first.
    for (auto& hero : {before[1], guest, guest}) {                          // one goes, the guest comes and goes
        Meta().Fort->Touch(hero, true);
        Stage.Run(0.1);
    }
    ASSERT_TRUE(sale.TrySellHeroes({guest}));
    Stage.Run(0.5);
    Touch("Fort/PartySlots/Slot2/BG");
    // With the guest sold, the place has to call back the hero who left before him, which restores
    // the party as it was.
    EXPECT_EQ(PvP.PvpParty().Heroes(), before);
}

TEST_F(ArenaTest, AnExplanationOutlastsANoteThatGoes) {
    GoToArena();
    // The note is sent first, so it is still up when the explanation opens and goes while that is
    // being read.
    Hub->NotificationHandler->Send(NotificationDataId("CopyToClipboard"), {.Variables = {"a name"}});
    Touch("WinStreakButton");
    Stage.Run(5);
    EXPECT_THAT(Stage.Texts(), Contains(Field(&::Stage::ReadText::Text, "Victories in a row make your party stronger.")));
}
