#include "client/screens/shop/summon_tab.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct SummonTab::Parts : Platform::View {};
void SummonTab::RegisterTypes(Platform::Types&) {}
SummonTab::SummonTab(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Shop) {}
SummonTab::~SummonTab() = default;

}
