#pragma once

#include <string>
#include <string_view>

namespace Qor {

// Texts may hold tags such as <color=yellow>. A word joiner after its "<" makes one plain: it is shown, not obeyed.
inline constexpr std::string_view WordJoiner = "\u2060";

// Signs that set the direction of what follows them: a name would turn the sentence around that it stands in.
inline bool SetsDirection(std::string_view sign) {
    return (sign >= "\u202A" && sign <= "\u202E") || (sign >= "\u2066" && sign <= "\u2069");
}

inline std::string AsPlainText(std::string_view written) {                  // what players wrote
    std::string plain;
    for (size_t i = 0; i < written.size(); i++) {
        if (SetsDirection(written.substr(i, 3))) {
            i += 2;
            continue;
        }
        plain += written[i];
        if (written[i] == '<') plain += WordJoiner;
    }
    return plain;
}

}
