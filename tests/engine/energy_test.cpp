/*
 * Checks how energy refills with time: how many ticks have passed, what the player gets for them,
 * and how long the next unit and a full balance will take. Balances and timestamps are set by hand
 * against a fixed noon, then the engine is ticked or asked. Ticks move the timestamp and are
 * reported even when the maximum leaves nothing to give.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/messages/game_events.h"
#include "engine/rules/map/energy_engine.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;

static constexpr int64_t noon = 1'767'268'800'000;

TEST(Energy, FillsByWholeUnitsUpToTheMaximum) {
    struct Case {
        int64_t LastUpdate, Now;                                            // milliseconds from noon
        int32_t Energy;                                                     // below, at or above the maximum of 100
        int32_t Ticks, Given;
    };
    // Ticks are full units of 300 seconds, counted in whole seconds of the clock. From 900 to
    // 300'100 just 299.2 seconds pass, but the clock goes from second 0 to second 300, which is
    // one tick; 299'999 is still second 299.
    const Case cases[] = {
        {0, 659'000, 10, 2, 2},                                             // 59 seconds count for the next one
        {900, 300'100, 10, 1, 1},                                           // whole seconds of the clock
        {0, 299'999, 10, 0, 0},
        {0, 900'000, 99, 3, 1},
        {0, 300'000, 100, 1, 0},
        {0, 300'000, 130, 1, 0},
    };
    for (auto& test : cases) {
        TestGame game("veteran", [&](auto& state) { state.Energy = test.Energy; });
        game.Config().globals->SecondsPerEnergy = 300;
        game.Config().playerLevelProgression.At(game.Player().Level()).MaxEnergy = 100;
        game.Player().SetEnergyUpdatedTimestamp(noon + test.LastUpdate);
        game.Clock.Now = noon + test.Now;
        // Takes out the events of the setup, so that Last below can find no other than that of the
        // tick.
        game.Game.Events().GetEvents();
        game.Metagame().EnergyEngine->EnergyTick();
        game.Settle();

        EXPECT_EQ(game.Player().Energy(), test.Energy + test.Given);
        // The timestamp moves by ticks and not to the present: after 659 seconds it stands at 600,
        // and the 59 left over are kept. It moves by all 3 ticks even where there was room for 1
        // unit.
        EXPECT_EQ(game.Player().GetEnergyUpdatedTimestamp(), noon + test.LastUpdate + test.Ticks * 300'000);
        auto told = game.Last<PlayerEnergyChangedEvent>();
        auto sent = game.Requests.Of<Pb::Messages::C2S_EnergyTick>();
        ASSERT_EQ(told != nullptr, test.Ticks > 0);                         // a full balance is told and reported too
        ASSERT_EQ(sent.size(), size_t(test.Ticks > 0));
        if (!told) continue;
        EXPECT_EQ(told->EnergyGiven, test.Given);
        EXPECT_EQ(Pb::Read<Pb::Game::PlayerState>(sent[0].StateAfter.Get()).Energy, test.Energy + test.Given);
    }
}

TEST(Energy, TellsHowLongItTakes) {
    TestGame game("veteran", [](auto& state) { state.PvpEnergy = 5; });
    game.Config().globals->SecondsPerPvpEnergy = 600;
    game.Player().SetPvPEnergyUpdatedTimestamp(noon);
    game.Clock.Now = noon + 100'000;
    auto& energy = *game.Metagame().EnergyEngine;
    EXPECT_EQ(energy.SecondsToNextPvPEnergyGain(), 500);
    // Three units are missing: 500 seconds for the one under way and 600 for each of the two after
    // it. A gift takes whole units off the wait and leaves the running one at 500.
    EXPECT_EQ(energy.SecondsToPvPEnergyFull(), 500 + 2 * 600);
    game.Player().GivePvPEnergy(2, true);
    EXPECT_EQ(energy.SecondsToPvPEnergyFull(), 500);
    game.Player().GivePvPEnergy(1, true);
    EXPECT_EQ(energy.SecondsToPvPEnergyFull(), 0);
    energy.SkipTime(10'000);
    EXPECT_EQ(energy.SecondsToNextPvPEnergyGain(), 0);
}

TEST(Energy, WaitsForAClockThatWasSetBack) {
    TestGame game;
    LogLines lines;
    // The last update lies a millisecond ahead of the clock. That gives no ticks, rather than a
    // negative number, and one line in the log.
    EXPECT_EQ(game.Metagame().EnergyEngine->CalculateTicks(300, noon + 1, noon), 0);
    EXPECT_EQ(lines.size(), 1u);
}
