/*
 * Plays every kind of battle in the list across a restart of the program and one of the server,
 * and checks that gold and experience never end up lower. One test body runs once for each Kind:
 * Enter opens the battle, Touch answers whatever is on the screen, and Until repeats that till a
 * condition holds. GoToMenu has to succeed before the first fight and again after StartAgain,
 * because a battle is entered from the menu.
 */
#include "client/battle/battle_client.h"
#include "client/game/screen_player.h"
#include "client/shell/power_manager.h"
#include "tests/support/battle_kinds.h"
#include "tests/support/log_lines.h"
#include "tests/support/started_program.h"

using namespace Qor;
using namespace Qor::Engine;

namespace {

struct Kind {
    const char* Name;
    bool (*Enter)(QorGame& game);
    std::vector<const char*> Results;                                       // one of these requests tells the server
};
void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.Name; }

struct EveryKindOfBattle : StartedProgram, testing::WithParamInterface<Kind> {
    LogLines Log;
    void GoToMenu() {
        ASSERT_TRUE(Until([&] {
            Touch();
            auto& hub = Client->Hub();                                      // the others' news come last
            return hub.MetaClient && IsInMenu() && Client->ServerKnows() && !hub.Game.Metagame().PvPEngine->PvPOpponents().empty();
        }));
    }
    bool IsFighting() const { return bool(Client->Hub().BattleClient); }
    std::string State() const { return IsFighting() ? Client->Hub().BattleClient->DescribeEvents() : "there is no battle"; }
    bool Touch() {                                                          // what leads on; true: it was a move
        Platform::Onlooker eyes(Client->Device.World);
        // This comes before the battle, so a reconnect dialog is answered even while a fight is
        // on. The comma makes the result false, so the tap doesn't count as a move.
        if (eyes.CanTap("Reconnect/OkButton")) return eyes.Tap(*eyes.Find("Reconnect/OkButton")), false;
        if (auto* battle = Client->Hub().BattleClient.Get()) {
            Client->Device.World.The<Qor::Client::PowerManager>().SetTimeScale(3);
            if (auto* touch = Qor::Client::NextTouch(*battle, eyes)) return eyes.Tap(*touch), true;
        }
        // Reached without a battle, or when the battle has no next touch. The first name that can
        // be tapped wins, so YesButton goes before CancelButton where both are there.
        for (auto* button : {"Tutorials/OKButton", "YesButton", "OkButton", "CancelButton", "Liveops/CloseButton", "DungeonReward/HomeButton"})
            if (eyes.CanTap(button)) return eyes.Tap(*eyes.Find(button)), false;
        return false;
    }
};

}

TEST_P(EveryKindOfBattle, OutlivesAKilledServerAndAClosedProgram) {
    auto& [name, enter, results] = GetParam();
    auto fight = [&](int moves) {
        enter(Client->Hub().Game);
        // Touch's bool counts as 0 or 1, so only moves use up the number: fight(4) ends after four
        // moves, however many dialogs were closed between them.
        return Until([&] { return (moves -= Touch()) <= 0; });
    };
    Start("champion");
    GoToMenu();
    ASSERT_TRUE(fight(4)) << State();
    // Read in the middle of the battle, these are the least the player may own from here on.
    int32_t gold = Player().Gold(), experience = Player().TotalExperience();
    StartAgain();
    GoToMenu();
    EXPECT_GE(Player().Gold(), gold);
    EXPECT_GE(Player().TotalExperience(), experience);
    ASSERT_TRUE(fight(2)) << State();
    StartServerAgain();
    Server->Script().Faults.emplace("C2S_Reconnect", Sandbox::Fault::Drop);
    // Only the first name gets a fault. For Maze that is C2S_MazeDungeonWin, while
    // C2S_MazeDungeonLoss has none.
    Server->Script().Faults.emplace(results.front(), Sandbox::Fault::Drop);
    auto hasResult = [&] {
        return std::ranges::any_of(Server->Script().Requests, [&](auto& request) { return std::ranges::count(results, request.Name) > 0; });
    };
    // Touch runs at each poll and its result is dropped. The request alone isn't enough: the
    // battle must also be gone and the server known again.
    ASSERT_TRUE(Until([&] { return Touch(), hasResult() && !IsFighting() && Client->ServerKnows(); })) << State();
    EXPECT_GE(Player().Gold(), gold);
    EXPECT_EQ(Server->Script().Complaint, "");
    EXPECT_THAT(Log.Take(), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(OfTheGame, EveryKindOfBattle, testing::Values(
    Kind{"Story", BattleKinds::EnterStory, {"C2S_DungeonFinished"}},
    Kind{"Event", BattleKinds::EnterEvent, {"C2S_DungeonFinished"}},
    Kind{"Portal", BattleKinds::EnterPortal, {"C2S_DungeonFinished"}},
    Kind{"Maze", BattleKinds::EnterMaze, {"C2S_MazeDungeonWin", "C2S_MazeDungeonLoss"}},
    Kind{"Arena", BattleKinds::EnterArena, {"C2S_PvPBattleResult"}},
    Kind{"Titan", BattleKinds::EnterTitan, {"C2S_GuildBossKilled", "C2S_GuildBossKillFailed"}}),
    [](auto& kind) { return std::string(kind.param.Name); });
