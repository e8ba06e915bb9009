/*
 * Declares the call that makes the visual components known to Types.
 */
#pragma once

#include "platform/scene/types.h"

namespace Qor::Client {

void RegisterVisualTypes(Platform::Types& types);

}
