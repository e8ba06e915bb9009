/*
 * Declares one HandleEvent overload per rune event, so the event's type picks the reaction. The
 * class holds just a reference to the hub, which must outlive it.
 */
#pragma once

#include "client/fwd.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What runes went through.
class RuneReactions {
public:
    explicit RuneReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::EquipRuneEvent& event);
    void HandleEvent(const Engine::UnequipRuneEvent& event);
    void HandleEvent(const Engine::UpgradeRuneEvent& event);
    void HandleEvent(const Engine::DisenchantRuneEvent& event);
    void HandleEvent(const Engine::RuneTuningInProgressEvent& event);
private:
    ClientHandler& hub;
};

}
