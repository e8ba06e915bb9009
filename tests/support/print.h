#pragma once

#include "platform/scene/geometry.h"

#include <ostream>

// How failures and the names of tests show values; every test that compares them includes this.
namespace Qor::Platform {

inline void PrintTo(Vec2 value, std::ostream* out) { *out << value.X << "x" << value.Y; }

}
