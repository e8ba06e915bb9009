#include "client/screens/heroes/reinforcements.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Reinforcements::Parts : Platform::View {};
void Reinforcements::RegisterTypes(Platform::Types&) {}
Reinforcements::Reinforcements(MetaClient& meta) : ClientBase(meta,
                               Engine::ScreenType::HeroCollection) {}
Reinforcements::~Reinforcements() = default;
void Reinforcements::GoToReinforcements(Engine::ScreenType backScreen, ReinforcementContent content, int32_t backScreenTab) { Missing(); }
void Reinforcements::RefreshReinforcements() { Missing(); }
void Reinforcements::RefreshEnergyCost() { Missing(); }
bool Reinforcements::IsOpen() const { return Missing(); }

}
