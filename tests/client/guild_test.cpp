#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_feed_list.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_engine.h"
#include "protocol/messages.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace testing;
using Pb::Game::GuildFeedEntry;
using Pb::Game::GuildFeedEntryType;

// On the guild page: champion leads a guild, veteran has none.
struct GuildPage : PlayedBattle {
    explicit GuildPage(const std::string& player = "champion") : PlayedBattle(player) {}
    void Open() {
        Begin();
        Stage.Tap("Navigation/Guild");
        Stage.Run(1);
    }
    template<class Message>
    void Push(const Message& message) {
        Messages.OnMessage(Message::MessageId, Pb::Write(message));
        Stage.Run(0.5);
    }
    void Write(const std::string& field, const std::string& text) {
        Stage.Tap(field);
        Stage.Run(0.1);
        Stage.World.The<Platform::Input>().Type(text);
        Stage.Run(0.1);
    }
    std::vector<std::string> Read() const {                                 // all that can be seen
        std::vector<std::string> texts;
        for (auto& text : Stage.Texts()) texts.push_back(text.Text);
        return texts;
    }
};

TEST_F(GuildPage, ShowsWhatIsWrittenAsItIs) {
    Open();
    Write("GuildChatInput", "<b>Stew</b> {0}");
    Stage.Tap("SendButton");
    Stage.Run(2);
    EXPECT_EQ(Game.Metagame().GuildEngine->GuildFeed().back()->Message, "<b>Stew</b> {0}");
    EXPECT_THAT(Read(), Contains("<b>Stew</b> {0}"));
    EXPECT_EQ(Stage.TextOf("GuildChatInput/Typed"), "");
}

// The feed by what each entry says: in its order, without requests that somebody has answered since.
TEST_F(GuildPage, FeedIsInTheOrderOfTime) {
    Open();
    constexpr int64_t hour = 3'600'000;
    Pb::Messages::S2C_GuildFeedInit feed{.GuildId = Neighbours.Guild->Id};
    auto add = [&](const char* words, GuildFeedEntryType type, int64_t time, const char* who = "aldis", const char* target = "") {
        feed.Entries.push_back(std::make_shared<GuildFeedEntry>(GuildFeedEntry{
            .PlayerId = who, .EntryType = type, .Timestamp = World.Clock.Now + time, .Message = words, .TargetPlayerId = target}));
    };
    using enum GuildFeedEntryType;
    add("tomorrow", chat, 25 * hour);
    add("soon", chat, 23 * hour);
    add("answered", join_request, -9 * hour, "edric");
    add("denial", join_request_denied, -8 * hour, "champion", "edric");
    add("open", join_request, -7 * hour, "fennel");
    add("too early", join_request_expired, -7 * hour, "fennel", "fennel");
    add("unheard of", GuildFeedEntryType(11), -6 * hour);
    Push(feed);
    std::vector<std::string> order;
    for (auto& element : Meta().FriendsClient->Feed().GetElements()) {
        auto* entry = std::any_cast<std::shared_ptr<GuildFeedEntry>>(&element->source);
        std::string words = entry ? (*entry)->Message.Get() : element->sortPriority == 0 ? "whatever waits" : "a call for help";
        if (order.empty() || order.back() != words) order.push_back(words);
    }
    EXPECT_THAT(order, ElementsAre("denial", "open", "too early", "unheard of", "a call for help", "soon", "whatever waits", "tomorrow"));
}
