/*
 * Walks through menus while answers of the server come in time, come late or are lost. OnTheWay
 * decides about each answer: true lets it through, false keeps it from the client, and a test may
 * store it in Held to deliver it by hand later. A calm visitor shows what a page should say, and
 * the others must end up with the same words and an empty log. Two further tests follow single
 * answers that arrive on another page or concern another player.
 */
#include "client/screens/menu/player_info.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/ui/text.h"
#include "protocol/messages.h"
#include "tests/support/tour.h"

#include <gmock/gmock.h>

using namespace Qor;
using Qor::Engine::PlayerId;
using namespace testing;

namespace {

struct Visitor : Tour {
    std::vector<Sandbox::ServerMessage> Held;
    explicit Visitor(const std::string& player = "champion") : Tour(player) {}
    std::set<std::string> Read() const {                                    // what does not change with time
        std::set<std::string> words;
        // One digit drops the whole text, so counters and timers cannot make two visits differ.
        // The key is kept with the text, so the same word in two places counts twice.
        for (auto& text : Stage.Texts())
            if (text.Text.find_first_of("0123456789") == std::string::npos) words.insert(text.Key + ": " + text.Text);
        return words;
    }
    // Goes there, reads and returns, so that the next way starts from home again.
    std::set<std::string> Look(const std::vector<std::string>& way) {
        Go(way);
        auto words = Read();
        EXPECT_TRUE(GoBack());
        return words;
    }
    void LookInVain(const std::vector<std::string>& way) {                  // as far as there is a way
        try {
            // Go throws when a button on the way is missing, which is to be expected when the
            // answer that would bring it does not come. Going back has to work all the same.
            Go(way);
        } catch (const std::runtime_error&) {}
        EXPECT_TRUE(GoBack());
    }
};

}

TEST(Answers, MayBeLateOrGetLost) {
    const std::vector<std::string> ways[] = {
        {"Navigation/Guild", "LeaderboardButton"},
        {"Navigation/Guild", "FriendsButton", "FriendList/FriendLayout"},
        {"Navigation/PVP", "?Notifications/OkButton", "?Notifications/OkButton", "LeaderboardsButton", "TabManager/Players"},
        {"StoryButton", "DarkMaze", "Maze/TabManager/Leaderboard"},
        {"StoryButton", "GuildBoss", "GuildBossMenu/Tabs/GuildLeaderboard"},
    };
    // Three separate runs take the same ways; the words of the calm one are the measure for the
    // other two.
    Visitor calm, late, lost;
    for (auto* visitor : {&calm, &late, &lost}) visitor->Begin();
    for (auto& way : ways) {
        SCOPED_TRACE(way.back());
        auto words = calm.Look(way);
        // The comma stores the answer first and then returns false, so it is kept for later and
        // does not reach the client now.
        late.OnTheWay = [&](auto& answer) { return late.Held.push_back(answer), false; };
        lost.OnTheWay = [](auto&) { return false; };
        for (auto* visitor : {&late, &lost}) visitor->LookInVain(way);
        auto home = late.Read();
        // Held is emptied before the delivery: OnTheWay still stores answers, and one that arrives
        // during the loop would otherwise grow the vector being walked.
        for (auto& answer : std::exchange(late.Held, {})) late.Messages.OnMessage(answer.Id, answer.Record);
        late.Stage.Run(1);
        // The visitor is back home by now, so answers meant for the page left behind must not
        // change what is shown.
        EXPECT_EQ(late.Read(), home);
        for (auto* visitor : {&late, &lost}) {
            // With answers flowing again, a second visit must show the full page; a request that
            // got no answer may not block the next one.
            visitor->OnTheWay = [](auto&) { return true; };
            EXPECT_EQ(visitor->Look(way), words) << (visitor == &late ? "late" : "lost");
        }
    }
    for (auto* visitor : {&late, &lost}) EXPECT_THAT(visitor->Stage.Log.Take(), IsEmpty());
}

TEST(Answers, OfAGuildFindThePlayerElsewhere) {
    Visitor visitor("veteran");
    visitor.Begin();
    auto isMember = [&] { return visitor.Game.Metagame().GuildEngine->IsGuildMember(); };
    // The first request to join loses its answer, so the player is no member and must be able to
    // ask again.
    visitor.OnTheWay = [](auto&) { return false; };
    visitor.LookInVain({"Navigation/Guild", "FeedList/JoinButton"});
    EXPECT_FALSE(isMember());
    visitor.OnTheWay = [&](auto& answer) { return visitor.Held.push_back(answer), false; };
    visitor.LookInVain({"Navigation/Guild", "FeedList/JoinButton"});        // once more
    visitor.Go({"StoryButton"});
    // Opened before the delivery, so that requests caused by the late answers are answered at
    // once.
    visitor.OnTheWay = [](auto&) { return true; };
    for (auto& answer : std::exchange(visitor.Held, {})) visitor.Messages.OnMessage(answer.Id, answer.Record);
    visitor.Stage.Run(1);
    EXPECT_TRUE(isMember());
    EXPECT_TRUE(visitor.GoBack());
    visitor.Go({"Navigation/Guild"});
    EXPECT_TRUE(visitor.CanTap("GuildFuseRequestButton"));
    EXPECT_THAT(visitor.Stage.Log.Take(), IsEmpty());
}

TEST(Answers, OfSomebodyElseChangeNothing) {
    Visitor visitor;
    visitor.Begin();
    using namespace Pb::Messages;
    // Only the real answer about a player is dropped; the test writes its own in its place, and
    // all others pass.
    visitor.OnTheWay = [](auto& answer) { return answer.Id != S2C_GetPlayerInfo::MessageId; };
    PlayerId stranger("a stranger"), other("another");
    visitor.Hub->MetaClient->PlayerInfo->OpenPlayerInfo(stranger);
    visitor.Stage.Run(1);
    // Delivers a made up answer for the given id and returns the name the open window shows
    // afterwards.
    auto answer = [&](const PlayerId& id, const char* name) {
        S2C_GetPlayerInfo info;
        info.Players.push_back(std::make_shared<Pb::Game::PublicPlayerInfo>(
            Pb::Game::PublicPlayerInfo{.PlayerId = id.StringValue(), .Name = name, .Rank = 7}));
        visitor.Messages.OnMessage(info.MessageId, Pb::Write(info));
        visitor.Stage.Run(0.5);
        return visitor.Stage.At("PlayerInfo/Name").Get<Platform::Text>()->GetText();
    };
    // The window was opened for the stranger, so an answer about someone else must leave its name
    // alone.
    EXPECT_NE(answer(other, "Other"), "Other");
    EXPECT_EQ(answer(stranger, "Stranger"), "Stranger");
    EXPECT_TRUE(visitor.GoBack());
}
