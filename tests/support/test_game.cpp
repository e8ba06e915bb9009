#include "tests/support/test_game.h"

#include "protocol/config.h"
#include "sandbox/game_data.h"

namespace Pb = Qor::Pb;

static Pb::Game::PlayerState Load(const std::string& player, const std::function<void(Pb::Game::PlayerState&)>& change) {
    auto state = Pb::Read<Pb::Game::PlayerState>(Qor::Sandbox::PlayerBytes(player));
    if (change) change(state);
    return state;
}

TestGame::TestGame(const std::string& player, const std::function<void(PlayerState&)>& change) : TestGame(Load(player, change)) {}

TestGame::TestGame(PlayerState state) {
    auto config = std::make_shared<Pb::Config::GameConfig>(Pb::Read<Pb::Config::GameConfig>(Qor::Sandbox::GameConfigBytes()));
    auto texts = std::make_shared<Pb::Config::L10N>(Pb::Read<Pb::Config::L10N>(Qor::Sandbox::TextsBytes()));
    auto reply = std::make_shared<Pb::Messages::S2C_Authenticated>();
    reply->State = std::make_shared<PlayerState>(std::move(state));
    reply->LastMessageReceived = std::make_shared<Pb::Game::Timestamp>();
    reply->LastMessageReceived->MillisecondsSinceEpoch = Clock.Now;
    reply->InstalledAt = std::make_shared<Pb::Game::Timestamp>();
    reply->InstalledAt->MillisecondsSinceEpoch = Clock.Now - 30 * 86'400'000ll;
    Game.ServerAuthenticated(reply, config, texts);
    Settle();
}

TestGame::~TestGame() = default;

void TestGame::Settle() {
    for (int quiet = 0; quiet < 20; quiet++)                                // a routine may take some steps without an event
        while (auto event = Game.PollEvent()) {
            Events.push_back(std::move(event));
            quiet = 0;
        }
}
