#include "client/visuals/hero_layout.h"

#include "client/missing.h"

namespace Qor::Client {

void HeroElement::InitElement(std::string id, HeroElementFunctions function) { Missing(); }
void HeroElement::SetState(ElementStates state) { Missing(); }
Engine::HeroId HeroElement::HeroId() const { return Missing(); }
void HeroLayout::ResetHeroLayoutSmall(const Engine::QorId& id, const Engine::HeroDataId& base, bool heroElement,
                                      std::shared_ptr<HeroLayoutCallbacks> callbacks, int32_t index, int32_t filteredCount) { Missing(); }
void HeroLayout::Refresh() { Missing(); }
void HeroLayout::SetGray(bool gray) { Missing(); }
void HeroFlipper::SetHeroes(std::vector<Engine::HeroDataId> heroes) { Missing(); }

}
