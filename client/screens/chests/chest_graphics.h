#pragma once

#include <string>
#include <string_view>

namespace Qor::Client {

// The sprite of a chest: that of its icon where it has one, for example that of a league, else that of its kind.
inline std::string ChestPicture(std::string_view graphicsId, std::string_view iconId) { return std::string(iconId.empty() ? graphicsId : iconId); }
inline std::string OpenedChestPicture(const std::string& picture) { return "Opened_" + picture; }

}
