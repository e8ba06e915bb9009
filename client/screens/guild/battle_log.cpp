/*
 * Ties the screen to its ScreenType; its view has no members and RegisterTypes registers nothing.
 */
#include "client/screens/guild/battle_log.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct BattleLog::Parts : Platform::View {};
void BattleLog::RegisterTypes(Platform::Types&) {}
BattleLog::BattleLog(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::BattleLog) {}
BattleLog::~BattleLog() = default;

}
