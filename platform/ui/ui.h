#pragma once

#include "platform/scene/world.h"

namespace Qor::Platform {

// Layout, touches and keys for a world, and its widgets by name. Before anything is built in it.
void AddInterface(World& world);

void RegisterUiTypes(Types& types);

}
