#include "client/screens/heroes/fusion_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct FusionClient::Parts : Platform::View {};
void FusionClient::RegisterTypes(Platform::Types&) {}
FusionClient::FusionClient(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::HeroInfo) {}
FusionClient::~FusionClient() = default;
bool FusionClient::IsFusionSacrifice(const Engine::HeroId& hero) const { return Missing(); }
void FusionClient::ShowFusionResults(const Engine::HeroFuseData& fusion) { Missing(); }

}
