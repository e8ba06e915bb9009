#include "client/screens/chests/chest_info.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct ChestInfo::Parts : Platform::View {};
void ChestInfo::RegisterTypes(Platform::Types&) {}
ChestInfo::ChestInfo(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::ChestInfo) {}
ChestInfo::~ChestInfo() = default;
void ChestInfo::OpenChestInfoScreen(const Engine::ChestId& chest) { Missing(); }
void ChestInfo::OpenChestInfoScreen(const Engine::ChestDataId& chest, int32_t cost, Action buy) { Missing(); }

}
