// Tries out every button of every screen and battle, with hasty fingers: explorer [depth [only stops with this in their name]].
// It goes through the tour's stops and the moments of battles, and fails when there is a complaint (tests/support/explorer.h).
#include "engine/config/monster_data.h"
#include "tests/support/battle_kinds.h"
#include "tests/support/explorer.h"

using namespace Qor;

namespace {

// An exception from the work counts as one more complaint and goes no further, so the next stop
// still gets its turn.
template<class Work>
void Report(const std::string& name, Work work) {
    int gestures = AllExplored.Gestures, complaints = AllExplored.Complaints;
    try {
        work();
    } catch (const std::exception& error) {
        AllExplored.Complaints++;
        std::cout << name << ": " << error.what() << std::endl;
    }
    // The counts from before become differences: 40 gestures before and 55 after are reported as
    // 15.
    gestures = AllExplored.Gestures - gestures, complaints = AllExplored.Complaints - complaints;
    std::cout << name << ": " << gestures << " gestures, " << complaints << " complaints" << std::endl;
}

void Visit(const std::vector<TourStop>& stops, int depth, const std::string& only) {
    auto isMeant = [&](const TourStop& stop) { return stop.Name.find(only) != std::string::npos; };
    // Without a stop that is meant, no Explorer is started for this part.
    if (std::ranges::none_of(stops, isMeant)) return;
    // One player serves the whole part, taken from its first stop.
    Explorer explorer(stops.front().Player);
    explorer.Begin();
    for (auto& stop : stops) {
        Report(stop.Name, [&] {
            // The taps are made for stops that are not meant too, since a new player reaches later
            // stops from where the earlier ones left him. The log is emptied before exploring, so
            // that it starts after the way there.
            explorer.Go(stop.Taps);
            explorer.Stage.Log.Take();
            if (isMeant(stop)) explorer.Explore(stop.Name, depth);
        });
        if (stop.Player != "new") explorer.GoBack();                        // somebody new goes on from where he is
    }
}

struct Fight {
    const char* Name;
    BattleKind Kind;
    bool AgainstGiants = false, WithoutGems = false;                        // who fells the party; what it can do then
};
const Fight Fights[]{
    {"Fight-Story", {"", BattleKinds::EnterStory}},
    {"Fight-Event", {"", BattleKinds::EnterEvent}},
    {"Fight-Portal", {"", BattleKinds::EnterPortal}},
    {"Fight-Maze", {"", BattleKinds::EnterMaze}},
    {"Fight-Arena", {"", BattleKinds::EnterArena}},
    {"Fight-Titan", {"", BattleKinds::EnterTitan}},
    {"Fall-Story", {"", BattleKinds::EnterStory}, true},
    {"Fall-Maze", {"", BattleKinds::EnterMaze}, true},
    {"Fall-Titan", {"", BattleKinds::EnterTitan}, true},
    {"Fall-Poor", {"", BattleKinds::EnterStory}, true, true},
};

void Visit(const Fight& fight, int depth) {
    Explorer explorer("champion");
    explorer.Begin();
    explorer.OpenStore();
    // The monsters have to grow before the battle is entered below.
    if (fight.AgainstGiants)
        for (auto& [id, monster] : explorer.Game.Configs().monsters) monster->AreaStrength *= 1000, monster->Health *= 1000;
    Report(fight.Name, [&] {
        // Thrown within Report, a battle that cannot be entered becomes a complaint under the
        // fight's name. The gems are taken away only once the party is inside.
        if (!explorer.TryEnter(fight.Kind.Enter)) throw std::runtime_error("It was never entered: " + explorer.State());
        if (fight.WithoutGems) explorer.Game.Player().TryConsumeGems(explorer.Game.Player().Gems(), {});
        explorer.FightOn(fight.Name, depth);
    });
}

}

int main(int count, char** arguments) {
    int depth = count > 1 ? std::atoi(arguments[1]) : 2;
    std::string only = count > 2 ? arguments[2] : "";
    // Each visit works in a process of its own, and the next one starts only after that has ended,
    // so what a visit does to its game does not reach the others.
    auto visit = [](auto work) {
        std::vector<pid_t> copies;
        InACopy(copies, work);
        waitpid(copies.front(), nullptr, 0);
    };
    for (auto& part : WholeTour()) visit([&] { Visit(part, depth, only); });
    // Fights are filtered here by name, while the tour's stops are filtered within Visit.
    for (auto& fight : Fights)
        if (std::string(fight.Name).find(only) != std::string::npos) visit([&] { Visit(fight, depth); });
    std::cout << AllExplored.Gestures << " gestures, " << AllExplored.Complaints << " complaints" << std::endl;
    // The comparison gives 1 for any number of complaints, so the exit code does not depend on how
    // many there were.
    return AllExplored.Complaints > 0;
}
