/*
 * Constructs the opponents screen under its own screen type, with empty Parts and a type
 * registration that does nothing.
 */
#include "client/screens/guild/pvp_opponents.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct PvPOpponents::Parts : Platform::View {};
void PvPOpponents::RegisterTypes(Platform::Types&) {}
PvPOpponents::PvPOpponents(MetaClient& meta) : ClientBase(meta,
                           Engine::ScreenType::PvpOpponents) {}
PvPOpponents::~PvPOpponents() = default;

}
