#include "client/screens/menu/chest_slots.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct ChestSlots::Parts : Platform::View {};
void ChestSlots::RegisterTypes(Platform::Types&) {}
ChestSlots::ChestSlots(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::MainMenu) {}
ChestSlots::~ChestSlots() = default;
void ChestSlots::ForceRefreshTimerChests() { Missing(); }
void ChestSlots::AddGrandChestKey() { Missing(); }
Platform::Object& ChestSlots::Slot(int32_t index) const { return Missing().In(world); }

}
