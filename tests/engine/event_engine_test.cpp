/*
 * Covers the events that open and close by the calendar, the limited runs in their dungeons, and
 * the portals that are opened with keys. The clock decides which event is on, and the engine
 * brings entries and dungeon locks up to date and reports changes as requests. Portals depend on
 * the player instead: keys are made over time, claimed, and spent on a stretch of time with a
 * limited number of runs. Where a replayed action relies on changed config or on tickers, it sets
 * them up itself, since the replay runs on a second game.
 */
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/foundation/clock.h"
#include "engine/game/game_flow.h"
#include "engine/messages/game_events.h"
#include "engine/player/records.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const DungeonId run("training1"); // open from Thursday to Sunday, three runs a day

TEST(Events, ComeBackEveryWeek) {
    TestGame game;
    auto& events = *game.Metagame().EventEngine;
    // Thursday to Sunday belongs to Training, Monday to Wednesday to GoldRush. The times lie close
    // to the changes on both sides, and the last one is a Monday two weeks after the first.
    const std::pair<const char*, const char*> cases[] = {
        {"2026-01-01 12:00", "Training"},    {"2026-01-04 23:59:58", "Training"}, {"2026-01-05", "GoldRush"},
        {"2026-01-07 23:59:59", "GoldRush"}, {"2026-01-08", "Training"},          {"2026-01-19", "GoldRush"},
    };
    for (auto& [now, active] : cases) {
        game.Clock.Now = ParseDate(now);
        EXPECT_THAT(events.GetActiveEvents(), ElementsAre(EventDataId(active))) << now;
        EXPECT_EQ(events.GetDungeonEventId(run), EventDataId(std::string(active) == "Training" ? "Training" : "")) << now;
        EXPECT_EQ(events.IsActiveEventDungeon(run), std::string(active) == "Training") << now;
        // Holds on the closed days too: whether a dungeon belongs to an event does not depend on
        // the clock.
        EXPECT_TRUE(events.IsEventDungeon(run));
    }
    EXPECT_FALSE(events.IsEventDungeon(DungeonId("dung1")));
    EXPECT_EQ(events.IsPortalKeyDungeon(DungeonId("xp_portal")), PortalEventDataId("xp_portal"));
}

