/*
 * Shows the rules' messages to the player, through the hub, which must outlive this object.
 */
#pragma once

#include "client/fwd.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What the player is told.
class DialogReactions {
public:
    explicit DialogReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::InfoEvent& event);
private:
    ClientHandler& hub;
};

}
