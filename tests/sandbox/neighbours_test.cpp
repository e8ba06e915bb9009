/*
 * Plays the player's social life (friends, guild, arena, guild boss, maze) against
 * Sandbox::Neighbours and checks the engine's view as well as the records the neighbours keep.
 * NeighboursTest carries each recorded request to Sandbox::TakeRequest by hand and feeds the
 * answers back through GameMessages, whereas ArenaRun, ChampionRun and PlayerRun build on
 * AnsweredRun and wait with PollUntil() and Rest(). An engine call sends its request at once, but
 * what depends on the answer can be checked only after Talk() or Rest(). Time moves when a test
 * moves the clock, and what the neighbours do unasked is fetched through LiveOn(), Raid() or
 * Meet(). Some tests change the neighbours' public fields directly to set up a case.
 */
#include "sandbox/neighbours.h"

#include "client/shell/game_messages.h"
#include "engine/config/event_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "sandbox/game_data.h"
#include "sandbox/requests.h"
#include "tests/support/answered_run.h"

#include <gmock/gmock.h>

#include <set>

using namespace Qor;
using namespace Qor::Engine;
using testing::Contains;
using testing::IsEmpty;

namespace {

// The rules and the small game's server, which answers everything at once.
struct NeighboursTest : testing::Test {
    // Declared before Messages, which is built from Game.Game: members are initialised in the
    // order of their declaration.
    TestGame Game;
    Client::GameMessages Messages{Game.Game};
    Sandbox::Neighbours Neighbours{Sandbox::Messages(), Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes())};
    std::string State = Game.FirstState;
    // Index of the first request not answered yet. Requests stay in Game.Requests.All, so this is
    // what keeps Talk() from answering one twice.
    size_t Answered = 0;

    NeighboursTest() {
        // Set before the first message goes out, so that the game and the neighbours reckon from
        // the same moment.
        Game.Clock.Now = Sandbox::Now();
        Game.Game.Dispatcher.Send(Pb::Messages::C2S_GameStarted());
        Talk();
    }
    std::vector<std::string> Talk() {                                       // until nobody has anything left to say
        // The size is read anew on every pass, because handling an answer may make the game send
        // further requests, and these are to be answered in the same call.
        while (Answered < Game.Requests.All.size()) {
            auto request = Game.Requests.All[Answered++];
            for (auto& answer : Sandbox::TakeRequest(request.MessageId, request.Bytes, State, Neighbours))
                EXPECT_TRUE(Messages.OnMessage(answer.Id, answer.Record)) << answer.Id;
            Game.Settle();
        }
        return Game.Told();
    }
};

TEST_F(NeighboursTest, FriendsComeAndGo) {
    auto& friends = *Game.Metagame().FriendEngine;
    ASSERT_GT(friends.GetFriendCount(), 0);
    auto first = friends.FriendIds()[0];
    friends.FetchPlayerInfo(first.StringValue());
    EXPECT_THAT(Talk(), Contains("PlayerInfoReceivedEvent"));
    friends.RequestFriendInfos();
    Talk();
    EXPECT_NE(friends.GetFriendName(first), "Unknown");

    // Both are read before anything is collected or removed, as the later checks compare with
    // them.
    int32_t honor = Game.Player().Honor(), count = friends.GetFriendCount();
    friends.CollectHonorPoints(first, "collect");
    // Checked before Talk(): the honor has to rise at once, without waiting for an answer.
    EXPECT_GT(Game.Player().Honor(), honor);
    friends.RemoveFriend(first);
    Talk();
    EXPECT_EQ(friends.GetFriendCount(), count - 1);
    friends.InviteFriend(first);
    EXPECT_THAT(Talk(), Contains("Friends.Invite.Success"));
    EXPECT_EQ(friends.GetFriendCount(), count);
    // The message is sent directly, in place of a whole dungeon played with the friend at his
    // side.
    Game.Game.Dispatcher.Send(Pb::Messages::C2S_FriendsUse{.FriendId = first.StringValue()});
    Talk();
    EXPECT_FALSE(friends.GetFriendAvailability(first));                     // he rests after a dungeon
}

