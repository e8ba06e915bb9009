/*
 * Checks dungeon runs that are settled with a loot ticket instead of being fought.
 * TrySimulateDungeon takes the ticket and the energy and gives the experience at once, while the
 * finished event and the callback wait for SimulateDungeonResponse. InitProgression comes before a
 * simulation, either in the fixture's constructor or through OnTheMap when an operation is
 * repeated. Refused runs must leave the energy as it was and send no request.
 */
#include "engine/rules/map/simulation_engine.h"

#include "engine/battle/dungeon_rewards.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/rules/map/dungeon_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const DungeonId dung3("dung3");

// Once the map knows which dungeons the player has won.
template<class Operation>
auto OnTheMap(Operation operation) {
    // The operation is captured by value, so the returned function can still be run after OnTheMap
    // has ended, on whatever game it is handed.
    return [=](TestGame& game) {
        game.Metagame().DungeonEngine->InitProgression();
        return operation(game);
    };
}

struct SimulationTest : testing::Test {
    // Game has to be declared first: the two references below point into it, and members are
    // initialized in the order of their declaration. Writing to Dungeon changes the rules of this
    // test's game.
    TestGame Game;
    SimulationEngine& Simulation = *Game.Metagame().SimulationEngine;
    DungeonData& Dungeon = Game.Config().dungeons.At(dung3);

    SimulationTest() { Game.Metagame().DungeonEngine->InitProgression(); }
    void StartConfigEvent(bool doubleExp, bool halfEnergy) {
        auto event = std::make_shared<Pb::Game::ConfigEvent>();
        event->Id = "weekend";
        event->DoubleExp = doubleExp;
        event->HalfEnergyCost = halfEnergy;
        ConfigEventsAction action;
        action.ConfigEvents = {event};
        Game.Do(action);
        // Drops what the event made the game say, so that a test sees only the messages of its own
        // steps.
        Game.Told();
    }
};

bool Simulate(TestGame& game) { return game.Metagame().SimulationEngine->TrySimulateDungeon(dung3, [] {}, ScreenType::DungeonSelection); }

TEST_F(SimulationTest, GivesWhatTheRunWouldHaveGiven) {
    int32_t number = Game.Player().GetRunningDungeonId(), experience = Game.Player().TotalExperience();
    std::string order;
    Game.Told();
    ASSERT_TRUE(Simulation.TrySimulateDungeon(dung3, [&] { order += "callback "; }, ScreenType::DungeonSelection));
    // Price and experience are settled before any answer: one of the 20 tickets is gone, and the
    // energy has fallen from 54 by EnergyCost.
    EXPECT_EQ(Game.Player().LootTickets(), 19);
    EXPECT_EQ(Game.Player().Energy(), 54 - Dungeon.EnergyCost);
    EXPECT_EQ(Game.Player().GetRunningDungeonId(), number + 1);
    EXPECT_EQ(Game.Player().TotalExperience(), experience + Dungeon.ExpGain);
    ExpectRepeatable(Game, OnTheMap(Simulate));

    Game.Settle();                                                          // the result waits for the server
    EXPECT_EQ(order, "");
    EXPECT_EQ(Game.Last<NormalDungeonFinishedEvent>(), nullptr);
    Game.Do(SimulateDungeonResponse());
    // The second answer finds no run waiting. If it ran the callback again, the order would read
    // "callback callback ".
    Game.Do(SimulateDungeonResponse());
    EXPECT_EQ(order, "callback ");
    auto finished = Game.Last<NormalDungeonFinishedEvent>();
    ASSERT_TRUE(finished);
    EXPECT_TRUE(finished->Won && finished->Simulation);
    EXPECT_EQ(finished->ExitScreen, ScreenType::DungeonSelection);
    EXPECT_EQ(finished->DungeonRewards->Experience, Dungeon.ExpGain);
}

