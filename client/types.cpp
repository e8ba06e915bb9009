/*
 * Collects the client's type registrations in one call, so that the program needs a single entry
 * point. Most are passed on to functions of their own areas; Marker is described here field by
 * field.
 */
#include "client/types.h"

#include "client/battle/battle_types.h"
#include "client/screens/meta_client.h"
#include "client/shell/shell_types.h"
#include "client/ui/widget_types.h"
#include "client/visuals/marker_manager.h"
#include "platform/content/animator.h"
#include "platform/ui/text.h"
#include "network/content/asset_reference_container.h"

namespace Qor::Client {

void RegisterClientTypes(Platform::Types& types) {
    Network::RegisterAssetTypes(types);
    RegisterShellTypes(types);
    RegisterListTypes(types);
    RegisterWidgetTypes(types);
    RegisterBattleTypes(types);
    // The strings are the names under which content files find the type and its fields, so they
    // must stay when a member is renamed.
    types.Add<Marker>("Marker")
        .Field("Id", &Marker::Id)
        .Field("Kind", &Marker::Kind)
        .Field("MarkerObject", &Marker::MarkerObject)
        .Field("MarkerText", &Marker::MarkerText)
        .Field("Animator", &Marker::Animator)
        .Field("BooleanKey", &Marker::BooleanKey);
    MetaClient::RegisterTypes(types);
}

}