TEST_F(NeighboursTest, AGuildTakesThePlayerIn) {
    auto& guilds = *Game.Metagame().GuildEngine;
    auto& fuse = *Game.Metagame().GuildFuseEngine;
    ASSERT_FALSE(guilds.GuildSuggestions.empty());
    guilds.JoinGuild(guilds.GuildSuggestions[0]);
    EXPECT_THAT(Talk(), Contains("Guild.Join.Success"));
    ASSERT_TRUE(guilds.IsGuildMember(Game.Player().Id().StringValue()));
    EXPECT_FALSE(guilds.GetSortedGuildReinforcementIds().empty());
    size_t said = guilds.GuildFeed().size();
    guilds.GuildChat("Good evening");
    Talk();
    // Exactly one more entry, the player's own. A reply would need LiveOn(), which is not called
    // here.
    EXPECT_EQ(guilds.GuildFeed().size(), said + 1);

    ASSERT_FALSE(fuse.GuildFuseRequests().empty());
    auto request = fuse.GuildFuseRequests()[0];
    EXPECT_TRUE(fuse.GuildFuseRequestDonate(request->RequesterId, {HeroId("h10")}));
    Talk();
    // Read from the entry fetched before the donation, so the news must reach this same object and
    // not only a new list.
    EXPECT_GT(request->DonatedExperience, 0);
    fuse.GuildFuseRequestPost(HeroId("h9"));
    Talk();
    EXPECT_EQ(fuse.GuildFuseRequestHeroId(), HeroId("h9"));

    auto& boss = *Game.Metagame().GuildBossEngine;
    boss.LoadGuildBossInfo(boss.GetActiveGuildBossEvent());
    EXPECT_THAT(Talk(), Contains("GuildBossInfoUpdatedEvent"));
    // This rank counts from one, hence the subtraction: rank 1 is found at Guilds[0]. OwnRank of
    // the PvP leaderboard below counts from zero and is used as an index unchanged.
    EXPECT_EQ(boss.GuildBossLeaderboard.Guilds[size_t(boss.GuildBossLeaderboardRank()) - 1], guilds.GetGuildId());
    guilds.LoadGuildPvPLeaderboard();
    Talk();
    EXPECT_EQ(guilds.GuildPvPLeaderboard.Guilds[size_t(guilds.GuildPvPLeaderboard.OwnRank)], guilds.GetGuildId());
    EXPECT_GT(guilds.GetGuildTrophies(), 0);
}

// Nobody has to be asked: who writes to a guild comes in, who needs help gets it, who speaks hears an answer.
TEST_F(NeighboursTest, TheOthersLiveOn) {
    auto& guilds = *Game.Metagame().GuildEngine;
    auto& fuse = *Game.Metagame().GuildFuseEngine;
    // Lets the given seconds go by, then delivers what the neighbours have done meanwhile and
    // answers whatever the game says to it. The clock counts milliseconds, so pass(20) adds 20000.
    auto pass = [&](int64_t seconds) {
        Game.Clock.Now += seconds * 1000;
        // Holds the neighbours' time at the game's clock. The value is captured, not the clock, so
        // time stands still for them until the next pass.
        Sandbox::Now = [now = Game.Clock.Now] { return now; };
        for (auto& news : Neighbours.LiveOn(Pb::Read<Pb::Game::PlayerState>(State))) EXPECT_TRUE(Messages.OnMessage(news.Id, news.Record));
        Game.Settle();
        Talk();
    };
    // Sandbox::Now is shared beyond this fixture, so the former function is kept for the last line
    // of the test.
    auto realTime = Sandbox::Now;
    ASSERT_TRUE(guilds.TrySendGuildJoinRequest("moonwell", "Hello"));
    Talk();
    pass(20);
    ASSERT_TRUE(guilds.IsGuildMember());
    guilds.GuildChat("Good evening");
    Talk();
    pass(10);
    auto author = guilds.GuildFeed().back()->PlayerId.Get();
    EXPECT_NE(author, Game.Player().Id().StringValue());
    // Equality to the millisecond is possible because pass() has set both clocks to the same
    // moment.
    EXPECT_EQ(Game.Metagame().FriendEngine->TryGetPlayerInfo(author)->LastActive, Game.Clock.Now) << "Who speaks is there.";
    fuse.GuildFuseRequestPost(HeroId("h9"));
    Talk();
    // Nothing can be collected while nobody has helped. Three passes of five seconds later, the
    // same call has to succeed.
    EXPECT_FALSE(fuse.GuildFuseRequestCollect());
    for (int i = 0; i < 3; i++) pass(5);
    EXPECT_TRUE(fuse.GuildFuseRequestCollect());

    // 25 passes of 125 seconds make 3125 seconds, about 52 minutes of guild life.
    for (int i = 0; i < 25; i++) pass(125);
    std::set<std::string> said;
    // insert() reports false for a text that is there already. Entries without text are left out,
    // since two of them would count as a repetition.
    for (auto& entry : guilds.GuildFeed())
        if (!entry->Message.Get().empty()) EXPECT_TRUE(said.insert(entry->Message).second);           // nobody repeats himself
    EXPECT_GT(said.size(), 3u);
    // The last pass alone took 125 seconds, so nobody can meet the limit of one minute unless that
    // pass has refreshed his LastActive.
    for (auto& member : guilds.GuildState()->Members) EXPECT_LE(Game.Clock.Now - member->LastActive, Sandbox::Minute) << "all are there";
    Sandbox::Now = realTime;
}

