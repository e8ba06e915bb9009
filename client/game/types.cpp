/*
 * Gathers the type registrations of the client's parts into one call: art is added through the
 * world itself first, then the network, shell, list, widget, battle, visual and menu types enter
 * the same registry, world.Types.
 */
#include "client/game/types.h"

#include "art/art.h"
#include "client/battle/battle_types.h"
#include "client/screens/meta_client.h"
#include "client/shell/shell_types.h"
#include "client/ui/widget_types.h"
#include "client/visuals/visual_types.h"
#include "network/content/asset_reference_container.h"

namespace Qor::Client {

void RegisterClientTypes(Platform::World& world) {
    Art::AddArt(world);
    auto& types = world.Types;
    Network::RegisterAssetTypes(types);
    RegisterShellTypes(types);
    RegisterListTypes(types);
    RegisterWidgetTypes(types);
    RegisterBattleTypes(types);
    RegisterVisualTypes(types);
    MetaClient::RegisterTypes(types);
}

}
