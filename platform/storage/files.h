#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Qor::Platform {

// The whole content; nothing when there is no such file or it cannot be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

// Puts the bytes in the place of what the file held. Whenever the device stops, the file holds either the old bytes or the
// new ones, whole. Only the player's own account can read it. std::system_error when it cannot be written.
void ReplaceFile(const std::filesystem::path& file, std::string_view bytes);

// Adds the bytes to the end of a file that exists, without waiting for the disk. std::system_error.
void AddToFile(const std::filesystem::path& file, std::string_view bytes);

// Waits until the disk has what was written to the file. std::system_error.
void FlushFile(const std::filesystem::path& file);

}