TEST_F(NeighboursTest, OpponentsWaitInTheArena) {
    auto& pvp = *Game.Metagame().PvPEngine;
    pvp.LoadPvpParty();
    EXPECT_FALSE(pvp.PvPSeasonId().IsEmpty());
    ASSERT_TRUE(pvp.TrySelectPvPOpponent(0));
    EXPECT_GT(pvp.PvPGetOpponentPartyPower(), 0);
    EXPECT_TRUE(pvp.CanStartPvPBattle());
    pvp.PvPRefreshOpponents(true, Game.Player().StateBefore());
    EXPECT_THAT(Talk(), Contains("PvPOpponentsUpdatedEvent"));
    // New opponents undo the choice made above, so one has to be selected again before a battle.
    EXPECT_EQ(pvp.GetSelectedPvPOpponentInfo(), nullptr);
    pvp.PvPLoadLeaderboard();
    Talk();
    EXPECT_FALSE(pvp.PvPLeaderboard().empty());
}

// Battles whose end the server has to know before the player goes on.
struct ArenaRun : AnsweredRun {
    ArenaRun() {
        // Waits until the game has started and its first exchange has settled, so that the values
        // a test reads at its beginning are not still changing.
        PollUntil<GameStartedEvent>();
        Rest();
    }
};

TEST_F(ArenaRun, AnOpponentIsFoughtOnce) {
    auto& pvp = *Game.Metagame().PvPEngine;
    int32_t energy = Game.Player().PvPEnergy(), trophies = pvp.PvPTrophies();
    size_t attacks = pvp.PvPBattleAttacks().size();
    ASSERT_TRUE(pvp.TrySelectPvPOpponent(0));
    ASSERT_TRUE(Game.TryEnterDungeon(DungeonId("arena01")));
    auto finished = PollUntil<PvPDungeonFinishedEvent>();
    ASSERT_TRUE(finished);
    Rest();
    EXPECT_EQ(Game.BattleEngine(), nullptr);
    EXPECT_EQ(Game.Player().PvPEnergy(), energy - 1);
    // Holds for either outcome: a victory must raise the trophies, and a defeat must not.
    EXPECT_EQ(pvp.PvPTrophies() > trophies, finished->Won);
    EXPECT_EQ(pvp.PvPBattleAttacks().size(), attacks + 1);
    EXPECT_TRUE(pvp.PvPInProgressBattleId().empty());
    // Index 0 still names the opponent just fought, who cannot be chosen again, while the next one
    // can.
    EXPECT_FALSE(pvp.TrySelectPvPOpponent(0));
    EXPECT_TRUE(pvp.TrySelectPvPOpponent(1));
}

TEST_F(ArenaRun, AStreakGrowsUntilItHasRunOut) {
    auto& pvp = *Game.Metagame().PvPEngine;
    int32_t opponent = 0;
    // Each pair holds the minutes that pass before a fight and the streak expected after it. The
    // first victory gives 1, another 59 minutes later gives 2, and after 61 minutes the count
    // starts again at 1.
    for (auto [minutes, streak] : {std::pair(0, 1), {59, 2}, {61, 1}}) {
        World.Clock.Now += minutes * Sandbox::Minute;
        // Moves on to the next opponent each time, because one who has been fought cannot be
        // selected again.
        ASSERT_TRUE(pvp.TrySelectPvPOpponent(opponent++));
        ASSERT_TRUE(Game.TryEnterDungeon(DungeonId("arena01")));
        auto finished = PollUntil<PvPDungeonFinishedEvent>();
        ASSERT_TRUE(finished && finished->Won);
        Rest();
        EXPECT_EQ(pvp.PvPWinStreak(), streak);
    }
}

TEST_F(ArenaRun, WhoIsNoRivalAnyMoreIsNotFought) {
    ASSERT_TRUE(Game.Metagame().PvPEngine->TrySelectPvPOpponent(0));
    // Changes the answer to the battle's start before the game sees it: the record is read, its
    // opponents are removed and it is written back. The opponent selected above is then missing
    // from the season, so entering has to end in the failure event and leave no battle behind.
    OnTheWay = [](auto& answer) {
        if (answer.Id == Pb::Messages::S2C_PvPBattleStartResponse::MessageId) {
            auto begun = Pb::Read<Pb::Messages::S2C_PvPBattleStartResponse>(answer.Record);
            begun.Season->Opponents.clear();
            answer.Record = Pb::Write(begun);
        }
        return true;
    };
    ASSERT_TRUE(Game.TryEnterDungeon(DungeonId("arena01")));
    EXPECT_TRUE(PollUntil<PvPFailedToEnterBattleEvent>());
    Rest();
    EXPECT_EQ(Game.BattleEngine(), nullptr);
}

