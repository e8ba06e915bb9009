#include "client/screens/heroes/summon_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct SummonClient::Parts : Platform::View {};
void SummonClient::RegisterTypes(Platform::Types&) {}
SummonClient::SummonClient(MetaClient& meta) : ClientBase(meta,
                           Engine::ScreenType::HeroSummon) {}
SummonClient::~SummonClient() = default;
void SummonClient::RefreshSummonInfo(Engine::SummonType type) { Missing(); }

}
