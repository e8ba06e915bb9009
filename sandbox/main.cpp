#include "core/setting.h"
#include "sandbox/game_data.h"
#include "sandbox/server.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <iostream>

#include <sys/prctl.h>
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

// The program that the server runs for, if there is one. Whoever ends the server ends the program first, as it may have something left
// to tell.
class Program {
public:
    Program(asio::io_context& io, char** command) : io(io), signals(io, SIGCHLD, SIGINT, SIGTERM), patience(io) {
        signals.add(SIGHUP);                                                // the terminal was closed
        if (command[0]) id = Start(command);
        WaitForEnd();
    }
    int ExitCode() const { return WIFEXITED(status) ? WEXITSTATUS(status) : 1; }
private:
    static pid_t Start(char** command) {
        pid_t child = fork();
        if (child) return child;
        std::signal(SIGHUP, SIG_IGN);                                       // we end it ourselves
        prctl(PR_SET_PDEATHSIG, SIGTERM);                                   // without us it would only ask for the internet
        execvp(command[0], command);
        std::perror(command[0]);
        _exit(127);
    }
    void WaitForEnd() {
        signals.async_wait([this](auto, int signal) {
            if (!id || waitpid(id, &status, WNOHANG) == id) return io.stop();
            if (signal != SIGCHLD) End();                                   // that also tells of a program that pauses
            WaitForEnd();
        });
    }
    void End() {
        kill(id, SIGTERM);
        patience.expires_after(std::chrono::seconds(5));
        patience.async_wait([this](auto error) { if (!error) kill(id, SIGKILL); });
    }

    asio::io_context& io;
    asio::signal_set signals;
    asio::steady_timer patience;
    pid_t id = 0;
    int status = 0;
};

static int Run(char** arguments) {
    asio::io_context io;
    auto* chosen = std::getenv("QOR_PLAYER");                               // champion: somebody of data/players/, who has his own folder
    std::string player = chosen ? chosen : "new";
    Sandbox::Server server(io, {.Config = Sandbox::GameConfigBytes(),
                                .Texts = Sandbox::TextsBytes(),
                                .NewPlayer = Sandbox::PlayerBytes(player),
                                .Bundles = Sandbox::Bundles(),
                                .PlayersFolder = DataFolder("qor-sandbox") / player,
                                .Messages = Sandbox::Messages(),
                                .Translations = Sandbox::Translations()});
    setenv("QOR_AUTH_API_URL", server.AuthApiUrl().c_str(), 1);
    setenv("QOR_SECURITY_TOKEN", Sandbox::Server::SecurityToken, 1);
    setenv("QOR_REFERRAL_HOST", "play.localhost", 1);                       // friends can be invited; the link leads nowhere
    setenv("QOR_BILLING_KEY", "sandbox", 1);                                // what the game sells can be bought; nobody takes money
    std::cout << "QOR_AUTH_API_URL=" << server.AuthApiUrl() << " QOR_SECURITY_TOKEN=" << Sandbox::Server::SecurityToken << std::endl;

    asio::steady_timer timer(io);
    BeatForEver(timer, server);
    Program program(io, arguments + 1);
    io.run();
    return program.ExitCode();
}

// Starts the servers of the small game. A command given to it runs against them, and they end with it:
// sandbox_server build/release/tools/headless
int main(int, char** arguments) {
    try {
        return Run(arguments);
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
