#pragma once

#include <cstdlib>
#include <string>

namespace Qor {

// What the environment sets for the program; empty where it does not.
inline std::string Setting(const char* name) {
    auto* value = std::getenv(name);
    return value ? value : "";
}

}
