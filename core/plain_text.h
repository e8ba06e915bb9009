#pragma once

#include <string>
#include <string_view>

namespace Qor {

// Texts may hold tags such as <color=yellow>. A word joiner after its "<" makes one plain: it is shown, not obeyed.
inline constexpr std::string_view WordJoiner = "\u2060";

inline std::string AsPlainText(std::string_view written) {                  // what players wrote
    std::string plain;
    for (char sign : written) {
        plain += sign;
        if (sign == '<') plain += WordJoiner;
    }
    return plain;
}

}
