/*
 * Declares the reactions to skill upgrades and summons, which work only through the client handler
 * they are given.
 */
#pragma once

#include "client/fwd.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What heroes went through.
class HeroReactions {
public:
    explicit HeroReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::SkillUpgradeEvent& event);
    void HandleEvent(const Engine::SummonEvent& event);
private:
    ClientHandler& hub;
};

}
