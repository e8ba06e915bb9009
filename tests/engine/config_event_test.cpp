/*
 * Sends lists of timed events to a test game and asks its engine which one is active for each
 * bonus. The tests cover the choice by time, list order and content, the fallback to plain values,
 * and events limited to a target group.
 */
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/foundation/clock.h"
#include "engine/messages/actions.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

using Event = Pb::Game::ConfigEvent;

void Receive(TestGame& game, const std::vector<Event>& events) {
    ConfigEventsAction action;
    for (auto& event : events) action.ConfigEvents.push_back(std::make_shared<Event>(event));
    game.Do(action);
}

// A null event gives an empty string, so that a missing event can be compared like the others.
std::string Id(const ConfigEventData* event) { return event ? event->Id : ""; }

TEST(ConfigEvents, TheFirstThatRunsCounts) {
    TestGame game;
    auto& engine = *game.Metagame().ConfigEventEngine;
    EXPECT_FALSE(engine.ConfigEventsReceived());
    game.Told();
    // An event without an end runs at once, even with a start in 2027, and an unreadable date
    // merely leaves its event out. For the fusion frenzy the list of two chances is passed over in
    // favour of the later one with three.
    Receive(
        game,
        {
            {.Id = "unreadable", .StartTime = "soon", .EndTime = "2026-02-01", .HalfEnergyCost = true},
            {.Id = "later", .StartTime = "2026-01-02", .EndTime = "2026-01-03", .HalfEnergyCost = true},
            {.Id = "always", .StartTime = "2027-01-01", .HalfEnergyCost = true, .FuseChances = {1, 2}, .ChestRarities = {10, 20, 30, 40}},
            {.Id = "frenzy", .FuseChances = {1, 2, 3}, .ChestRarities = {1, 2, 3}},
        });
    EXPECT_THAT(game.Told(), ElementsAre("ConfigEventsUpdatedEvent"));
    EXPECT_EQ(Id(engine.GetActiveHalfEnergyEvent()), "always");
    EXPECT_EQ(Id(engine.GetActiveFusionFrenzyEvent()), "frenzy");
    EXPECT_EQ(Id(engine.GetActiveDoubleXpEvent()), "");
    EXPECT_THAT(game.Metagame().DungeonEngine->GetChestRarityOdds(), ElementsAre(10, 20, 30, 40));
    // Halves are rounded up: 5 costs 3, and 1 still costs 1.
    for (auto [cost, half] : {std::pair(6, 3), {5, 3}, {1, 1}, {0, 0}}) EXPECT_EQ(engine.GetDungeonEnergyCost(cost), half);
    // The event "later" stands before "always" in the list, so it wins from its start on; its end
    // is exclusive, so on the 3rd "always" is back.
    game.Clock.Now = ParseDate("2026-01-02");
    EXPECT_EQ(Id(engine.GetActiveHalfEnergyEvent()), "later");
    game.Clock.Now = ParseDate("2026-01-03");
    EXPECT_EQ(Id(engine.GetActiveHalfEnergyEvent()), "always");

    Receive(game, {}); // each message replaces all
    EXPECT_TRUE(engine.ConfigEventsReceived());
    EXPECT_EQ(engine.GetDungeonEnergyCost(5), 5);
    // Without an active event the odds come from the globals.
    EXPECT_EQ(game.Metagame().DungeonEngine->GetChestRarityOdds(), game.Config().globals->ChestRarityChances);
}

TEST(ConfigEvents, CanBeForSomePlayersOnly) {
    TestGame game;
    auto& engine = *game.Metagame().ConfigEventEngine;
    TargetGroupsAction groups;
    for (auto [id, rank] : {std::pair("beginners", 1), {"veterans", 20}}) {
        auto& group = *groups.TargetGroups.emplace_back(std::make_shared<Pb::Game::TargetGroup>());
        group.Id = id;
        group.Enabled = true;
        group.RankMin = rank;
        group.RankMax = rank + 9;
    }
    game.Do(groups);
    // The test player fits the veterans' ranks 20 to 29, not the beginners' 1 to 10. A group id
    // that was not sent does not limit the event.
    for (auto [group, on] : {std::pair("beginners", false), {"veterans", true}, {"nobody", true}}) {
        Receive(game, {{.Id = "double", .DoubleExp = true, .TargetGroupId = group}});
        EXPECT_EQ(engine.GetActiveDoubleXpEvent() != nullptr, on) << group;
    }
}

}
