#include "client/screens/runes/rune_upgrade.h"

#include "client/missing.h"
#include "engine/foundation/game_events.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct RuneUpgrade::Parts : Platform::View {};
void RuneUpgrade::RegisterTypes(Platform::Types&) {}
RuneUpgrade::RuneUpgrade(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::RuneUpgrade) {}
RuneUpgrade::~RuneUpgrade() = default;
void RuneUpgrade::OpenRuneUpgradeScreen(const Engine::RuneId& rune) { Missing(); }
Routine RuneUpgrade::PlayRuneUpgradeResults(Engine::UpgradeRuneEvent event) { return Missing(); }

}
