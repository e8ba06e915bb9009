#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

namespace Qor {

// What the environment sets for the program; empty where it does not.
inline std::string Setting(const char* name) {
    auto* value = std::getenv(name);
    return value ? value : "";
}

// Where a program keeps its files for this user.
inline std::filesystem::path DataFolder(const char* program) {
    std::filesystem::path home = Setting("HOME");
    return (home.empty() ? "." : home) / ".local/share" / program;
}

}
