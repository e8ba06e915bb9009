#include "client/shell/shell_types.h"

#include "client/shell/network_connectivity.h"
#include "client/shell/object_cache.h"

namespace Qor::Client {

void RegisterShellTypes(Platform::Types& t) {
    t.Add<ObjectCacheInstance>("ObjectCacheInstance");
    t.Add<NetworkConnectivity>("NetworkConnectivity")
        .Field("Icon", &NetworkConnectivity::Icon)
        .Field("ActionBlocker", &NetworkConnectivity::ActionBlocker)
        .Field("MinAlpha", &NetworkConnectivity::MinAlpha);
}

}
