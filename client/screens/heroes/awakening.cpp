#include "client/screens/heroes/awakening.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct Awakening::Parts : Platform::View {};
void Awakening::RegisterTypes(Platform::Types&) {}
Awakening::Awakening(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::HeroInfo) {}
Awakening::~Awakening() = default;

}
