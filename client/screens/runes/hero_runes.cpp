#include "client/screens/runes/hero_runes.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct HeroRunes::Parts : Platform::View {};
void HeroRunes::RegisterTypes(Platform::Types&) {}
HeroRunes::HeroRunes(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::HeroInfo) {}
HeroRunes::~HeroRunes() = default;
void HeroRunes::BindRune(const Engine::RuneId& rune, bool setActivated, bool playAnimations) { Missing(); }
void HeroRunes::UnbindRune(int32_t slot, bool playAnimations) { Missing(); }
void HeroRunes::OpenRunePanel(const Engine::RuneId& rune) { Missing(); }
void HeroRunes::CloseRunePanel() { Missing(); }
void HeroRunes::DisableRuneDismantle() { Missing(); }

}
