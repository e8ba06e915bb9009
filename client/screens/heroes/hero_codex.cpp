#include "client/screens/heroes/hero_codex.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct HeroCodex::Parts : Platform::View {};
void HeroCodex::RegisterTypes(Platform::Types&) {}
HeroCodex::HeroCodex(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::HeroCodex) {}
HeroCodex::~HeroCodex() = default;
void HeroCodex::OpenHeroCodex() { Missing(); }
void HeroCodex::OpenHeroCodexCraftingTab() { Missing(); }

}