TEST_F(ArenaRun, TheDefenceIsRaidedNowAndThen) {
    auto& pvp = *Game.Metagame().PvPEngine;
    // Lets the neighbours raid if they are due, delivers their news to the game and returns the
    // number of messages. ServerState is read anew each time, so that a raid starts from the
    // latest state.
    auto raid = [&] {
        auto news = Neighbours.Raid(Pb::Read<Pb::Game::PlayerState>(ServerState));
        for (auto& message : news) Messages.OnMessage(message.Id, message.Record);
        Rest();
        return news.size();
    };
    // No raid is due at the beginning. After fifteen minutes one comes, and a second call at the
    // same moment brings none.
    EXPECT_EQ(raid(), 0u);
    World.Clock.Now += 15 * Sandbox::Minute;
    int32_t trophies = pvp.PvPTrophies();
    size_t known = pvp.PvPBattleDefences().size();
    EXPECT_EQ(raid(), 1u);
    ASSERT_EQ(pvp.PvPBattleDefences().size(), known + 1);
    // The engine lists the newest defence first, whereas Neighbours.Defences has it at the back.
    // The change carries its own sign, so adding it is right for a raid won or lost.
    EXPECT_EQ(pvp.PvPTrophies(), trophies + pvp.PvPBattleDefences()[0]->DefenderTrophyChange);
    EXPECT_EQ(pvp.PvPBattleDefences()[0]->Defender->Heroes.size(), 5u);
    EXPECT_EQ(raid(), 0u);
}

TEST_F(ArenaRun, TheTitanIsFoughtForTheGuild) {
    auto& boss = *Game.Metagame().GuildBossEngine;
    auto event = boss.GetActiveGuildBossEvent();
    int32_t energy = Game.Player().GuildBossEnergy(), level = boss.GetGuildBossLevel();
    ASSERT_TRUE(Game.TryEnterDungeon(DungeonId("titan")));
    auto reminder = PollUntil<InfoEvent>();                                 // of potions
    ASSERT_TRUE(reminder);
    Rest();
    // The reminder holds up the entry: the battle goes on only when its first call is made.
    reminder->Calls.at(0)();
    auto finished = PollUntil<GuildBossDungeonFinishedEvent>();
    ASSERT_TRUE(finished);
    Rest();
    EXPECT_EQ(Game.BattleEngine(), nullptr);
    EXPECT_LT(Game.Player().GuildBossEnergy(), energy);
    // The outcome is left open. A victory raises the level by one and sends the boss into hiding,
    // a defeat leaves the level as it was and the boss in sight.
    EXPECT_EQ(boss.GetGuildBossLevel(), level + (finished->Won ? 1 : 0));
    EXPECT_EQ(boss.GuildBossIsHiding(), finished->Won);
}

TEST_F(ArenaRun, TheTitanHidesAfterAWhile) {
    auto& boss = *Game.Metagame().GuildBossEngine;
    EXPECT_FALSE(boss.GuildBossIsHiding());
    // One second more than the time that is left, to be past the border and not on it.
    World.Clock.Pass(boss.GetGuildBossHidingSeconds() + 1);
    Rest();
    EXPECT_TRUE(boss.GuildBossIsHiding());
}

struct ChampionRun : AnsweredRun {
    ChampionRun() : AnsweredRun("champion") {
        PollUntil<GameStartedEvent>();
        Rest();
    }
};

TEST_F(ChampionRun, TheChampionComesBackToHisGuild) {
    auto& metagame = Game.Metagame();
    auto& guilds = *metagame.GuildEngine;
    ASSERT_TRUE(guilds.IsGuildLeader());
    EXPECT_FALSE(guilds.IsGuildMember("edric"));
    guilds.ApproveGuildJoinRequest("edric");
    Rest();
    EXPECT_TRUE(guilds.IsGuildMember("edric"));
    EXPECT_EQ(metagame.FriendEngine->TryGetPlayerInfo("edric")->GuildName, "Emberwatch");
    EXPECT_EQ(guilds.GuildOnlineMembers, guilds.GetGuildMemberCount());
    size_t members = Neighbours.Guild->Members.size();
    // Goes straight to the neighbours, past the engine, to approve the same request a second time.
    // The number of members must not change, or edric would be in the guild twice.
    Neighbours.Take(Pb::Messages::C2S_GuildJoinRequestApprove{.TargetPlayerId = "edric"}, Game.Player().State());
    EXPECT_EQ(Neighbours.Guild->Members.size(), members);
    auto player = Game.Player().State();
    // Only this copy of the player gets the new MazeState, so the maze in the running game stays
    // as it is. One completed dungeon is enough for a rank of his own, which is checked below.
    player.CurrentMazeState = std::make_shared<Pb::Game::MazeState>(Pb::Game::MazeState{.MaxDungeonsCompleted = 1});
    auto answer = Neighbours.Take(Pb::Messages::C2S_MazeLeaderboard(), player);
    auto ranks = Pb::Read<Pb::Messages::S2C_MazeLeaderboard>(answer.at(0).Record);
    for (auto& rank : ranks.Leaderboard->Entries) {
        if (rank->PlayerId == "edric") EXPECT_EQ(rank->Info->GuildName, "Emberwatch");
        if (rank->PlayerId == "champion") EXPECT_FALSE(rank->Info) << "the game knows his name, level and guild";
    }
    EXPECT_GE(ranks.OwnRank, 0);
    guilds.PromotePlayer("edric");
    Rest();
    EXPECT_TRUE(guilds.IsGuildLeader("edric"));

    EXPECT_EQ(metagame.MazeEngine->GetGuildRewards().size(), 2u);
    EXPECT_TRUE(metagame.MazeEngine->TryDonateToReviveRequest(PlayerId("berrin"), ItemDataId("HealLarge")));
    // The maze is reset first and the hero marked as fallen afterwards, so that the request for
    // help belongs to the new maze.
    metagame.MazeEngine->ResetMaze();
    auto fallen = Game.Player().HeroCollection().CollectedHeroes()[0];
    Game.Player().SetMazeHeroesDead({fallen});
    EXPECT_TRUE(metagame.MazeEngine->TryRequestHeroRevive(fallen, [] {}, true));
    Rest();
    EXPECT_TRUE(metagame.MazeEngine->IsRevived(fallen));
    metagame.MazeEngine->RestartMaze([] {});                                // he lives again without it
    Rest();
    // Nobody has claimed the help, yet the request must not stay open once the restart has brought
    // the hero back.
    EXPECT_EQ(Neighbours.ReviveRequests.back()->Status, Pb::Game::MazeReviveRequest::RequestState::Claimed);
    EXPECT_EQ(metagame.VoucherEngine->Vouchers().size(), 3u);               // one is of the harvest, today's
    EXPECT_EQ(metagame.VoucherEngine->GetActiveInboxMessages().size(), 3u);
    OpenStore();
    EXPECT_EQ(metagame.OfferEngine->NewShopOfferCount(), 2);
    EXPECT_EQ(metagame.DynamicEventEngine->GetActiveEvents().size(), 3u);
    EXPECT_EQ(metagame.DailyQuestEngine->GetFirstActiveQuestOrBoost().first, DailyQuestDataId("EnterDungeon"));
}

