// A long evening in one login: evening [battles]. Tells the memory after ten battles and after all of them, and what the frames cost
// without drawing.
#include "tests/support/played_battle.h"

#include <algorithm>
#include <chrono>
#include <fstream>
#include <iostream>
#include <utility>

using namespace Qor::Engine;
using Milliseconds = std::chrono::duration<double, std::milli>;

namespace {

// Borrows the battle fixture of the tests outside the test runner, which is why TestBody is empty
// and main calls Begin itself.
struct Evening : PlayedBattle {
    std::vector<double> Frames;                                             // milliseconds of each
    std::chrono::steady_clock::time_point Began;

    Evening() : PlayedBattle("champion") {
        // The time runs from the Poll signal of a frame to its Draw signal, and Frames takes one
        // entry at each Draw.
        Stage.World.Poll.Add([this] { Began = std::chrono::steady_clock::now(); });
        Stage.World.Draw.Add([this] { Frames.push_back(Milliseconds(std::chrono::steady_clock::now() - Began).count()); });
    }
    void TestBody() override {}

    void TellFrames(const char* what) {
        // Sorting makes the index the rank: of 200 frames, entry 100 is the middle and entry 198
        // the 99 % mark. There must be at least one frame. The list is emptied below, so the next
        // call tells only of later frames.
        std::ranges::sort(Frames);
        std::cout << what << ": half of the frames take less than " << Frames[Frames.size() / 2] << " ms, 99 % less than "
                  << Frames[Frames.size() * 99 / 100] << " ms, the longest " << Frames.back() << " ms\n";
        Frames.clear();
    }
    bool Fight() {
        const Econ econ{TrackingSource::shop, "buy", "thing", TargetCategory::iap};
        Game.Player().GiveEnergy(100, true, econ);
        if (!TryEnter("dung1")) return false;
        // When nothing to tap turns up in time, the loop ends with the battle still open and the
        // result is false; main then reports a hang.
        while (Stage.RunUntil([&] { return CanMove() || IsOver() || CanTap("CancelButton") || CanTap("OkButton"); }, 60) && !IsOver()) {
            if (CanTap("CancelButton")) Stage.Tap("CancelButton");          // the party has fallen
            else if (CanTap("OkButton")) Stage.Tap("OkButton");             // a new level
            else TapMove();
            Stage.Frame();
        }
        for (auto& request : World.Requests.All) std::exchange(request, {});         // only tests look at them
        return IsOver();
    }
};

double Megabytes() {
    std::ifstream status("/proc/self/statm");
    double all = 0, resident = 0;
    status >> all >> resident;
    // statm counts in pages, taken here as 4096 bytes: 50000 pages give 204.8 MB.
    return resident * 4096 / 1e6;
}

}

int main(int count, char** arguments) {
    int battles = count > 1 ? std::atoi(arguments[1]) : 100;
    Evening evening;
    evening.Begin();
    evening.Frames.clear();
    evening.Stage.Run(10);
    evening.TellFrames("Main menu");
    for (int battle = 1; battle <= battles; battle++) {
        if (!evening.Fight()) {
            std::cerr << "Battle " << battle << " hangs: " << evening.State() << "\n";
            return 1;
        }
        if (battle == 10 || battle == battles) std::cout << "After " << battle << " battles: " << Megabytes() << " MB\n";
    }
    evening.TellFrames("Battles");
}
