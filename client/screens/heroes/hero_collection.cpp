#include "client/screens/heroes/hero_collection.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct HeroCollection::Parts : Platform::View {};
void HeroCollection::RegisterTypes(Platform::Types&) {}
HeroCollection::HeroCollection(MetaClient& meta) : ClientBase(meta,
                               Engine::ScreenType::HeroCollection) {}
HeroCollection::~HeroCollection() = default;
void HeroCollection::GoToHeroCollection() { Missing(); }
void HeroCollection::GoToTutorialBattle() { Missing(); }
void HeroCollection::GoToCachedHeroCollection() { Missing(); }
void HeroCollection::Reset() { Missing(); }
void HeroCollection::ShowPage() { Missing(); }
void HeroCollection::LeavePage(bool toPvP) { Missing(); }
void HeroCollection::InitHeroCollection() { Missing(); }
void HeroCollection::MarkHeroSeen(const Engine::HeroId& hero) { Missing(); }
bool HeroCollection::IsNew(const Engine::HeroId& hero) const { return Missing(); }
void HeroCollection::HandleHeroClick(const Engine::HeroId& hero, bool isPartyClick) { Missing(); }
bool HeroCollection::SellingHeroes() const { return Missing(); }
bool HeroCollection::IsChosenForSale(const Engine::HeroId& hero) const { return Missing(); }
void HeroCollection::EnableHeroSellButton() { Missing(); }
void HeroCollection::DisableHeroSell() { Missing(); }

}
