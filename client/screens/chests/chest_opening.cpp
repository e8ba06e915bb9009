#include "client/screens/chests/chest_opening.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct ChestOpening::Parts : Platform::View {};
void ChestOpening::RegisterTypes(Platform::Types&) {}
ChestOpening::ChestOpening(MetaClient& meta) : ClientBase(meta,
                           Engine::ScreenType::ChestOpening) {}
ChestOpening::~ChestOpening() = default;
bool ChestOpening::Begin() { return Missing(); }
void ChestOpening::Cancel() { Missing(); }
void ChestOpening::OpenChest(const Engine::ChestId& chest, Engine::ScreenType backScreen, int32_t tabIndex) { Missing(); }
void ChestOpening::PostChestOpenTutorials(const Engine::ChestId& chest) { Missing(); }
void ChestOpening::DisableChestSummarySell() { Missing(); }

}
