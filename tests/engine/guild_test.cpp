/*
 * Checks how a player joins, founds, leads and leaves a guild, and how the engine keeps what it
 * knows of guilds. GuildTest gives each test a new game with a shortcut to its GuildEngine;
 * MakeGuild() supplies a guild and Answer() a server's reply. Tests send such replies through
 * Game.Do() or call the engine directly, then compare the events told and the requests collected.
 * Both pile up until they are emptied, so a test calls Told() or clears Requests.All before the
 * step it measures.
 */
#include "engine/rules/guild/guild_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/records.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;
using Pb::Game::GuildType;

namespace {

using Ids = std::vector<std::string>;

// The player is "veteran", so he belongs to the guild if that id is listed. Leaders are not
// checked against the members, and the icons 3 and 4 are what the emblem change further down
// starts from.
std::shared_ptr<Pb::Game::GuildState> MakeGuild(const Ids& members, const Ids& leaders = {}) {
    auto guild = std::make_shared<Pb::Game::GuildState>();
    guild->Id = "owls";
    guild->Leaders = leaders;
    guild->Icons = {3, 4};
    for (auto& id : members) AddRecord(guild->Members, &Pb::Game::GuildMember::PlayerId, id);
    return guild;
}

struct GuildTest : testing::Test {
    TestGame Game;
    // Refers into Game and therefore has to be declared after it, as members are initialised in
    // that order.
    GuildEngine& Guild = *Game.Metagame().GuildEngine;
};

// Fits an action that has GuildId and Result; 0 stands for success, other values come from the
// result codes of the matching response.
template<class Action>
Action Answer(int32_t result) {
    Action action;
    action.GuildId = "owls";
    action.Result = result;
    return action;
}

// Screens wait for the answer to their request, so it is told whatever it is.
TEST_F(GuildTest, AnswersToRequestsAreTold) {
    Game.Told();
    auto joined = Answer<GuildJoinAction>(0);
    joined.State = MakeGuild({"veteran", "p2"});
    Game.Do(joined);
    EXPECT_THAT(Game.Told(), ElementsAre("GuildStateReceivedEvent", "GuildJoinResponseEvent", "Guild.Join.Success"));
    EXPECT_EQ(Guild.GetGuildId(), "owls");

    // Back to no guild, and the next answer reports success without bringing a State. The engine
    // turns it into a failure, so that a screen does not go on as if the player had joined.
    Guild.SetGuildState(nullptr);
    Game.Do(Answer<GuildJoinAction>(0));
    EXPECT_NE(Game.Last<GuildJoinResponseEvent>()->Result, 0);              // no success without a guild
    EXPECT_THAT(Game.Told(), ElementsAre("GuildJoinResponseEvent"));
    EXPECT_FALSE(Guild.IsGuildMember());

    // Each answer has its event, but not each refusal has a message: a wrong guild id and a
    // missing lead are told by the event alone.
    Game.Do(Answer<GuildJoinAction>(int32_t(S2C_GuildJoinResponse::ResultCode::GuildFull)));
    EXPECT_THAT(Game.Told(), ElementsAre("GuildJoinResponseEvent", "Guild.Join.GuildFull"));
    Game.Do(Answer<GuildJoinRequestAction>(int32_t(S2C_GuildJoinRequestResponse::ResultCode::InvalidGuildId)));
    EXPECT_THAT(Game.Told(), ElementsAre("GuildJoinRequestResponseEvent"));
    Game.Do(Answer<GuildJoinRequestApproveAction>(int32_t(S2C_GuildJoinRequestApproveResponse::ResultCode::InAnotherGuild)));
    EXPECT_THAT(Game.Told(), ElementsAre("GuildJoinRequestApproveEvent", "Guild.ApproveRequest.InAnotherGuild"));
    Game.Do(Answer<GuildJoinRequestDenyAction>(int32_t(S2C_GuildJoinRequestDenyResponse::ResultCode::NotLeader)));
    EXPECT_THAT(Game.Told(), ElementsAre("GuildJoinRequestDenyEvent"));
}

TEST_F(GuildTest, AsksForAGuildOnceInAWhile) {
    auto ask = [&](int64_t after) {
        Game.Clock.Now += after;
        Game.Requests.All.clear();
        // Kept in a variable because the call has to come before the count; as two arguments of
        // the pair their order would be open.
        bool known = Guild.TryGetGuildInfo("owls") != nullptr;
        return std::pair(known, Game.Requests.Of<C2S_GuildInfo>().size());
    };
    // The times add up: at 5000 ms the first request still counts as on its way, at 5001 it is
    // given up and sent again. Likewise a record is fresh up to 600'000 ms and is asked for anew
    // one later.
    EXPECT_EQ(ask(0), std::pair(false, size_t(1)));
    EXPECT_EQ(ask(5000), std::pair(false, size_t(0)));
    EXPECT_EQ(ask(1), std::pair(false, size_t(1)));
    GuildInfoReceivedAction answer;
    answer.State = MakeGuild({});
    Game.Do(answer);
    EXPECT_EQ(ask(600'000), std::pair(true, size_t(0)));
    EXPECT_EQ(ask(1), std::pair(true, size_t(1)));                          // the old record does until the new one is here
    Guild.TryGetGuildInfo("");
    Guild.TryGetPublicGuildInfo("");
    EXPECT_EQ(Game.Requests.All.size(), 1u);
}

TEST_F(GuildTest, IsNotAskedForWhileItsRankIsOnTheWay) {
    // The action in ranks brings a record of the guild, which is out of date an hour later. load
    // then requests a list that will bring it anyway, so no request of its own goes out until 5001
    // ms have passed without an answer.
    auto expectPatience = [&](auto ranks, auto load) {
        ranks.Guilds.push_back(std::make_shared<Pb::Game::PublicGuildState>(Pb::Game::PublicGuildState{.GuildId = "owls"}));
        Game.Do(ranks);
        Game.Clock.Now += 3'600'000;
        Game.Requests.All.clear();
        load();
        EXPECT_TRUE(Guild.TryGetPublicGuildInfo("owls"));
        EXPECT_THAT(Game.Requests.Of<C2S_GuildPublicInfo>(), IsEmpty());
        Game.Clock.Now += 5'001;                                            // the answer got lost
        Guild.TryGetPublicGuildInfo("owls");
        EXPECT_EQ(Game.Requests.Of<C2S_GuildPublicInfo>().size(), 1u);
    };
    expectPatience(GuildPvPLeaderboardUpdatedAction(), [&] { Guild.LoadGuildPvPLeaderboard(); });
    auto& boss = *Game.Metagame().GuildBossEngine;
    expectPatience(GuildBossInfoUpdatedAction(), [&] { boss.LoadGuildBossInfo(GuildBossEventDataId("titan")); });
}

TEST_F(GuildTest, OpensToWhoMayJoin) {
    struct Case {
        int32_t Members;
        GuildType Type;
        int32_t Rank;
        const char* Refusal;
    };
    // The first two cases break several rules at once, which fixes the order of the checks: full,
    // then not open, then rank. So the closed guild with rank 99 is reported as full. The last two
    // show that a required rank of 25 is met and 26 is not.
    const Case cases[] = {
        {30, GuildType::closed, 99, "Guild.Join.GuildFull"},
        {29, GuildType::request_only, 99, "Guild.Join.GuildNotOpen"},
        {29, GuildType::open, 26, "Guild.Join.RequiredRankNotMet"},
        {29, GuildType::open, 25, nullptr},
    };
    auto join = [](TestGame& game, const Case& test) {
        auto guild = std::make_shared<Pb::Game::PublicGuildState>();
        guild->GuildId = "owls";
        guild->MemberCount = test.Members;
        guild->Type = test.Type;
        guild->RankRequirement = test.Rank;
        auto& guilds = *game.Metagame().GuildEngine;
        guilds.GuildSuggestions = guilds.UpdatePublicGuildStates({guild});
        guilds.JoinGuild(guilds.GuildSuggestions[0]);
    };
    Game.Player().SetGuildDonationCount(3);
    for (auto& test : cases) {
        Game.Told();
        join(Game, test);
        // A full guild is dropped from the suggestions, and that change is told before the
        // refusal.
        if (test.Members == 30) {
            EXPECT_THAT(Game.Told(), ElementsAre("SuggestGuildsEvent", "Guild.Join.GuildFull"));
            EXPECT_THAT(Guild.GuildSuggestions, IsEmpty());
        } else
            EXPECT_THAT(Game.Told(), ElementsAre(test.Refusal ? test.Refusal : "GuildJoinEvent"));
    }
    EXPECT_EQ(Game.Requests.Last<C2S_GuildJoin>().GuildId, "owls");
    EXPECT_EQ(Game.Player().GuildDonationCount(), 0);
    ExpectRepeatable(Game, [&](TestGame& server) { join(server, cases[3]); });
}

TEST_F(GuildTest, FoundingCostsGold) {
    auto found = [](TestGame& game) {
        return game.Metagame().GuildEngine->GuildCreate({"Night Owls", "We wake.", "FI", {1, 2}, GuildType::open, 10});
    };
    int32_t gold = Game.Player().Gold(), cost = Game.Config().globals->GuildCreationGoldCost;
    ASSERT_TRUE(found(Game));
    EXPECT_EQ(Game.Player().Gold(), gold - cost);
    EXPECT_THAT(Game.Requests.Last<C2S_GuildCreate>().Icons, ElementsAre(1, 2));
    ExpectRepeatable(Game, found);
    // Leaves the player a single coin short: from G gold, G - (G - cost + 1) = cost - 1.
    Game.Player().TryConsumeGold(Game.Player().Gold() - cost + 1, {});
    Game.Told();
    EXPECT_FALSE(Guild.CanCreateGuild());
    EXPECT_THAT(Game.Told(), ElementsAre("NotEnoughGold"));
    EXPECT_FALSE(found(Game));
}

TEST_F(GuildTest, LeavingForgetsTheGuild) {
    auto leave = [](TestGame& game) {
        game.Metagame().GuildEngine->SetGuildState(MakeGuild({"veteran", "p2"}));
        // Called to fill the list of helpers; otherwise it might be empty before leaving, and the
        // check below would show nothing.
        game.Metagame().GuildEngine->GetSortedGuildReinforcementIds();
        game.Player().SetGuildDonationCount(3);
        game.Metagame().GuildEngine->LeaveGuild();
    };
    leave(Game);
    EXPECT_EQ(Game.Requests.Last<C2S_GuildLeave>().GuildId, "owls");
    EXPECT_FALSE(Guild.IsGuildMember());
    EXPECT_TRUE(Guild.GuildReinforcements().Empty());
    EXPECT_EQ(Game.Player().GuildDonationCount(), 0);
    ExpectRepeatable(Game, leave);
    Game.Requests.All.clear();
    Guild.LeaveGuild();
    EXPECT_THAT(Game.Requests.All, IsEmpty());
}

TEST_F(GuildTest, LeadersChangeTheirGuild) {
    using Change = void (*)(GuildEngine& guild);
    // The first three are refused with a message, the others are dropped silently, which the null
    // stands for. Members[2] and Leaders[0] are both p3.
    const std::pair<Change, const char*> changes[] = {
        {[](auto& guild) { guild.KickPlayer(guild.GuildState()->Members[2]->PlayerId); }, "Guild.NotLeader"},
        {[](auto& guild) { guild.PromotePlayer("p2"); }, "Guild.NotLeader"},
        {[](auto& guild) { guild.DemotePlayer(guild.GuildState()->Leaders[0]); }, "Guild.NotLeader"},
        {[](auto& guild) { guild.SetGuildDescription("We wake."); }, nullptr},
        {[](auto& guild) { guild.SetGuildType(GuildType::closed); }, nullptr},
        {[](auto& guild) { guild.SetGuildRankRequirement(20); }, nullptr},
        {[](auto& guild) {
             // The preview starts from the guild's icons 3 and 4, the first moves on to 4, and
             // confirming sends 4 and 4.
             guild.ResetGuildIconPreviews();
             guild.GuildIconSelectNext(0);
             guild.ConfirmGuildIcon();
         },
         nullptr},
    };
    for (auto& [change, refusal] : changes) {
        Game.Told();
        Game.Requests.All.clear();
        // Each change is tried twice: while p3 leads alone the player sends nothing, as a second
        // leader he sends one request. The guild is built anew in between, so that no change
        // leaves traces for the next.
        Guild.SetGuildState(MakeGuild({"veteran", "p2", "p3"}, {"p3"}));
        change(Guild);
        EXPECT_THAT(Game.Requests.All, IsEmpty());
        EXPECT_THAT(Game.Told(), testing::ElementsAreArray(refusal ? Ids{refusal} : Ids{}));
        Guild.SetGuildState(MakeGuild({"veteran", "p2", "p3"}, {"p3", "veteran"}));
        change(Guild);
        EXPECT_EQ(Game.Requests.All.size(), 1u);
    }
    EXPECT_THAT(Game.Requests.Last<C2S_GuildUpdate>().Icons, ElementsAre(4, 4));
    // Three leaders leave no room for a fourth, and p4 counts though he is not a member.
    Guild.SetGuildState(MakeGuild({"veteran", "p2", "p3"}, {"veteran", "p3", "p4"}));
    Guild.PromotePlayer("p2");
    EXPECT_THAT(Game.Told(), testing::Contains("Guild.Promote.TooManyLeaders"));
    Guild.KickPlayer("p3");
    Guild.DemotePlayer("p3");
    EXPECT_FALSE(Guild.IsGuildMember("p3"));
    EXPECT_FALSE(Guild.IsGuildLeader("p3"));
}

TEST_F(GuildTest, EmblemsTurnThroughTheirPictures) {
    Guild.GuildIconSelectNext(0);                                           // also for a guild that is to be founded
    EXPECT_THAT(Guild.GuildIconPreviews, ElementsAre(1, 0));
    Guild.SetGuildState(MakeGuild({"veteran"}));
    // Both lists wrap around: the backgrounds have 10 entries, so 9 goes on to 0, and the icons
    // have 11, so 0 goes back to 10.
    Guild.GuildIconPreviews = {9, 0};
    Guild.GuildIconSelectNext(0);
    Guild.GuildIconSelectPrevious(1);
    EXPECT_THAT(Guild.GuildIconPreviews, ElementsAre(0, 10));
    EXPECT_EQ(GuildEngine::GetAvailableGuildIconIds(0).at(9), "GuildEmblemBG_010");
    EXPECT_EQ(GuildEngine::GetAvailableGuildIconIds(1).at(10), "GuildEmblemIcon_010");
}

TEST_F(GuildTest, TellsOfMembersWhoLeft) {
    GuildFeedUpdateAction update;
    using enum Pb::Game::GuildFeedEntryType;
    // Of four entries two are told: chat is no departure, and the player's own leaving is not that
    // of another member. A kick counts like a leave.
    for (auto& [player, type] : {std::pair("p2", chat), {"p2", leave}, {"veteran", leave}, {"p3", kick}}) {
        auto& entry = *update.NewEntries.emplace_back(std::make_shared<Pb::Game::GuildFeedEntry>());
        entry.PlayerId = player;
        entry.EntryType = type;
    }
    Game.Told();
    Game.Do(update);
    EXPECT_EQ(Game.Last<GuildAnotherLeaveEvent>()->PlayerId, PlayerId("p3"));
    EXPECT_THAT(Game.Told(), ElementsAre("GuildFeedUpdatedEvent", "GuildAnotherLeaveEvent", "GuildAnotherLeaveEvent"));
}

// Who has left lends no more, but his hero may be in the party already.
TEST_F(GuildTest, MembersLendTheirHeroes) {
    Guild.SetGuildState(MakeGuild({"veteran", "p2", "p3", "p4"}));
    // Whoever has been used goes to the end of the list, so p2 comes last though he stands before
    // p3 and p4 among the members. The player himself is not listed.
    Game.Player().MarkGuildReinforcementUsed(PlayerId("p2"));
    EXPECT_THAT(Guild.GetSortedGuildReinforcementIds(), ElementsAre(FriendId("p3"), FriendId("p4"), FriendId("p2")));
    Guild.SetGuildState(MakeGuild({"veteran", "p2", "p4"}));
    EXPECT_THAT(Guild.GetSortedGuildReinforcementIds(), ElementsAre(FriendId("p4"), FriendId("p2")));
    EXPECT_NE(Game.Metagame().PartyEngine->GetFriend(FriendId("p3")), nullptr);
    Guild.SetGuildState(nullptr);
    EXPECT_THAT(Guild.GetSortedGuildReinforcementIds(), IsEmpty());
}

}
