#include "client/screens/runes/workshop.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Workshop::Parts : Platform::View {};
void Workshop::RegisterTypes(Platform::Types&) {}
Workshop::Workshop(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Tinkerer) {}
Workshop::~Workshop() = default;
void Workshop::OpenTinkerer() { Missing(); }
void Workshop::PlayTinkererUnlock() { Missing(); }
Routine Workshop::ShowTuning(Engine::RuneId rune) { return Missing(); }
void Workshop::CloseTinkererRuneCard() { Missing(); }

}