TEST_F(ChampionRun, NobodyIsLeftWhereHeHasGone) {
    auto& guilds = *Game.Metagame().GuildEngine;
    // Asks the neighbours themselves, because the guild is still looked at after the player has
    // left it.
    auto emberwatch = [&] {
        auto answer = Neighbours.Take(Pb::Messages::C2S_GuildInfo{.GuildId = "emberwatch"}, Game.Player().State());
        return Pb::Read<Pb::Messages::S2C_GuildInfoResponse>(answer.at(0).Record).GuildState;
    };
    // Promoted before he is sent away, so that the check below shows whether he is taken off the
    // leaders as well as the members.
    guilds.PromotePlayer("aldis");
    guilds.KickPlayer("aldis");
    Rest();
    EXPECT_THAT(emberwatch()->Leaders, testing::ElementsAre("champion"));
    EXPECT_EQ(Game.Metagame().FriendEngine->TryGetPlayerInfo("aldis")->GuildName, "");
    EXPECT_EQ(Game.Metagame().GuildFuseEngine->FindFuseRequest(PlayerId("aldis")), nullptr);
    EXPECT_EQ(Game.Metagame().MazeEngine->GetGuildRewards().size(), 2u) << "what he has given stays";
    // Makes aldis the attacker of the next raid, whose record must no longer name his former
    // guild. The fifteen minutes are needed for a raid to be due.
    Neighbours.Avenger = "aldis";
    World.Clock.Now += 15 * Sandbox::Minute;
    Neighbours.Raid(Pb::Read<Pb::Game::PlayerState>(ServerState));
    EXPECT_EQ(Neighbours.Defences.back()->Attacker->GuildName, "");
    Game.Metagame().PvPEngine->PvPLoadLeaderboard();
    Rest();
    for (auto& rival : Game.Metagame().PvPEngine->PvPLeaderboard())
        EXPECT_EQ(guilds.IsGuildMember(rival->PlayerId), rival->GuildName == "Emberwatch") << rival->Name.Get();
    guilds.LeaveGuild();
    Rest();
    auto left = emberwatch();
    EXPECT_EQ(left->Members.size(), 4u);
    EXPECT_EQ(Game.Metagame().FriendEngine->TryGetPlayerInfo("aldis")->GuildName, "Emberwatch") << "he is back there";
    for (auto& member : left->Members) EXPECT_NE(member->PlayerId, "champion");
    // The only leader has gone, so the first of the remaining members has to take his place.
    EXPECT_THAT(left->Leaders, testing::ElementsAre(left->Members.at(0)->PlayerId));
}

