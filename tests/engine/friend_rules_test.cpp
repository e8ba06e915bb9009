/*
 * Plays the friend rules through a TestGame. A test hands the game the lists and answers a server
 * would send, or calls the FriendEngine directly, and then looks at the engine's id lists, the
 * player's honor, the notifications told and the requests made. Told() returns what came since it
 * was last asked and empties it, so a bare call clears the slate before a step. Steps written as
 * lambdas take their game as a parameter, since ExpectRepeatable gets them too.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/clock.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/records.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

const FriendId ida("ida"), bo("bo"), cy("cy"), di("di");

// Makes the server's list of full friends from pairs of an id and the honor waiting to be
// collected. Invites, requests and reinforcements stay empty until a test fills them in.
FriendsRefreshedAction List(const std::vector<std::pair<std::string, int32_t>>& friendsWithHonor) {
    FriendsRefreshedAction list;
    for (auto& [id, honor] : friendsWithHonor) AddRecord(list.Friends, &Pb::Game::FriendState::PlayerId, id).CollectableHonor = honor;
    return list;
}

struct FriendRulesTest : testing::Test {
    TestGame Game;
    FriendEngine& Friends = *Game.Metagame().FriendEngine;
};

TEST_F(FriendRulesTest, TheServersListsDecideWhoIsWho) {
    auto list = List({{"ida", 5}});
    list.ReceivedInvites = {"ida", "bo"};                                   // the first list counts
    list.SentRequests = {"cy"};
    list.Reinforcements = {"di"};
    Game.Do(list);
    // FriendIds takes in friends, inviters and those invited, but not di, who is a mere
    // reinforcement. ReinforcementIds leaves out bo and cy, who are not friends yet. The invite
    // from ida is dropped, as ida already stands among the friends.
    EXPECT_THAT(Friends.FriendIds(), ElementsAre(ida, bo, cy));
    EXPECT_THAT(Friends.ReinforcementIds(), ElementsAre(ida, di));
    EXPECT_EQ(Friends.Friends().At(ida)->CollectableHonor, 5);
    auto hero = Friends.Friends().At(di)->HeroId;

    // The new list replaces the old one: ida and cy go, and bo turns from inviter to friend.
    // Though di is on no list any more, the entry stays as Removed with the same hero.
    Game.Do(List({{"bo", 0}}));
    EXPECT_THAT(Friends.FriendIds(), ElementsAre(bo));
    EXPECT_EQ(Friends.Friends().At(di)->Status, FriendStatus::Removed);
    EXPECT_EQ(Friends.Friends().At(di)->HeroId, hero);                      // which may be in the party
}

TEST_F(FriendRulesTest, TheBestHelpersComeFirst) {
    Friends.GenerateDummyFriends();
    EXPECT_EQ(Friends.ReinforcementIds().size(), Game.Config().globals->DummyReinforcementHeroIds.size());
    PlayerInfoUpdateAction players;
    const std::tuple<const char*, const char*, int32_t> leaders[] = {
        {"ida", "FireBrakka3", 9}, {"bo", "DarkNyx2", 1}, {"cy", "DarkNyx2", 2}, {"di", "DarkNyx2", 3}};
    for (auto& [id, hero, level] : leaders) {
        auto& info = AddRecord(players.Players, &Pb::Game::PublicPlayerInfo::PlayerId, std::string(id));
        info.LeaderHeroDataId = hero;
        info.LeaderHeroLevel = level;
        info.LeaderHeroAlignmentId = "ha1";
    }
    Game.Do(players);
    auto list = List({{"ida", 0}, {"bo", 0}, {"cy", 0}});
    list.Reinforcements = {"di"};
    list.Friends[2]->CooldownUntil = Game.Clock.Now + 1;
    Game.Do(list);
    // Whoever is on cooldown comes last, for now cy. Friends go before a mere reinforcement, so bo
    // at level 1 beats di at level 3 with the same hero. Between friends the hero counts for more
    // than its level: bo with DarkNyx2 at 1 stands before ida with FireBrakka3 at 9.
    EXPECT_THAT(Friends.SortedReinforcementIds(), ElementsAre(bo, ida, di, cy));
    Game.Clock.Now++;
    // CooldownUntil was Now + 1, so the cooldown is over in the very moment the clock reaches it.
    // Then cy leads bo, level 2 against 1 with the same hero.
    EXPECT_THAT(Friends.SortedReinforcementIds(), ElementsAre(cy, bo, ida, di));
}

// A list that the server made before it heard of the collection still has the honor.
TEST_F(FriendRulesTest, HonorIsCollectedOnce) {
    auto collect = [](TestGame& game) {
        game.Do(List({{"ida", 25}}));
        game.Metagame().FriendEngine->CollectHonorPoints(ida, "collect");
    };
    int32_t honor = Game.Player().Honor();
    collect(Game);
    EXPECT_EQ(Game.Player().Honor(), honor + 25);
    EXPECT_THAT(Game.Requests.Last<C2S_FriendsCollectHonor>().FriendIds, ElementsAre("ida"));
    ExpectRepeatable(Game, collect);
    // The server's list says 25 both times. After Pass(4) ForgetCollectedHonor still holds on to
    // the collection and the honor shows as 0; after one more, 5 in all, it lets go and the 25 of
    // the next list count again.
    for (auto [later, expected] : {std::pair(4, 0), {1, 25}}) {
        Game.Clock.Pass(later);
        Friends.ForgetCollectedHonor();
        Game.Do(List({{"ida", 25}}));
        EXPECT_EQ(Friends.Friends().At(ida)->CollectableHonor, expected);
    }
}

TEST_F(FriendRulesTest, AcceptingBringsHonor) {
    auto accept = [](TestGame& game) {
        FriendsRefreshedAction list;
        list.ReceivedInvites = {"ida"};
        game.Do(list);
        game.Metagame().FriendEngine->AcceptFriend(ida);
    };
    int32_t honor = Game.Player().Honor();
    accept(Game);
    EXPECT_EQ(Game.Player().Honor(), honor + 10);
    EXPECT_EQ(Friends.GetFriendCount(), 0);                                 // until the server's next list
    // FriendIds lists inviters as well, so an empty list shows that the accepted invitation is
    // used up at once.
    EXPECT_THAT(Friends.FriendIds(), IsEmpty());
    ExpectRepeatable(Game, accept);

    // With room for no friend at all the next acceptance must be refused, and the player is told
    // that his own list is full.
    Game.Config().playerLevelProgression.At(Game.Player().Level()).MaxFriendCount = 0;
    Game.Told();
    Friends.AcceptFriend(ida);
    EXPECT_THAT(Game.Told(), ElementsAre("Friends.Invited.FullSelf"));
}

TEST_F(FriendRulesTest, AnswersAboutStrangersAreTold) {
    Game.Told();
    FriendsInviteResultAction invited;
    invited.FriendId = ida;
    Game.Do(invited);
    invited.Result = int32_t(S2C_FriendsInviteResult::ResultCode::Success);
    Game.Do(invited);
    FriendsAcceptErrorAction refused;
    refused.FriendId = ida;
    // With Remove set the refusal also clears the invitation away: a FriendInviteDeniedEvent
    // follows the notice and a C2S_FriendsRemove goes to the server.
    refused.Remove = true;
    Game.Do(refused);
    EXPECT_EQ(Game.Last<InfoEvent>()->NotificationId, NotificationDataId("Friends.Accept.Error"));
    EXPECT_THAT(Game.Told(), ElementsAre("Friends.Invite.Error", "Friends.Invite.Success", "Friends.Accept.Error",
                                         "FriendInviteDeniedEvent"));
    EXPECT_EQ(Game.Requests.Last<C2S_FriendsRemove>().FriendId, "ida");
}

TEST_F(FriendRulesTest, ARefusalSaysWhy) {
    // Gives the reason as the player would read it. A key without a text comes out as the key
    // itself, and its underscores give it away.
    auto why = [this] { return Format("{0}", Game.Last<InfoEvent>()->DescriptionVariables.at(0)); };
    for (int32_t result : {0, 1, 2, 3}) {
        FriendsInviteResultAction invited;
        invited.FriendId = ida;
        invited.Result = result;
        Game.Do(invited);
        EXPECT_THAT(why(), Not(HasSubstr("_"))) << "a key without a text";
    }
    for (auto* reason : {"not_requester", "self_friends_full", "out_of_sync", "requester_friends_full", "generic"}) {
        FriendsAcceptErrorAction refused;
        refused.LocalizationKey = Format("friends_accept_error_{0}", reason);
        Game.Do(refused);
        EXPECT_THAT(why(), Not(HasSubstr("_"))) << "a key without a text";
    }
}

TEST_F(FriendRulesTest, RemovingNeedsAYes) {
    FriendsRefreshedAction list = List({{"ida", 0}});
    list.ReceivedInvites = {"bo"};
    list.SentRequests = {"cy"};
    Game.Do(list);
    const std::tuple<FriendId, const char*, const char*> cases[] = {{ida, "Friends.Remove", "FriendRemovedEvent"},
                                                                    {bo, "Friends.Deny", "FriendInviteDeniedEvent"},
                                                                    {cy, "Friends.CancelInvite", "FriendRemovedEvent"}};
    for (auto& [id, question, answer] : cases) {
        Game.Told();
        Game.Requests.All.clear();
        RemoveFriendAction remove;
        remove.FriendId = id;
        Game.Do(remove);
        auto asked = Game.Last<InfoEvent>();
        EXPECT_THAT(Game.Told(), ElementsAre(question));
        // Calls[1] is the no and Calls[0] the yes. The no comes first, to show that it sends
        // nothing; the same question can then still be answered with yes.
        asked->Calls.at(1)();
        EXPECT_THAT(Game.Told(), ElementsAre("FriendInviteDeclineCanceledEvent"));
        EXPECT_THAT(Game.Requests.All, IsEmpty());
        asked->Calls.at(0)();
        EXPECT_THAT(Game.Told(), ElementsAre(answer));
        EXPECT_EQ(Game.Requests.Last<C2S_FriendsRemove>().FriendId, id.StringValue());
    }
    EXPECT_THAT(Friends.FriendIds(), IsEmpty());
}

TEST_F(FriendRulesTest, FollowsAFewOthers) {
    Game.Config().globals->FollowMaxCount = 1;
    auto follow = [](TestGame& game) { game.Metagame().FriendEngine->TryFollowPlayer(ida); };
    EXPECT_FALSE(Friends.TryFollowPlayer(Game.Player().Id()));
    follow(Game);
    EXPECT_TRUE(Game.Player().IsFollowingPlayer(ida));
    ExpectRepeatable(Game, follow);
    EXPECT_FALSE(Friends.TryFollowPlayer(bo));
    Game.Settle();
    EXPECT_EQ(Game.Last<FollowPlayerEvent>()->ReasonId, "Follow.Limit");
    EXPECT_TRUE(Friends.TryUnfollowPlayer(ida));
    EXPECT_FALSE(Friends.TryUnfollowPlayer(ida));
}

TEST_F(FriendRulesTest, DonationsCountForTheWeek) {
    Game.Clock.Now = ParseDate("2025-01-05 20:00");                         // a Sunday
    // The week begins on Monday at 00:00, here 2024-12-30. Whoever was last active in that very
    // minute keeps the 7 donations; a minute earlier, at 23:59 on the Sunday before, they belong
    // to the last week and count as 0.
    const std::pair<const char*, int32_t> cases[] = {{"2025-01-05 19:00", 7}, {"2024-12-30 00:00", 7}, {"2024-12-29 23:59", 0}};
    for (auto& [lastActive, count] : cases) {
        Pb::Game::PublicPlayerInfo info;
        info.GuildDonationCount = 7;
        info.LastActive = ParseDate(lastActive);
        EXPECT_EQ(Friends.ClampedDonationCount(info), count) << lastActive;
    }
}

TEST_F(FriendRulesTest, OthersSeeALeaderAlways) {
    // With no party there is no leader, so the first dummy hero fills the place and the player's
    // own info still names one.
    auto own = Friends.TryGetPlayerInfo("veteran");
    EXPECT_EQ(own->LeaderHeroDataId, Game.Config().globals->DummyReinforcementHeroIds[0].StringValue());       // no party is loaded yet
    EXPECT_EQ(own->Rank, 25);
    EXPECT_EQ(Friends.TryGetPlayerInfo("ida"), nullptr);
    EXPECT_THAT(Game.Requests.All, IsEmpty());

    auto& parties = *Game.Metagame().PartyEngine;
    parties.LoadParties();
    auto& leader = Game.Metagame().HeroEngine->GetHero(parties.Parties().at(0).Leader());
    leader.SetAbilityLevel(3);
    leader.SetComboAbilityLevel(2);
    own = Friends.TryGetPlayerInfo("veteran");
    EXPECT_EQ(own->LeaderHeroDataId, leader.HeroDataId.StringValue());
    EXPECT_EQ(own->LeaderHeroAbilityLevel, 3);
    EXPECT_EQ(own->LeaderHeroComboAbilityLevel, 2);
}

}
