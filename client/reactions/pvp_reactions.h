/*
 * Declares the reactions to arena energy, seasons, opponents, battle entry and the defending
 * party, all working through the client handler.
 */
#pragma once

#include "client/fwd.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What duels with other players and their seasons change.
class PvPReactions {
public:
    explicit PvPReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::PlayerPvPEnergyChangedEvent& event);
    void HandleEvent(const Engine::PvPSeasonInfoUpdatedEvent& event);
    void HandleEvent(const Engine::PvPRefreshOpponentsEvent& event);
    void HandleEvent(const Engine::PvPOpponentsUpdatedEvent& event);
    void HandleEvent(const Engine::PvPEnteringBattleEvent& event);
    void HandleEvent(const Engine::PvPFailedToEnterBattleEvent& event);
    void HandleEvent(const Engine::AddToPvPPartyEvent& event);
    void HandleEvent(const Engine::RemoveFromPvPPartyEvent& event);
private:
    // Takes the slot that was changed, for both adding and removing; call it only after a success.
    void RefreshDefence(int32_t slot);
    ClientHandler& hub;
};

}
