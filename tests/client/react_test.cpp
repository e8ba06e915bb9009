/*
 * Sends three kinds of entered events through React to a hub with a single handler for
 * DungeonEnteredEvent, and expects each to arrive; RoomEnteredEvent, which the hub cannot take,
 * gives false.
 */
#include "client/shell/react.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

struct Hub {
    std::string Entered;
    void HandleEvent(const DungeonEnteredEvent& event) { Entered += event.DungeonId.StringValue(); }
};

TEST(React, DeliversTheStartOfEveryKindOfRun) {
    Hub hub;
    auto enter = [&](auto event, const char* dungeon) {
        event.DungeonId = DungeonId(dungeon);
        EXPECT_TRUE(Client::React(hub, event));
    };
    enter(DungeonEnteredEvent(), "a");
    enter(GuildBossDungeonEnteredEvent(), "b");
    enter(MazeDungeonEnteredEvent(), "c");
    EXPECT_EQ(hub.Entered, "abc");
    EXPECT_FALSE(Client::React(hub, RoomEnteredEvent()));
}
