#include "client/battle/progression_meter.h"

#include "client/missing.h"

namespace Qor::Client {

ProgressionMeter::ProgressionMeter(BattleClient& battle) : BattlePart(battle) {}
ProgressionMeter::~ProgressionMeter() = default;
void ProgressionMeter::Init(int32_t rooms) { Missing(); }
void ProgressionMeter::SetIndicatorPosition(int32_t startMarker, float progress) { Missing(); }
void ProgressionMeter::Show() { Missing(); }
void ProgressionMeter::Hide() { Missing(); }

}
