// Plays the game on its screens without a window, against the server that QOR_AUTH_API_URL names: headless [--events] [FOLDER]
// Tells in short lines what happens, with --events also each event in full. Succeeds only when the server has acknowledged all of it.
#include "client/game/screen_player.h"
#include "client/shell/client_handler.h"
#include "core/setting.h"

#include <chrono>
#include <iostream>
#include <thread>

using namespace Qor;

int main(int count, char** arguments) {
    constexpr double frame = 1.0 / 60, longestEvening = 1800;
    std::vector<std::string> words(arguments + 1, arguments + count);
    bool tellsEvents = std::erase(words, "--events") > 0;
    try {
        Client::GameClient client(words.empty() ? DataFolder("qor") : std::filesystem::path(words[0]));
        Client::ScreenPlayer player(client, [](const std::string& line) { std::cout << line << std::endl; });
        for (double seconds = 0; seconds < longestEvening && !client.Quits(); seconds += frame) {
            client.Frame(frame);
            client.Hub().DebugSettings.Events = tellsEvents;
            if (!client.Failure().empty()) throw std::runtime_error(client.Failure());
            if (client.Hub().MetaClient && player.IsDone()) {
                if (client.ServerKnows()) {
                    std::cout << "The server knows it all." << std::endl;
                    return 0;
                }
            } else player.Look(frame);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));      // the server needs a moment too
        }
        std::cerr << "It did not come to an end.\n";
        return 1;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