TEST(Events, HaveSoManyRunsADay) {
    TestGame game;
    game.Config().globals->UtcOffset = 8;
    auto& events = *game.Metagame().EventEngine;
    EventDataId training("Training");
    events.TryRefreshEventEntries(); // the first one of this player is long due
    for (int32_t i = 0; i < 3; i++) {
        EXPECT_TRUE(events.HasEnoughEventEntries(run));
        events.IncrementEventDungeonEntries(run);
    }
    // After the three free runs, extra runs are sold one at a time, for 20 and then for 40. Past
    // the end of the prices nothing is for sale, though the cost still reads 40.
    for (int32_t price : {20, 40}) {
        EXPECT_FALSE(events.HasEnoughEventEntries(run));
        EXPECT_EQ(events.CanBuyExtraEntry(run), price);
        game.Player().IncrementEventEntriesBought(training);
        EXPECT_TRUE(events.HasEnoughEventEntries(run));
        events.IncrementEventDungeonEntries(run);
    }
    EXPECT_EQ(events.CanBuyExtraEntry(run), std::nullopt);
    EXPECT_EQ(events.EventExtraEntryGemCost(training), 40); // always the last price
    EXPECT_EQ(events.CanBuyExtraEntry(DungeonId("dung1")), std::nullopt);
    EXPECT_TRUE(events.HasEnoughEventEntries(DungeonId("dung1")));

    auto refresh = [](TestGame& game) {
        // Set here and not just on the played game, because the replay runs on a game of its own,
        // whose day would otherwise turn at another hour.
        game.Config().globals->UtcOffset = 8;
        game.Metagame().EventEngine->TryRefreshEventEntries();
    };
    game.Requests.All.clear();
    // With the offset of 8 the day turns at 08:00, but the refresh is due after that moment and
    // not on it: at 08:00 sharp nothing is sent, and a millisecond later the entries are reset.
    game.Clock.Now = ParseDate("2026-01-02 08:00");
    refresh(game);
    EXPECT_THAT(game.Requests.All, IsEmpty());
    game.Clock.Now++;
    refresh(game);
    EXPECT_EQ(TimeOf(game.Requests.Last<C2S_EventEntriesReset>().Time), game.Clock.Now);
    ExpectRepeatable(game, refresh);
    EXPECT_EQ(game.Player().EventEntryCount(training) + game.Player().EventEntriesBought(training), 0);
    // 86,399.999 seconds are left, and the fraction is cut off.
    EXPECT_EQ(events.SecondsUntilEventEntryRefresh(), 86'399);
}

TEST(Events, TheirDungeonsOpenWithTheLevel) {
    auto refresh = [](TestGame& game) { game.Metagame().EventEngine->RefreshEventDungeonLocks(); };
    TestGame game("veteran", [](auto& state) { state.Rank = 10; });
    refresh(game);
    EXPECT_TRUE(game.Requests.Last<C2S_RefreshEventDungeonLocks>().Time);
    ExpectRepeatable(game, refresh);
    auto& map = *game.Metagame().DungeonEngine;
    // The day decides the State and the rank of 10 decides InAccessible, so training3 is open and
    // out of reach at the same time.
    for (auto [id, closed] : {std::pair("training1", false), {"training2", false}, {"training3", true}, {"xp_portal", false}}) {
        EXPECT_EQ(map.GetDungeon(DungeonId(id))->State, DungeonState::Open) << id;
        EXPECT_EQ(map.GetDungeon(DungeonId(id))->InAccessible, closed) << id;
    }
    EXPECT_EQ(map.GetDungeon(DungeonId("goldrush1"))->State, DungeonState::Locked); // not today
    // Nothing has changed since the first refresh, so this one sends no request.
    refresh(game);
    EXPECT_EQ(game.Requests.All.size(), 1u);
}

// --- portals ---

struct PortalsTest : testing::Test {
    // Static and with the game as a parameter, as a replayed game needs the same opening time and
    // tickers as the played one.
    static void Prepare(TestGame& game) {
        game.Config().portalEvents.At(PortalEventDataId("xp_portal")).TimeOpen = 120;
        game.Game.Flow().InitializeTickers();
    }
    static std::function<void(TestGame::PlayerState&)> WithKeys(int32_t count) {
        // Captures the count by value, because the returned function runs after WithKeys has
        // ended.
        return [=](TestGame::PlayerState& state) {
            AddRecord(state.PortalKeyStates, &Pb::Game::PortalKeyState::PortalKeyId, std::string("TrainingKey")).Count = count;
        };
    }
    const PortalEventDataId Portal{"xp_portal"};
    const PortalKeyDataId Key{"TrainingKey"};
    const DungeonId Dungeon{"xp_portal"};
};

TEST_F(PortalsTest, OpenWithKeysForSomeRuns) {
    TestGame game("veteran", WithKeys(4));
    Prepare(game);
    auto& events = *game.Metagame().EventEngine;
    auto& player = game.Player();
    bool opened = false;
    auto whenOpen = [&] { opened = true; };
    // True here means that the question is on its way. No request is sent before the first call of
    // the question is made, which then opens the portal and runs whenOpen. With true as the third
    // argument, as in the replay below, the question is skipped.
    ASSERT_TRUE(events.TryUnlockPortalEvent(Portal, whenOpen));
    game.Settle();
    auto question = game.Last<InfoEvent>();
    EXPECT_EQ(question->NotificationId, NotificationDataId("Portal.UnlockConfirmation"));
    EXPECT_THAT(game.Requests.All, IsEmpty());
    question->Calls.at(0)();
    EXPECT_TRUE(opened && events.IsPortalEventUnlocked(Portal));
    // The portal takes 3 of the 4 keys.
    EXPECT_EQ(player.GetPortalKeyCount(Key), 1);
    // TimeOpen counts in minutes: 120 * 60 = 7200 seconds.
    EXPECT_EQ(events.PortalEventSecondsUnlocked(Portal), 7200);
    ExpectRepeatable(game, [&](TestGame& server) {
        Prepare(server);
        server.Metagame().EventEngine->TryUnlockPortalEvent(
            Portal, [] {}, true);
    });

    for (int32_t i = 0; i < 3; i++) {
        EXPECT_TRUE(events.HasEnoughEventEntries(Dungeon) && events.IsPortalEventUnlocked(Portal));
        events.IncrementEventDungeonEntries(Dungeon);
    }
    // The third run closes the portal although its time is not over, and no extra run can be
    // bought to open it again.
    EXPECT_FALSE(events.HasEnoughEventEntries(Dungeon) || events.IsPortalEventUnlocked(Portal));
    EXPECT_EQ(events.CanBuyExtraEntry(Dungeon), std::nullopt);
}

TEST_F(PortalsTest, SayWhyTheyStayShut) {
    auto tryIt = [&](int32_t keys, int32_t rank, bool open) {
        TestGame game("veteran", WithKeys(keys));
        game.Config().portalEvents.At(Portal).DungeonUnlockRanks = {rank};
        if (open) game.Player().UnlockPortalEvent(Portal);
        // Drops the events of the setup, so that the Told at the end returns the reason for the
        // refusal alone.
        game.Told();
        EXPECT_FALSE(game.Metagame().EventEngine->TryUnlockPortalEvent(
            Portal, [] {}, true));
        EXPECT_THAT(game.Requests.All, IsEmpty());
        return game.Told();
    };
    // The checks have an order: too few keys, then a portal that is open already, which is refused
    // without a word, then the rank. With 2 keys the first reason wins whether the portal is open
    // or not, and with 3 keys the other two show below.
    for (bool open : {true, false}) EXPECT_THAT(tryIt(2, 40, open), ElementsAre("Portal.NotEnoughKeys")) << "comes first";
    TestGame poor("veteran", WithKeys(2));
    poor.Metagame().EventEngine->TryUnlockPortalEvent(Portal, [] {}, true);
    poor.Settle();
    // First the price together with the name of the key, then the number of keys the player has.
    EXPECT_THAT(poor.Last<InfoEvent>()->DescriptionVariables, ElementsAre(Qor::Value("3 Keys to the Hall of Drills"), Qor::Value(2)));
    EXPECT_THAT(tryIt(3, 40, true), IsEmpty());
    EXPECT_THAT(tryIt(3, 40, false), ElementsAre("Portal.TooLowRank"));
}

TEST_F(PortalsTest, KeysAreMadeOneAfterTheOther) {
    auto unlock = [](TestGame& server) {
        Prepare(server);
        server.Metagame().EventEngine->UnlockPortalEvents();
    };
    TestGame game("veteran", [](auto& state) { state.PortalEventsUnlocked = false; });
    unlock(game);
    ExpectRepeatable(game, unlock);
    auto& events = *game.Metagame().EventEngine;
    EXPECT_TRUE(events.HasUnclaimedPortalKeys()); // one of each for a start
    auto claim = [&](TestGame& server) {
        // A replayed game may come without timers, while the played one already has them from
        // unlock.
        if (server.Game.PortalKeyTimers.Empty()) Prepare(server);
        server.Metagame().EventEngine->ClaimPortalKeys(Key);
    };
    game.Clock.Pass(600);
    claim(game);
    ExpectRepeatable(game, claim);
    EXPECT_EQ(game.Player().GetPortalKeyCount(Key), 1);
    // The next key is started by the claim and not by the end of the one before: 600 seconds had
    // passed by then, and the wait is still the full 3600.
    EXPECT_EQ(events.SecondsUntilPortalKey(Key), 3600);
    // A key that is not being made has no waiting time, and INT32_MAX stands for that.
    EXPECT_EQ(events.SecondsUntilPortalKey(PortalKeyDataId("other")), INT32_MAX);
    // No new key is ready, so the count stays at 1, but the claim is still sent and makes the
    // second request.
    claim(game);
    EXPECT_EQ(game.Player().GetPortalKeyCount(Key), 1);
    EXPECT_EQ(game.Requests.Of<C2S_PortalKeysClaimed>().size(), 2u);
}

}
