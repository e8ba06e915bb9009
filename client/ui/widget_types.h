/*
 * Declares two functions that each take the scene's type table by reference.
 */
#pragma once

#include "platform/scene/types.h"

namespace Qor::Client {

void RegisterListTypes(Platform::Types& t);
void RegisterWidgetTypes(Platform::Types& t);

}
