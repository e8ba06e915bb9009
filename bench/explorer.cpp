// Tries out every button of every screen, with hasty fingers: explorer [depth [only stops with this in their name]].
// At each stop of the tour the whole program is copied, and each copy makes one gesture: a tap, a second one soon after, the back key
// after it, another button at the same time, or with the answer lost. What the player had before and after is compared with what he
// could read. Prints a line for everything that he would complain about, and fails when there is one.
#include "client/shell/notification.h"
#include "platform/ui/graphic.h"
#include "tests/support/belongings.h"
#include "tests/support/tour.h"

#include <algorithm>
#include <atomic>
#include <iostream>

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Qor;
using Platform::Object;

namespace {

// --- what all copies know of each other ---

struct Shared {
    std::atomic<int> Gestures, Complaints;
    std::atomic<uint8_t> Tried[1 << 24];                                    // by a hash of place, button and gesture
};
Shared& shared = *static_cast<Shared*>(mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));

bool IsNewlyTried(const std::string& what) { return !shared.Tried[std::hash<std::string>()(what) % std::size(shared.Tried)].exchange(1); }

constexpr size_t MostCopies = 6;                                            // at the same time, of one process

template<class Work>
void InACopy(std::vector<pid_t>& copies, Work work) {
    if (copies.size() == MostCopies) {
        waitpid(copies.front(), nullptr, 0);
        copies.erase(copies.begin());
    }
    std::cout.flush();
    pid_t copy = fork();
    if (copy) return copies.push_back(copy);
    work();
    std::cout.flush();
    _exit(0);
}

// --- one gesture ---

struct Gesture {
    const char* Name;
    double SecondTapAfter = 0, BackAfter = 0;                               // seconds; 0: not at all
    bool WithNeighbour = false, AnswerIsLost = false;
};
constexpr Gesture Gestures[]{
    {"a tap"},
    {"two taps at once", 0.05},
    {"two taps, 0.2 s apart", 0.2},
    {"two taps, 0.4 s apart", 0.4},
    {"two taps, 0.7 s apart", 0.7},
    {"a tap, then the back key", 0, 0.5},
    {"a tap and the next button with it", 0, 0, true},
    {"a tap whose answer gets lost", 0, 0, false, true},
};

struct Explorer : Tour {
    using Tour::Tour;

    void Explore(const std::string& way, int depth) {
        auto buttons = eyes.Touchable();
        std::vector<pid_t> copies;
        std::string place = PlaceNow();
        for (size_t i = 0; i < buttons.size(); i++)
            for (auto& gesture : Gestures) {
                if (!IsNewlyTried(Format("{0}|{1}|{2}", place, buttons[i]->Path(), gesture.Name))) continue;
                shared.Gestures++;
                InACopy(copies, [&] {
                    auto next = Format("{0} > {1}", way, buttons[i]->Path());
                    try {
                        Make(gesture, *buttons[i], *buttons[(i + 1) % buttons.size()], next);
                    } catch (const std::exception& error) {
                        Complain(next, gesture, error.what());
                    }
                    bool leadsOn = &gesture == Gestures && depth > 1 && PlaceNow() != place && !Hub->BattleClient;
                    if (leadsOn) Explore(next, depth - 1);
                });
            }
        for (auto copy : copies) waitpid(copy, nullptr, 0);
    }
private:
    void Make(const Gesture& gesture, Object& button, Object& neighbour, const std::string& way) {
        if (gesture.AnswerIsLost) OnTheWay = [lost = false](auto&) mutable { return std::exchange(lost, true); };
        auto at = eyes.MiddleOf(button);
        auto before = Present();
        auto read = Read();
        Touch(at);
        if (gesture.WithNeighbour) Touch(eyes.MiddleOf(neighbour));
        if (gesture.SecondTapAfter > 0) {
            Stage.Run(gesture.SecondTapAfter);
            Touch(at);
        }
        if (gesture.BackAfter > 0) {
            Stage.Run(gesture.BackAfter);
            Judge(before, read, way, gesture);
            before = Present();
            read.clear();                                                   // the back key costs nothing, whatever can be read
            Stage.PressBack();
        }
        Stage.Run(3);
        Judge(before, read, way, gesture);
        if (!WaitForSomething(gesture.AnswerIsLost ? 25 : 6)) Complain(way, gesture, "nothing can be touched any more");
        for (auto& line : Stage.Log.Take()) Complain(way, gesture, line);
    }
    void Touch(Platform::Vec2 at) {
        auto& input = Stage.World.The<Platform::Input>();
        input.Press(at);
        Stage.Frame();
        input.Release(at);
        Stage.Frame();
    }
    bool WaitForSomething(double seconds) {
        return Stage.RunUntil([&] { return Hub->BattleClient || !eyes.Touchable().empty(); }, seconds);
    }

