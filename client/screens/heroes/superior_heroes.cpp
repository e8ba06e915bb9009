#include "client/screens/heroes/superior_heroes.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct SuperiorHeroes::Parts : Platform::View {};
void SuperiorHeroes::RegisterTypes(Platform::Types&) {}
SuperiorHeroes::SuperiorHeroes(MetaClient& meta) : ClientBase(meta,
                               Engine::ScreenType::SuperiorHeroes) {}
SuperiorHeroes::~SuperiorHeroes() = default;
void SuperiorHeroes::OpenSuperiorHeroScreen() { Missing(); }

}
