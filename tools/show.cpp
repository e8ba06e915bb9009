// Shows the screens in a window, with made-up values: show [--show Loading|Map|Battle]
#include "client/types.h"
#include "platform/content/content.h"
#include "platform/draw/window.h"
#include "platform/ui/ui.h"
#include "tools/samples/samples.h"

#include <chrono>
#include <iostream>
#include <thread>

using namespace Qor;

int main(int count, char** arguments) {
    try {
        Platform::World world;
        Platform::AddInterface(world);
        Client::RegisterClientTypes(world.Types);
        world.The<Platform::Content>().AddFolder("content");
        Samples::AddSamples(world);
        Platform::Window window(world, "Qor", {540, 960});
        // The count is tested first, as both arguments exist only when it is above 2; without
        // --show and a name, Loading is shown.
        Samples::Show(world, count > 2 && arguments[1] == std::string_view("--show") ? arguments[2] : "Loading");
        using Clock = std::chrono::steady_clock;
        for (auto last = Clock::now(); !window.Closed();) {
            auto now = Clock::now();
            // A long pause counts as 0.1 seconds at most: after a stall of 2 seconds the screens
            // move on by 0.1 instead of leaping ahead.
            world.Frame(std::min(std::chrono::duration<double>(now - last).count(), 0.1));
            // Takes the start of this frame, so the time spent in Frame and asleep counts towards
            // the next step.
            last = now;
            std::this_thread::sleep_until(now + std::chrono::milliseconds(8)); // where the display sets no pace
        }
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
