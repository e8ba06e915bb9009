/*
 * Gives other people's names and messages one awkward text and walks through the screens that show
 * them, looking for places that alter it or have no room for it. StrangeNames rewrites the records
 * on their way from the server, so the client handles the text as it would real data. After each
 * walk FindFaults goes through the visible objects and returns a line for each fault.
 */
#include "platform/ui/text.h"
#include "protocol/messages.h"
#include "tests/support/tour.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace testing;

namespace {

// A world in which everybody calls himself, his guild and what he says by one and the same text.
struct StrangeNames : Tour {
    const std::string Written;
    explicit StrangeNames(std::string written) : Tour("champion"), Written(std::move(written)) {
        OnTheWay = [this](Sandbox::ServerMessage& message) {
            // The fold offers the message to Rename for each type in the list, and those whose id
            // does not match return at once. A new type of server message is thus covered as soon
            // as it is in that list.
            [&]<class... Messages>(TypeList<Messages...>) { (Rename<Messages>(message), ...); }(Pb::Messages::ServerMessages());
            return true;
        };
        // The guild that the sandbox holds is changed in place, apart from the messages that pass
        // by.
        Rename(Neighbours.Guild.get(), Pb::Game::GuildState::RecordTable());
    }
    // What shows another text than was written, or has no room for it. There has to be one at all.
    std::vector<std::string> FindFaults() const {
        std::vector<std::string> faults;
        bool isThere = false;
        for (auto* visible : Platform::VisibleObjects(Stage.World.Root)) {
            auto& object = *visible->Object;
            auto* text = object.TryGet<Platform::Text>();
            auto isCut = [](auto& run) { return run.Text.ends_with("…"); };
            if (text && object.Name == "LastOnline" && std::ranges::any_of(text->Block().Runs, isCut))
                faults.push_back(object.Path() + " gives way to the name");
            // "Ada" is the mark by which a text from others is known, so the written text must
            // contain it.
            if (!text || text->GetText().find("Ada") == std::string::npos) continue;
            isThere = true;
            // The written text has a colour tag of its own. If the client took that for markup it
            // would vanish here with the real tags, and the text would no longer be found whole.
            auto shown = Platform::WithoutTags(text->GetText());
            if (shown.find(Written) == std::string::npos) faults.push_back(object.Path() + " shows " + shown);
            auto& block = text->Block();
            auto room = object.Rect().Size;
            // Allows one unit at either side and half a line in height. With lines of 20, three of
            // them take 60: a room of 50 is enough, one of 49 is not.
            bool sticksOut = std::ranges::any_of(block.Runs, [&](auto& run) { return run.Left < -1 || run.Left + run.Width > room.X + 1; }) ||
                             block.LineHeight * float(block.Lines) > room.Y + block.LineHeight / 2;
            // A text may fit its object while the object itself reaches past the right edge of the
            // screen, so that edge is compared as well.
            float right = Hub->UI.ToLocal(object.ToWorld(object.Rect().Max())).X;
            if (sticksOut || right > Hub->UI.Rect().Max().X) faults.push_back(object.Path() + " sticks out");
        }
        // Without this a walk that ended on the wrong screen would find no fault and pass.
        if (!isThere) faults.push_back("nobody is there");
        return faults;
    }
private:
    template<class Message>
    void Rename(Sandbox::ServerMessage& message) {
        if (message.Id != Message::MessageId) return;
        // The record is decoded, changed through its table of fields and encoded again, so no type
        // needs code of its own.
        auto record = Pb::Read<Message>(message.Record);
        Rename(&record, Message::RecordTable());
        message.Record = Pb::Write(record);
    }
    void Rename(void* record, const Pb::RecordInfo& info) {
        // Records are chosen by the last part of their full name, and their fields by name. The
        // cast below is not checked, so a field of such a record that is listed in texts must
        // really hold a text.
        static const std::set<std::string_view> people{"GuildFeedEntry", "GuildState", "PublicGuildState", "PublicPlayerInfo",
                                                       "PvPHistoryPlayer", "PvPPlayerInfo"};
        static const std::set<std::string_view> texts{"Name", "GuildName", "Description", "Message", "PlayerName", "TargetPlayerName"};
        bool isTheirs = people.contains(info.FullName.substr(info.FullName.rfind('.') + 1));
        for (auto& field : info.Fields) {
            auto* place = Pb::ValueIn(record, field);
            // Nested records are entered even where the outer one is not about people, since
            // guilds and players often sit deeper. A text that is empty stays empty, so nobody
            // gets a message he never wrote.
            if (field.Kind == Pb::Kind::Record)
                for (size_t i = 0; i < field.Record->Size(place); i++) Rename(const_cast<void*>(field.Record->At(place, i)), field.Record->Info());
            else if (isTheirs && texts.contains(field.Name) && !static_cast<Pb::Text*>(place)->Get().empty()) *static_cast<Pb::Text*>(place) = Written;
        }
    }
};

}

TEST(TextsOfOthers, ShowAsTheyWereWrittenAndHaveRoom) {
    // Each way is a list of taps from the main screen, and GoBack must lead there again, or the
    // next way would start in the wrong place.
    const std::vector<std::string> ways[] = {
        {"Navigation/Guild"},
        {"Navigation/Guild", "GuildHeader"},
        {"Navigation/Guild", "GuildHeader", "MemberList/KickButton"},
        {"Navigation/Guild", "FriendsButton"},
        {"Navigation/Guild", "FriendsButton", "FriendList/RemoveButton"},
        {"Navigation/Guild", "FriendsButton", "FriendList/FriendLayout"},
        {"Navigation/Guild", "LeaderboardButton"},
        {"Navigation/PVP", "?Notifications/OkButton", "?Notifications/OkButton", "LeaderboardsButton"},
        {"Navigation/PVP", "RaidButton"},
        {"Navigation/PVP", "BattleLogButton"},
        {"StoryButton", "DarkMaze", "Maze/TabManager/Leaderboard"},
        {"StoryButton", "GuildBoss", "GuildBossMenu/Tabs/GuildLeaderboard"},
        {"StoryButton", "area4", "Map/DungeonSelector/DungeonListItem", "Map/DungeonSelector/GoButton"},
    };
    // Several traps in one: a tag that could be taken for markup, a placeholder that formatting
    // could fill in, a line break, and a word too long to fit on a line or to be broken at a
    // space.
    StrangeNames others("<color=red>Ada</color> {0}\nLovelaceeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeee");
    others.Begin();
    for (auto& way : ways) {
        // Names the last tap in a failure, as the loop would otherwise not tell which screen it
        // was.
        SCOPED_TRACE(way.back());
        others.Go(way);
        EXPECT_THAT(others.FindFaults(), IsEmpty());
        EXPECT_TRUE(others.GoBack());
    }
    others.Go({"Navigation/Guild"});
    for (float way : {-400.0f, 200.0f}) {                                   // to the oldest news, and on to the talk
        others.Stage.Drag("FeedList", {{0, way}}, 0.5);
        others.Stage.Run(1);
        EXPECT_THAT(others.FindFaults(), IsEmpty());
    }
    EXPECT_THAT(others.Stage.Log.Take(), IsEmpty());
}
