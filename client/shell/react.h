#pragma once

#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// Hands what the rules tell to the receiver's HandleEvent for its class, or for the nearest base. False when there is none.
template<class Receiver>
bool React(Receiver& receiver, const Engine::GameEvent& event) {
    auto handle = [&](const auto& own) -> decltype(receiver.HandleEvent(own)) { return receiver.HandleEvent(own); };
    return Dispatch(Engine::AllGameEvents(), event, handle) || Dispatch(Engine::AllBattleEvents(), event, handle);
}

}
