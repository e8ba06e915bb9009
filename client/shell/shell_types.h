/*
 * Declares the registration of the shell's components for use by content.
 */
#pragma once

#include "platform/scene/types.h"

namespace Qor::Client {

void RegisterShellTypes(Platform::Types& t);

}
