#pragma once

#include "engine/foundation/localization.h"
#include "engine/foundation/services.h"
#include "engine/fwd.h"
#include "engine/game/callbacks.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Qor::Engine {

// What every theme of the rules works with. A theme changes the player at once, sends the request with the state before and
// after, and posts events for the client.
class RuleEngine {
public:
    explicit RuleEngine(Metagame& metagame);
    RuleEngine(const RuleEngine&) = delete;
protected:
    // Sends a request that changed the player: before is what Player::StateBefore gave before the change.
    template<class Request>
    void SendChange(std::optional<std::string> before, Request request) {
        if (before) request.StateBefore = std::move(*before);
        request.StateAfter = StateAfter();
        dispatcher.Send(request);
    }

    // Dialogs of the configuration with their values: to be filled in further before it is posted, to tell something, to say why
    // something can't be done.
    std::shared_ptr<InfoEvent> Info(std::string_view notification, std::vector<Value> variables = {}) const;
    void Tell(std::string_view notification, std::vector<Value> variables = {}) const;
    void Refuse(std::string_view notification, std::vector<Value> variables = {}) const;
    void Post(std::shared_ptr<GameEvent> event) const;
    void PostToBattle(std::shared_ptr<GameEvent> event) const;              // while there is one, so that its screen shows it; else as Post
    std::shared_ptr<Pb::Game::Timestamp> Now() const;                       // the game clock's time as requests carry it

    Metagame& metagame;
    QorGame& game;
    QorConfig& conf;
    Player& player;
    EventQueue& events;
    IClock& clock;
    IEngineCallbacks& callbacks;
    IMessageDispatcher& dispatcher;
private:
    std::string StateAfter();
};

}
