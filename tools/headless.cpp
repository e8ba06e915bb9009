// Plays a dungeon without a window, against the server that QOR_AUTH_API_URL names: headless [FOLDER]
// Prints every event, then the result. Succeeds only when the server has acknowledged what the run brought.
#include "client/headless/headless_client.h"
#include "core/setting.h"

#include <chrono>
#include <iostream>
#include <thread>

using namespace Qor;

int main(int count, char** arguments) {
    std::filesystem::path folder = count > 1 ? arguments[1] : DataFolder("qor");
    try {
        Client::HeadlessClient client(folder, [](const std::string& line) { std::cout << line << std::endl; });
        constexpr auto frame = std::chrono::milliseconds(8);
        while (client.Frame(0.008)) std::this_thread::sleep_for(frame);
        if (!client.ServerKnows()) return 1;
        std::cout << (*client.Won() ? "The dungeon is won, and the server knows." : "The dungeon is lost, and the server knows.") << std::endl;
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
