/*
 * Ties PvPResult to the dungeon reward screen; RegisterTypes adds no types, and Play returns what
 * Missing() gives without reading the event or the battle.
 */
#include "client/screens/map/pvp_result.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct PvPResult::Parts : Platform::View {};
void PvPResult::RegisterTypes(Platform::Types&) {}
PvPResult::PvPResult(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::DungeonReward) {}
PvPResult::~PvPResult() = default;
Routine PvPResult::Play(std::shared_ptr<const Engine::BaseDungeonFinishedEvent> event,
                        std::shared_ptr<const Pb::Game::PvPHistory> battle) { return Missing(); }

}