    // --- what he says to it ---

    Belongings Present() const { return Belongings(Game.Player().State()); }
    std::string Read() const {                                              // all that was there before the finger came down
        std::string all;
        for (auto& [key, text] : eyes.Texts()) all += text + "\n";
        std::erase_if(all, [](char c) { return c == ',' || c == '.'; });
        return all;
    }
    void Judge(const Belongings& before, const std::string& read, const std::string& way, const Gesture& gesture) {
        Hub->ThrowFailure();
        for (auto& [what, amount] : before.LostIn(Present()))
            if (read.find(Format("{0}", amount)) == read.npos) Complain(way, gesture, Format("{0} {1} are gone, and nothing said so", amount, what));
    }
    void Complain(const std::string& way, const Gesture& gesture, const std::string& why) {
        shared.Complaints++;
        auto line = Format("{0}: {1}: {2}\n", way, gesture.Name, why);
        if (write(STDOUT_FILENO, line.data(), line.size()) < 0) std::abort();                   // whole, whoever else writes
    }
    std::string PlaceNow() const {
        auto& screens = *Hub->ScreenHandler;
        std::string dialogs;
        for (auto& dialog : Stage.World.Root.AllInChildren<Client::Notification>())
            if (!dialog->IsClosing()) dialogs += " " + dialog->Data().Id.StringValue();
        return Format("{0} {1}{2}", screens.CurrentScreen(), screens.CurrentWindowScreen(), dialogs);
    }
};

void Visit(const std::vector<TourStop>& stops, int depth, const std::string& only) {
    auto isMeant = [&](const TourStop& stop) { return stop.Name.find(only) != std::string::npos; };
    if (std::ranges::none_of(stops, isMeant)) return;
    Explorer explorer(stops.front().Player);
    explorer.Begin();
    for (auto& stop : stops) {
        int gestures = shared.Gestures, complaints = shared.Complaints;
        try {
            explorer.Go(stop.Taps);
            explorer.Stage.Log.Take();
            if (isMeant(stop)) explorer.Explore(stop.Name, depth);
        } catch (const std::exception& error) {
            shared.Complaints++;
            std::cout << stop.Name << ": " << error.what() << std::endl;
        }
        if (stop.Player != "new") explorer.GoBack();                        // somebody new goes on from where he is
        std::cout << stop.Name << ": " << shared.Gestures - gestures << " gestures, " << shared.Complaints - complaints << " complaints" << std::endl;
    }
}

}

int main(int count, char** arguments) {
    int depth = count > 1 ? std::atoi(arguments[1]) : 2;
    std::string only = count > 2 ? arguments[2] : "";
    for (auto& part : WholeTour()) {
        std::vector<pid_t> copies;
        InACopy(copies, [&] { Visit(part, depth, only); });
        waitpid(copies.front(), nullptr, 0);
    }
    std::cout << shared.Gestures << " gestures, " << shared.Complaints << " complaints" << std::endl;
    return shared.Complaints > 0;
}
