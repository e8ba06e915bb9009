#pragma once

#include "platform/scene/types.h"

namespace Qor::Client {

// All components and views of the client that content files can name.
void RegisterClientTypes(Platform::Types& types);

}
