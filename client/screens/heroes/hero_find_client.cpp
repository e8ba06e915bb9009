#include "client/screens/heroes/hero_find_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct HeroFindClient::Parts : Platform::View {};
void HeroFindClient::RegisterTypes(Platform::Types&) {}
HeroFindClient::HeroFindClient(MetaClient& meta) : ClientBase(meta,
                               Engine::ScreenType::HeroFind) {}
HeroFindClient::~HeroFindClient() = default;
void HeroFindClient::OpenHeroFind(const Engine::HeroDataId& hero) { Missing(); }

}
