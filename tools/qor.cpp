// The game in a window, with the server that QOR_AUTH_API_URL names: qor [FOLDER [LINK]]
#include "client/game/game_client.h"
#include "client/shell/advert_service.h"
#include "client/shell/deep_link.h"
#include "client/shell/power_manager.h"
#include "core/setting.h"
#include "platform/audio/audio.h"
#include "platform/draw/window.h"

#include <chrono>
#include <iostream>
#include <thread>

using namespace Qor;

int main(int count, char** arguments) {
    try {
        Client::GameClient client(count > 1 ? arguments[1] : DataFolder("qor"));
        auto& world = client.Device.World;
        // The window shows the client's world. Made after the client, it is also destroyed before
        // it.
        Platform::Window window(world, "Qor", {540, 960});
        world.The<Platform::Audio>().Open();
        Client::AskInsteadOfAdverts(world);
        client.MeasureDisplay(window.Graphics());
        window.OnClose.Add([&] { client.Close(); });
        client.Frame(0);
        if (count > 2) Client::OnDeepLink(client.Hub(), arguments[2]);
        using Clock = std::chrono::steady_clock;
        // At 60 frames a second this would be 15 ms where a frame takes 16.7, so the sleep ends
        // before the display wants its next picture.
        constexpr auto shortestFrame = std::chrono::milliseconds(900 / Client::PowerManager::FramesPerSecond); // the display sets the exact pace
        auto runUntil = [&](auto isOver) {
            for (auto last = Clock::now(); !isOver();) {
                auto now = Clock::now();
                // After a stall of two seconds the game moves on by only 0.1, not in one great
                // leap.
                client.Frame(std::min(std::chrono::duration<double>(now - last).count(), 0.1));
                last = now;
                std::this_thread::sleep_until(now + shortestFrame);
            }
        };
        runUntil([&] { return window.Closed() || client.Quits(); });

        constexpr auto longestFarewell = std::chrono::seconds(3);           // the server may be gone, too
        window.Hide();
        client.Leave();
        // Frames go on behind the hidden window, so that the client can still bring its last news
        // to the server. The three seconds count from here, after Leave, and end the wait when no
        // answer comes.
        runUntil([&, left = Clock::now()] { return client.ServerKnows() || Clock::now() - left > longestFarewell; });
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
