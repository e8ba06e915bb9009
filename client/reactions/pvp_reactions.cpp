#include "client/reactions/pvp_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void PvPReactions::HandleEvent(const PlayerPvPEnergyChangedEvent& event) { Missing(); }
void PvPReactions::HandleEvent(const PvPSeasonInfoUpdatedEvent& event) { Missing(); }
void PvPReactions::HandleEvent(const PvPRefreshOpponentsEvent& event) { Missing(); }
void PvPReactions::HandleEvent(const PvPOpponentsUpdatedEvent& event) { Missing(); }
void PvPReactions::HandleEvent(const PvPEnteringBattleEvent& event) { Missing(); }
void PvPReactions::HandleEvent(const PvPFailedToEnterBattleEvent& event) { Missing(); }
void PvPReactions::HandleEvent(const AddToPvPPartyEvent& event) { Missing(); }
void PvPReactions::HandleEvent(const RemoveFromPvPPartyEvent& event) { Missing(); }

}
