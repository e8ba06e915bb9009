#include "client/shell/shell_types.h"

#include "client/shell/object_cache.h"

namespace Qor::Client {

void RegisterShellTypes(Platform::Types& t) { t.Add<ObjectCacheInstance>("ObjectCacheInstance"); }

}
