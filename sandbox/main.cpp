#include "core/format.h"
#include "core/setting.h"
#include "protocol/codec.h"
#include "protocol/config.h"
#include "sandbox/game_data.h"
#include "sandbox/server.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <iostream>

#include <sys/wait.h>
#include <unistd.h>

using namespace Qor;
namespace asio = boost::asio;

static void BeatForEver(asio::steady_timer& timer, Sandbox::Server& server) {
    timer.expires_after(std::chrono::seconds(5));
    timer.async_wait([&](auto) {
        server.Beat();
        BeatForEver(timer, server);
    });
}

static pid_t Start(char** command) {
    pid_t child = fork();
    if (child) return child;
    execvp(command[0], command);
    std::perror(command[0]);
    _exit(127);
}

// --- the small game's events never end; whoever plays sees them end on Monday, and begin again ---

static std::chrono::sys_days NextMonday() {
    using namespace std::chrono;
    auto today = floor<days>(system_clock::now());
    return today + days(7) - (weekday(today) - Monday);
}

static std::string Varint(uint64_t number) {
    std::string bytes;
    for (; number >= 128; number >>= 7) bytes += char(number | 128);
    return bytes + char(number);
}

// In an encoded record. Dates keep their length, whatever they are.
static std::string UntilMonday(std::string record) {
    auto replace = [&record](const std::string& never, const std::string& date) {
        for (size_t at = 0; never.size() == date.size() && (at = record.find(never, at)) != record.npos; at += date.size()) record.replace(at, date.size(), date);
    };
    std::chrono::year_month_day monday(NextMonday());
    auto two = [](unsigned number) { return Format(number < 10 ? "0{0}" : "{0}", number); };
    replace("2099-12-31", Format("{0}-{1}-{2}", int(monday.year()), two(unsigned(monday.month())), two(unsigned(monday.day()))));
    auto time = uint64_t(NextMonday().time_since_epoch() / std::chrono::milliseconds(1));
    for (uint64_t never : {4102358400000, 4070908800000}) replace(Varint(never), Varint(time));
    return record;
}

static std::string ConfigUntilMonday() {
    auto config = Pb::Read<Pb::Config::GameConfig>(UntilMonday(Sandbox::GameConfigBytes()));
    config.Hash = Format("{0} {1}", config.Hash.Get(), NextMonday().time_since_epoch().count());       // devices keep a configuration by it
    return Pb::Write(config);
}

static std::map<std::string, std::string> MessagesUntilMonday() {
    auto messages = Sandbox::Messages();
    for (auto& [name, record] : messages) record = UntilMonday(record);
    return messages;
}

// Starts the servers of the small game. A command given to it runs against them, and they end with it:
// sandbox_server build/release/tools/headless
int main(int, char** arguments) {
    asio::io_context io;
    auto* chosen = std::getenv("QOR_PLAYER");                               // champion: somebody of data/players/, who has his own folder
    std::string player = chosen ? chosen : "new";
    Sandbox::Server server(io, {.Config = ConfigUntilMonday(),
                                .Texts = Sandbox::TextsBytes(),
                                .NewPlayer = Sandbox::PlayerBytes(player),
                                .Bundles = Sandbox::Bundles(),
                                .PlayersFolder = DataFolder("qor-sandbox") / player,
                                .Messages = MessagesUntilMonday()});
    setenv("QOR_AUTH_API_URL", server.AuthApiUrl().c_str(), 1);
    setenv("QOR_SECURITY_TOKEN", Sandbox::Server::SecurityToken, 1);
    setenv("QOR_REFERRAL_HOST", "play.localhost", 1);                       // friends can be invited; the link leads nowhere
    setenv("QOR_BILLING_KEY", "sandbox", 1);                                // what the game sells can be bought; nobody takes money
    std::cout << "QOR_AUTH_API_URL=" << server.AuthApiUrl() << " QOR_SECURITY_TOKEN=" << Sandbox::Server::SecurityToken << std::endl;

    asio::steady_timer timer(io);
    BeatForEver(timer, server);
    asio::signal_set signals(io, SIGCHLD, SIGINT, SIGTERM);
    signals.async_wait([&](auto, int) { io.stop(); });
    pid_t child = arguments[1] ? Start(arguments + 1) : 0;
    io.run();

    int status = 0;
    if (!child || waitpid(child, &status, WNOHANG) != child) return 0;
    return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
}
