#include "client/types.h"

#include "client/shell/shell_types.h"
#include "client/ui/widget_types.h"

namespace Qor::Client {

void RegisterClientTypes(Platform::Types& types) {
    RegisterShellTypes(types);
    RegisterListTypes(types);
    RegisterWidgetTypes(types);
}

}
