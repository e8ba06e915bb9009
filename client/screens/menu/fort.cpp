/*
 * Connects the client with the Fort screen type; constructor and destructor stand here because the
 * unique_ptr to Parts needs the complete struct to delete it.
 */
#include "client/screens/menu/fort.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Fort::Parts : Platform::View {};
void Fort::RegisterTypes(Platform::Types&) {}
Fort::Fort(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Fort) {}
Fort::~Fort() = default;
void Fort::InitPvPHeroCollection() { Missing(); }
bool Fort::EditingPvPParty() const { return Missing(); }
bool Fort::IsSlotEmpty(int32_t index) const { return Missing(); }
void Fort::ShowPartyCost(bool exceeded) { Missing(); }

}
