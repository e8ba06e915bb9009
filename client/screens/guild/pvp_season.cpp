/*
 * Constructs the season screen under its own screen type; its Parts link to no scene objects.
 */
#include "client/screens/guild/pvp_season.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

// Completed ahead of the destructor, since unique_ptr cannot delete an incomplete type.
struct PvPSeason::Parts : Platform::View {};
void PvPSeason::RegisterTypes(Platform::Types&) {}
PvPSeason::PvPSeason(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::PvpSeason) {}
PvPSeason::~PvPSeason() = default;
Platform::Running PvPSeason::SendPvPLeagueUnlockNotification(const Engine::PvPSeasonDataId& season,
                                                            const Engine::PvPLeagueDataId& league) { return Missing(); }

}