TEST_F(ChampionRun, WhatHeHasCollectedDoesNotComeBack) {
    auto& fuse = *Game.Metagame().GuildFuseEngine;
    auto& maze = *Game.Metagame().MazeEngine;
    auto heroes = Game.Player().HeroCollection().CollectedHeroes();
    auto canLearn = [&](auto& id) { return !Game.Metagame().HeroEngine->GetHero(id).IsMaxLevel(); };
    // The request needs a hero who can still gain levels. The collection must hold at least one,
    // since the result of the search is dereferenced directly.
    fuse.GuildFuseRequestPost(*std::ranges::find_if(heroes, canLearn));
    maze.ResetMaze();
    Game.Player().SetMazeHeroesDead({heroes[0], heroes[1]});
    ASSERT_TRUE(maze.TryRequestHeroRevive(heroes[0], [] {}, true));
    Rest();
    // Four visits, ten seconds apart, give the neighbours time to help with both requests.
    for (int visits = 0; visits < 4; visits++) {
        World.Clock.Now += 10'000;
        LiveOn();
        Rest();
    }
    // With the line down, the approval is sent before anything is collected. Its answer therefore
    // arrives after the game has collected both, and tells of calls for help that the game has
    // finished with. These must not be opened again.
    LineIsDown = true;
    Game.Metagame().GuildEngine->ApproveGuildJoinRequest("edric");          // the answer tells all calls for help anew
    ASSERT_TRUE(fuse.GuildFuseRequestCollect());
    ASSERT_TRUE(maze.TryClaimHeroRevive());
    LineIsDown = false;
    Rest();
    EXPECT_FALSE(fuse.HasActiveFuseRequest());
    EXPECT_FALSE(maze.GetActiveReviveRequest());
}

TEST_F(ChampionRun, WhoWritesToNobodyIsNotLeftAlone) {
    auto& guilds = *Game.Metagame().GuildEngine;
    guilds.LeaveGuild();
    Rest();
    ASSERT_TRUE(guilds.GuildCreate({.Name = "Night Owls"}));
    Rest();
    guilds.GuildChat("Is anybody there?");
    Rest();
    // Lets five minutes pass for the neighbours and returns the newest entry of the guild's feed.
    auto wait = [&] {
        World.Clock.Now += 5 * Sandbox::Minute;
        LiveOn();
        Rest();
        return guilds.GuildFeed().back();
    };
    Neighbours.Guild->RankRequirement = 20;                                 // only one without a guild has come as far
    EXPECT_EQ(wait()->PlayerId, "garrick");
    Neighbours.Guild->RankRequirement = 0;
    Neighbours.Guild->Type = Pb::Game::GuildType::closed;
    // The newest entry is still garrick's, which shows that a closed guild has drawn no further
    // request in these five minutes.
    EXPECT_EQ(wait()->PlayerId, "garrick") << "nobody else asks";
    Neighbours.Guild->Type = Pb::Game::GuildType::open;
    EXPECT_EQ(wait()->EntryType, Pb::Game::GuildFeedEntryType::join_request);

    auto isOffered = [&] { return std::ranges::count(guilds.GuildSuggestions, "guild-champion") > 0; };
    // Starting again makes the server send its suggestions anew. The player's own guild is among
    // them while he is in it.
    Game.Dispatcher.Send(Pb::Messages::C2S_GameStarted());
    Rest();
    EXPECT_TRUE(isOffered());
    guilds.LeaveGuild();
    Rest();
    EXPECT_FALSE(isOffered()) << "nobody is left there";
}

TEST_F(ChampionRun, WhoComesBackHasGivenAlready) {
    auto& guilds = *Game.Metagame().GuildEngine;
    auto& fuse = *Game.Metagame().GuildFuseEngine;
    // Donates a hero to aldis and returns whether the player still has that hero afterwards, so
    // false means that the gift was taken.
    auto give = [&](const char* hero) {
        EXPECT_TRUE(fuse.GuildFuseRequestDonate(PlayerId("aldis"), {HeroId(hero)}));
        Rest();
        return Game.Player().HeroCollection().HasHero(HeroId(hero));
    };
    EXPECT_FALSE(give("h11"));
    guilds.LeaveGuild();
    Rest();
    guilds.JoinGuild("emberwatch");
    Rest();
    // The engine accepts this donation too, as it did the first, but h12 has to be in the
    // collection after the answer: leaving and returning does not allow a second gift.
    EXPECT_TRUE(give("h12"));
}

TEST_F(ChampionRun, TheGuildIsPaidForEachTitan) {
    // Counts the claims sent so far, so the checks see repeated claims as well as missing ones.
    auto paid = [&] { return World.Requests.Of<Pb::Messages::C2S_GuildBossClaimReward>().size(); };
    World.Clock.Now += 60 * Sandbox::Day;
    Rest();
    EXPECT_EQ(paid(), 0u);
    // The list is moved out before its routines run, because running one may start others, and
    // adding to the list would disturb the loop.
    for (auto& routine : std::exchange(World.Callbacks.Started, {})) World.Run(std::move(routine));
    Rest();
    // One claim, although sixty days have passed in between.
    EXPECT_EQ(paid(), 1u);
    // The neighbours have to move on to the new arena season together with the player.
    EXPECT_EQ(Game.Metagame().FriendEngine->TryGetPlayerInfo("corvin")->PvpSeason, Game.Metagame().PvPEngine->PvPSeasonId().StringValue());
}

