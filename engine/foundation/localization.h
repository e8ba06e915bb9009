#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Qor::Engine {

using NamedTexts = std::vector<std::pair<std::string, std::string>>;

// Looks texts up in the player's language; a key without a text is its own text.
class ILocalization {
public:
    virtual ~ILocalization() = default;
    virtual std::string GetLocalization(std::string_view key) const = 0;
};

// The texts of the running game, through which configuration records give their names. Set by the game at login.
inline const ILocalization* CurrentLocalization = nullptr;

inline std::string GetLocalization(std::string_view key) {
    return CurrentLocalization ? CurrentLocalization->GetLocalization(key) : std::string(key);
}

}
