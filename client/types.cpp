#include "client/types.h"

#include "client/shell/shell_types.h"
#include "client/ui/widget_types.h"
#include "network/content/asset_reference_container.h"

namespace Qor::Client {

void RegisterClientTypes(Platform::Types& types) {
    Network::RegisterAssetTypes(types);
    RegisterShellTypes(types);
    RegisterListTypes(types);
    RegisterWidgetTypes(types);
}

}