TEST_F(ChampionRun, VictoriesOverTheTitanCountForTheGuild) {
    auto player = Pb::Read<Pb::Game::PlayerState>(ServerState);
    auto victoriesOf = [&](const char* id) {
        // Meet() brings the members' scores up to date, so it has to come before the lookup. The
        // id must belong to a member, as the result is not compared with end().
        Neighbours.Meet(player);
        auto& members = Neighbours.Guild->Members;
        return (*std::ranges::find_if(members, [&](auto& member) { return member->PlayerId == id; }))->GuildBossEventScore;
    };
    player.GuildBossKillCount = 5;
    EXPECT_EQ(victoriesOf("champion"), 5);
    int32_t others = victoriesOf("corvin");
    World.Clock.Now += 7 * Sandbox::Day;
    EXPECT_EQ(victoriesOf("corvin"), others + 3);                           // he is of level 31
    // The kill count belongs to the event named in the player's state. With another event there,
    // the five victories no longer count.
    player.ActiveGuildBossEventId = "titan0";
    EXPECT_EQ(victoriesOf("champion"), 0);
}

TEST_F(ChampionRun, ARaidDuringABattleCountsInItsResult) {
    using namespace Pb::Messages;
    auto player = Pb::Read<Pb::Game::PlayerState>(ServerState);
    Neighbours.Take(C2S_PvPBattleStart{.OpponentId = "garrick"}, player);
    World.Clock.Now += 15 * Sandbox::Minute;
    EXPECT_FALSE(Neighbours.Raid(player).empty());
    Neighbours.Take(C2S_PvPBattleResult{.Time = Sandbox::At(World.Clock.Now)}, player);
    auto& battle = *Neighbours.Attacks.back();
    // The raid changes the player's trophies between start and result, so the record must begin
    // from the changed number. If he starts with 400, loses 10 to the raid and wins 8, it has to
    // say 390 + 8 = 398; with the old 400 it would come to 408.
    EXPECT_EQ(battle.Attacker->Trophies + battle.AttackerTrophyChange, Neighbours.Seasons.back()->Trophies);
    EXPECT_EQ(Neighbours.Meet(player).size(), 1u) << "his guild hears of it";
}

TEST_F(ChampionRun, ABattleChangesTrophiesAsItWasPromised) {
    using namespace Pb::Messages;
    using enum Pb::Game::PvPBattle::Winner;
    auto player = Pb::Read<Pb::Game::PlayerState>(ServerState);
    for (int32_t trophies : {380, 5400})
        for (auto winner : {Attacker, Defender}) {
            Neighbours.Take(C2S_PvPBattleStart{.OpponentId = "garrick"}, player);
            // Sets both sides to the same number after the battle has begun, so that the result
            // must match what the engine calculates for equal opponents. Two levels of trophies
            // and two outcomes make four cases.
            Neighbours.Seasons.back()->Trophies = Neighbours.Battle->Defender->Trophies = trophies;
            Neighbours.Take(C2S_PvPBattleResult{.Winner = winner, .Time = Sandbox::At(World.Clock.Now)}, player);
            EXPECT_EQ(Neighbours.Attacks.back()->AttackerTrophyChange,
                      Game.Metagame().PvPEngine->CalculatePvPMatchmakingScoreChange(trophies, trophies, winner == Attacker));
        }
}

TEST_F(ChampionRun, TheFortHoldsAgainstTheWeak) {
    auto player = Pb::Read<Pb::Game::PlayerState>(ServerState);
    auto levels = [](auto& fighter) {
        int32_t sum = 0;
        for (auto& hero : fighter->Heroes) sum += hero->Level;
        return sum;
    };
    // Cleared so that only the nine raids of this test are counted and judged.
    Neighbours.Defences.clear();
    for (int32_t raid = 0; raid < 9; raid++) {
        World.Clock.Now += 30 * Sandbox::Minute;
        Neighbours.Raid(player);
    }
    EXPECT_EQ(Neighbours.Defences.size(), 9u);
    // Multiplied crosswise to compare with two thirds without rounding. Against 150 levels, an
    // attacker with 99 gives 297 < 300 and must lose, while one with 100 gives 300 and may win or
    // lose.
    for (auto& raid : Neighbours.Defences)
        if (levels(raid->Attacker) * 3 < levels(raid->Defender) * 2)
            EXPECT_EQ(raid->winner, Pb::Game::PvPHistory::Winner::Defender) << raid->Attacker->Name.Get();
}

// What ends on Monday comes again, also to somebody who never closes the game.
TEST_F(ChampionRun, ANewWeekBringsItsNews) {
    auto& summons = *Game.Metagame().SummonEngine;
    EXPECT_TRUE(summons.CheckActiveHighlightedRareSummon());
    // Eight days always contain a Monday, whatever day the test starts on.
    World.Clock.Now += 8 * Sandbox::Day;
    Rest();
    EXPECT_TRUE(summons.CheckActiveHighlightedRareSummon());
}

