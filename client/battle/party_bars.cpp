#include "client/battle/party_bars.h"

#include "client/battle/battle_screen_view.h"
#include "client/missing.h"
#include "engine/battle/battle_engine.h"

namespace Qor::Client {

PartyBars::PartyBars(BattleClient& battle) : BattlePart(battle) {}
PartyBars::~PartyBars() = default;

void PartyBars::RefreshHealth(int32_t health) {
    screen.HealthBar->SetFillAmount(float(health), float(rules.State().GetCombinedMaxHealth()), true);
}

void PartyBars::ResetMana() { Missing(); }
ProgressBar& PartyBars::Health() const { return screen.HealthBar; }
ShieldBar& PartyBars::Shield() const { return Missing().In(world); }
void PartyBars::RefreshPlayerStatusIcons(Engine::ActorStatus statuses) { Missing(); }
void PartyBars::TriggerPlayerHealthBarText(const std::string& text, Platform::Color color, const std::string& amount) { Missing(); }

}
