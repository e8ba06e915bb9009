#include "client/battle/party_bars.h"

#include "client/battle/effect_scripts.h"
#include "client/missing.h"
#include "client/ui/widgets/progress_bar.h"

namespace Qor::Client {

PartyBars::PartyBars(BattleClient& battle) : BattlePart(battle) {}
PartyBars::~PartyBars() = default;
void PartyBars::RefreshHealth(int32_t health) { Missing(); }
void PartyBars::ResetMana() { Missing(); }
ProgressBar& PartyBars::Health() const { return Missing().In(world); }
ShieldBar& PartyBars::Shield() const { return Missing().In(world); }
void PartyBars::RefreshPlayerStatusIcons(Engine::ActorStatus statuses) { Missing(); }
void PartyBars::TriggerPlayerHealthBarText(const std::string& text, Platform::Color color, const std::string& amount) { Missing(); }

}
