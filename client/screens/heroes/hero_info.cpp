#include "client/screens/heroes/hero_info.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct HeroInfo::Parts : Platform::View {};
void HeroInfo::RegisterTypes(Platform::Types&) {}
HeroInfo::HeroInfo(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::HeroInfo) {}
HeroInfo::~HeroInfo() = default;
void HeroInfo::OpenHeroInfo(const Engine::HeroId& hero, HeroInfoManner manner) { Missing(); }
void HeroInfo::OpenHeroInfo(const Engine::HeroDataId& hero, HeroInfoManner manner) { Missing(); }
const Engine::HeroId& HeroInfo::CurrentHeroId() const { Missing(); static const Engine::HeroId none; return none; }
void HeroInfo::SetCurrentHeroId(const Engine::HeroId& hero) { Missing(); }
bool HeroInfo::ShowAdvancedTabs() const { return Missing(); }
void HeroInfo::RefreshRunesLock() { Missing(); }
void HeroInfo::CloseHeroInfo(bool showOffers) { Missing(); }

}
