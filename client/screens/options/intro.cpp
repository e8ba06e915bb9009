#include "client/screens/options/intro.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Intro::Parts : Platform::View {};
void Intro::RegisterTypes(Platform::Types&) {}
Intro::Intro(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Intro) {}
Intro::~Intro() = default;
void Intro::TrimAndValidateNameString(std::string& name) const { Missing(); }
void Intro::HandleCheckPlayerName(const std::string& name, bool isValid, bool isEmpty, const std::string& reason) { Missing(); }
void Intro::HandleChangeDefaultName(const std::string& name) { Missing(); }
void Intro::AllowPlayerName() { Missing(); }
Platform::Running Intro::PlayInitialHeroSelection() { return Missing(); }
void Intro::ResetInitialHeroList() { Missing(); }

}
