/*
 * Fills Globals from its row: the constructor copies four fields whose capitals differ, and
 * ReadRow does the rest.
 */
#include "engine/config/globals.h"

#include "protocol/config.h"

namespace Qor::Engine {

Globals::Globals(const Pb::Config::Globals& row)
    : DrainLifeConversionMH(row.DrainLifeConversionMh), DrainLifeConversionHM(row.DrainLifeConversionHm),
      DungeonContinueGemCostGB(row.DungeonContinueGemCostGb), FeaturePvPEnabled(row.FeaturePvpEnabled) {
    ReadRow(row);
}

}
