#pragma once

#include "platform/scene/world.h"

namespace Qor::Client {

// All that content files of the client can name: components, views and pictures. After the world's interface.
void RegisterClientTypes(Platform::World& world);

}