TEST_F(ChampionRun, DevelopersMoveTheQuests) {
    auto& quests = *Game.Metagame().DailyQuestEngine;
    quests.CheatProgressionAll(100);
    Rest();
    auto isDone = [](auto& quest) { return quest->Stage == Pb::Game::DailyQuestState::QuestStage::Completed; };
    // Looks at the neighbours' own quests, to show that the progress has reached the server and
    // not only the engine. The reset below is checked in the engine.
    EXPECT_TRUE(std::ranges::any_of(Neighbours.Quests, isDone));
    quests.CheatResetCurrent();
    Rest();
    EXPECT_EQ(quests.GetDailyQuestStage(DailyQuestDataId("EnterDungeon")), DailyQuestStage::InProgress);
}

TEST_F(ChampionRun, ApplesAreSoldOnlyAsLongAsTheHarvestLasts) {
    auto& metagame = Game.Metagame();
    auto offers = metagame.OfferEngine->GetLiveopsEvent("harvest");
    ASSERT_TRUE(offers);
    // Compared in whole seconds, so a difference within the same second does not matter.
    EXPECT_EQ(offers->EndTimeMillis() / 1000, metagame.DynamicEventEngine->TryGetEvent("harvest")->EndTimeMs / 1000);
}

// Chests hold apples while the harvest lasts.
TEST_F(ChampionRun, APlayerFillsTheCartOfTheHarvest) {
    auto& metagame = Game.Metagame();
    auto& events = *metagame.DynamicEventEngine;
    // A reference, so the list shows new letters after each chest without being fetched again.
    auto& letters = metagame.VoucherEngine->Vouchers();
    auto isOfTheCart = [](auto& letter) { return letter->Message == "A cart of apples: 50" && letter->Gems == 30; };
    auto open = [&] {
        Game.Player().GiveFreeChest(1);
        metagame.InventoryEngine->OpenFreeChest([] {});
        Rest();
    };
    // Before each of the first four chests the quest must be open and its letter missing; the
    // fourth completes it. A fifth chest is opened afterwards to show that the letter is not sent
    // twice.
    for (int chests = 0; chests < 4; chests++) {
        EXPECT_FALSE(events.IsQuestCompleted("harvest", "cart"));
        EXPECT_TRUE(std::ranges::none_of(letters, isOfTheCart));
        open();
    }
    EXPECT_TRUE(events.IsQuestCompleted("harvest", "cart"));
    open();
    EXPECT_EQ(std::ranges::count_if(letters, isOfTheCart), 1);
}

// Those whom QOR_PLAYER names, too, have a party that may go, and room for what it finds.
struct PlayerRun : AnsweredRun {
    using AnsweredRun::AnsweredRun;
    // testing::Test leaves this pure virtual. The empty body lets a plain TEST create a run itself
    // and choose its player there.
    void TestBody() override {}
};

TEST(Players, EachCanPlayTheNextDungeon) {
    for (auto* player : {"apprentice", "champion"}) {
        PlayerRun run(player);
        run.PollUntil<GameStartedEvent>();
        run.Enter("dung3");
        auto finished = run.PollUntil<NormalDungeonFinishedEvent>();
        ASSERT_TRUE(finished) << player;
        EXPECT_TRUE(finished->Won) << player;
        run.Rest();
    }
}

TEST(Players, ArePaidForTheTitanThatWentWhileTheyWereAway) {
    // The state is changed as the run is set up, so the game starts with an event that is over.
    // The claim has to name that event and not the current one.
    PlayerRun run("champion", [](auto& player) { player.ActiveGuildBossEventId = "titan202603"; });
    run.PollUntil<GameStartedEvent>();
    run.Rest();
    EXPECT_EQ(run.World.Requests.Last<Pb::Messages::C2S_GuildBossClaimReward>().EventId, "titan202603");
}

// Who has won his last lesson finds a shop with goods and letters, in the same evening.
TEST(Players, HearOfOffersOnceTheyHaveLearnedToPlay) {
    PlayerRun run("apprentice", [](auto& state) { state.TutorialStage = "SecondDungeon"; });
    run.PollUntil<GameStartedEvent>();
    run.Rest();
    auto& metagame = run.Game.Metagame();
    // With the tutorial unfinished no offers are loaded. The check gives the one after the dungeon
    // its meaning: they must arrive in the same run, without a new start.
    EXPECT_FALSE(metagame.OfferEngine->IsOffersLoaded());
    run.Enter("dung3");
    ASSERT_TRUE(run.PollUntil<NormalDungeonFinishedEvent>());
    run.Rest();
    EXPECT_TRUE(metagame.OfferEngine->IsOffersLoaded());
    EXPECT_FALSE(metagame.VoucherEngine->GetActiveInboxMessages().empty());
}

}
