/*
 * Builds the fort, league and season records from their rows; a league's XpReward is copied by
 * hand to ExperienceReward.
 */
#include "engine/config/pvp_data.h"

#include "protocol/config.h"

namespace Qor::Engine {

PvPFortData::PvPFortData(const Pb::Config::PvPFortData& row) { ReadRow(row); }
PvPLeagueData::PvPLeagueData(const Pb::Config::PvPLeagueData& row) : ExperienceReward(row.XpReward) { ReadRow(row); }
PvPSeasonData::PvPSeasonData(const Pb::Config::PvPSeasonData& row) { ReadRow(row); }

}