TEST_F(SimulationTest, PaysTheLootOfEveryRun) {
    int32_t before = Game.Player().Gold(), gold = 0;
    for (int i = 0; i < 5; i++) {
        ASSERT_TRUE(Simulate(Game));
        Game.Do(SimulateDungeonResponse());
        gold += Game.Last<NormalDungeonFinishedEvent>()->DungeonRewards->TotalGold();
    }
    // Without this line, five runs that gave no gold at all would still satisfy the sum below.
    EXPECT_GT(gold, 0);
    EXPECT_EQ(Game.Player().Gold(), before + gold);
}

TEST_F(SimulationTest, CostsAShareOfTheEnergy) {
    Dungeon.EnergyCost = 5;
    Game.Config().globals->LootTicketEnergyCostPercentage = 50;
    ASSERT_TRUE(Simulate(Game));
    // Half of 5 is 2.5 and counts as 3, so 54 - 3 = 51 are left.
    EXPECT_EQ(Game.Player().Energy(), 51);
    StartConfigEvent(true, true);
    int32_t experience = Game.Player().TotalExperience();
    ASSERT_TRUE(Simulate(Game));
    // The halving event comes on top of the share and brings the price down to 2: 51 - 2 = 49.
    EXPECT_EQ(Game.Player().Energy(), 49);
    EXPECT_EQ(Game.Player().TotalExperience(), experience + 2 * Dungeon.ExpGain);
    auto sent = Game.Requests.Last<C2S_SimulateDungeon>();
    // The request names the event behind each bonus that was applied. This event leaves the chests
    // alone, so their id stays empty.
    EXPECT_EQ(sent.DoubleExpConfigEventId, "weekend");
    EXPECT_EQ(sent.HalfEnergyConfigEventId, "weekend");
    EXPECT_EQ(sent.ChestRarityConfigEventId, "");
}

TEST_F(SimulationTest, SaysWhatIsMissing) {
    for (auto* id : {"dung1", "dung5", "maze1x1", "arena01", "nowhere"})         // won for gems, open, fought in any case
        EXPECT_FALSE(Simulation.TrySimulateDungeon(DungeonId(id), [] {}, ScreenType::None)) << id;
    Game.Told();
    // Takes every ticket while the 54 energy stays, so the refusals that follow come from the
    // tickets alone.
    Game.Player().TryConsumeLootTickets(20, {});
    EXPECT_FALSE(Simulate(Game));
    EXPECT_THAT(Game.Told(), ElementsAre("LootTicketsRequiredFirst"));
    Game.Config().globals->EnergyLootTicketsBundled = true;                     // whoever buys energy gets tickets too
    EXPECT_FALSE(Simulate(Game));
    EXPECT_THAT(Game.Told(), ElementsAre("EnergyRequiredFirst"));
    EXPECT_THAT(Game.Requests.All, IsEmpty());
    EXPECT_EQ(Game.Player().Energy(), 54);
}

TEST(Simulation, IsFoundWithTheFirstTicket) {
    TestGame game("veteran", [](auto& state) { state.SimulationUnlocked = false; });
    auto unlock = [](TestGame& any) {
        return any.Metagame().SimulationEngine->TryUnlockSimulation({DungeonId("dung5"), DungeonId("dung1")});
    };
    game.Metagame().DungeonEngine->InitProgression();
    EXPECT_FALSE(Simulate(game));
    // The open dung5 alone unlocks nothing; it takes dung1 in the list as well. The second unlock
    // finds the work done and returns false without a request, which is why exactly one is counted
    // below.
    EXPECT_FALSE(game.Metagame().SimulationEngine->TryUnlockSimulation({DungeonId("dung5")}));
    EXPECT_TRUE(unlock(game));
    EXPECT_FALSE(unlock(game));
    EXPECT_EQ(game.Requests.All.size(), 1u);
    ExpectRepeatable(game, OnTheMap(unlock));
}

}
