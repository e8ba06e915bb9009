#include "client/screens/heroes/evolve_client.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct EvolveClient::Parts : Platform::View {};
void EvolveClient::RegisterTypes(Platform::Types&) {}
EvolveClient::EvolveClient(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::HeroInfo) {}
EvolveClient::~EvolveClient() = default;

}
