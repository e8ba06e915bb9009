/*
 * Works on the events window with a champion's account, comparing what it shows with what the
 * rules say. SetUp taps its way there from the hub, so each test starts with the window open. Most
 * steps change something, by a tap or directly in the rules, let the stage run and then read the
 * texts again, because the window follows only as time passes.
 */
#include "engine/config/event_data.h"
#include "engine/game/game_exts.h"
#include "engine/rules/events/event_engine.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

struct EventsScreen : PlayedBattle {
    EventsScreen() : PlayedBattle("champion") {}
    void SetUp() override {
        Begin();
        Stage.Tap("StoryButton");
        Stage.Run(2);
        Stage.Tap("EventPortal");
        // A fatal failure in SetUp skips the test's body, so no test taps around on the wrong
        // screen.
        ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::Events); }));
        Stage.Run(1);
    }
};

TEST_F(EventsScreen, KeysOpenAPortalForAWhile) {
    auto& rules = *Game.Metagame().EventEngine;
    auto portal = rules.GetActivePortalKeyEvents().front();
    ASSERT_FALSE(rules.IsPortalEventUnlocked(portal));
    // Moves the list along until the portal's row can be touched.
    Stage.Drag("EventList", {{0, 600}});
    Stage.Run(1);
    auto& row = Stage.At("Events/EventList/Content").Child(1);              // behind the event of the week
    Stage.Tap("EventList/PortalEventUnlockButton");
    Stage.Run(1);
    Stage.Tap("YesButton");
    Stage.Run(1);
    EXPECT_TRUE(rules.IsPortalEventUnlocked(portal));
    Stage.Tap(row);
    Stage.Run(1);
    ASSERT_TRUE(Stage.At("Events/DungeonPanel").Active());
    // Called on the rules directly, so the open panel has to notice by itself that its portal is
    // closed.
    rules.LockPortalEvent(portal);                                          // its runs are over
    Stage.Run(1);
    EXPECT_FALSE(Stage.At("Events/DungeonPanel").Active());
}

TEST_F(EventsScreen, ABoughtRunIsThereWhetherItIsUsedOrNot) {
    auto& own = Game.Player();
    auto event = Game.Metagame().EventEngine->GetActiveEvents().front();
    // Uses up the three free runs and then all tickets, so a bought run can't be paid for and
    // shows up as left over.
    for (int runs = 0; runs < 3; runs++) own.IncrementEventEntries(event);
    own.TryConsumeLootTickets(own.LootTickets(), {});
    Stage.Tap("EventList/Event");
    Stage.Run(1);
    ASSERT_EQ(Stage.TextOf("EntriesText"), "0/3");
    GameExts::ShopBuyEventEntry(Game, {}, Game.Configs().events.At(event).DungeonIds.front(), true);
    Stage.Run(0.5);                                                         // there are no tickets for it
    // One run is left of four, three free and one bought. The new day below brings back the three
    // and drops the bought one.
    EXPECT_EQ(Stage.TextOf("EntriesText"), "1/4");
    EXPECT_EQ(Stage.TextOf("EntriesCost"), "40");
    World.Clock.Pass(12 * 3600);                                            // a new day
    Stage.Run(2);
    EXPECT_EQ(Stage.TextOf("EntriesText"), "3/3");
}

TEST_F(EventsScreen, TheTimeOfAnOpenEventRuns) {
    auto& rules = *Game.Metagame().EventEngine;
    constexpr int64_t lastMinutes = 1800;
    // The range and Now are in milliseconds, Pass takes seconds. With 10000 seconds to go it
    // passes 8200, which leaves the last 1800.
    World.Clock.Pass((rules.GetEventRange(rules.GetActiveEvents().front()).End - World.Clock.Now) / 1000 - lastMinutes);
    Stage.Run(1);
    Stage.Tap("EventList/Event");
    Stage.Run(1);
    auto before = Stage.TextOf("TimeTop");
    Stage.Run(2);
    // Two seconds must change the text, so the time has to be shown to the second near the end.
    EXPECT_NE(Stage.TextOf("TimeTop"), before);
}

TEST_F(EventsScreen, EachDayTellsWhatGoesOn) {
    for (auto day : Stage.At("Events/Days").Children()) {
        Stage.Tap(*day);
        Stage.Run(0.3);
        // At least one character must follow the colon, so a day without any text fails.
        EXPECT_THAT(Stage.TextOf("Description"), ContainsRegex("day: .")) << day->Name;
        // Closes the description, so that the next day can be tapped.
        Stage.PressBack();
        Stage.Run(0.3);
    }
}
