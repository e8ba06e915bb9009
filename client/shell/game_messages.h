#pragma once

#include "engine/fwd.h"
#include "network/wire/routing.h"

namespace Qor::Client {

// Tells the rules, or the store, what the game server says about the game itself. Each message becomes one action.
class GameMessages final : public Network::IMessageReceiver {
public:
    explicit GameMessages(Engine::QorGame& game) : game(game) {}
    bool OnMessage(uint32_t id, std::string_view body) override;            // one that cannot be used is logged and dropped
private:
    Engine::QorGame& game;
};

}
