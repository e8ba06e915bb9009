/*
 * Gives tests opaque red, green and blue as compile-time constants.
 */
#pragma once

#include "platform/scene/geometry.h"

namespace Qor::Platform {

inline constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

}
