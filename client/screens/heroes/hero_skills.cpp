#include "client/screens/heroes/hero_skills.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct HeroSkills::Parts : Platform::View {};
void HeroSkills::RegisterTypes(Platform::Types&) {}
HeroSkills::HeroSkills(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::HeroInfo) {}
HeroSkills::~HeroSkills() = default;
void RefreshScrollCounts(Platform::Object& table, Engine::ScrollType type, Platform::Object* highlight, Engine::ScrollType current,
                         Engine::Elements element) { Missing(); }

}
