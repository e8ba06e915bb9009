/*
 * Reads the short texts of configuration cells: a name with a count, or a word with a star count.
 */
#include "engine/config/read.h"

#include "core/log.h"

namespace Qor::Engine {

// The results hold views, so the given texts must outlive them. "fire4_10" gives "fire4" and 10;
// parts after the second are ignored.
std::vector<CountedText> ReadCountedTexts(std::string_view record, std::string_view field, const std::vector<std::string>& texts) {
    std::vector<CountedText> read;
    for (size_t i = 0; i < texts.size(); i++) {
        auto parts = Split(texts[i], '_');
        if (parts.size() < 2) {
            EngineLog.Warning("{0} has invalid {1} string '{2}' at index {3}", record, field, texts[i], i);
            continue;
        }
        if (auto count = TryParseNumber<int32_t>(parts[1]))
            read.push_back({parts[0], *count});
        else
            EngineLog.Warning("{0} has invalid {1} count '{2}' at index {3}", record, field, parts[1], i);
    }
    return read;
}

// Null means that another word stands there. Once the word matches, a number must follow:
// "random4" gives 4, but a bare "random" throws.
std::optional<int32_t> TryReadStars(std::string_view text, std::string_view word) {
    if (!text.starts_with(word)) return std::nullopt;
    return ParseNumber<int32_t>(text.substr(word.size()));
}

std::optional<ElementStars> TryReadElementStars(std::string_view text) {
    static constexpr std::pair<std::string_view, Elements> words[] = {
        {"fire", Elements::Fire},   {"water", Elements::Water}, {"nature", Elements::Nature},
        {"light", Elements::Light}, {"dark", Elements::Dark},
    };
    // No word here begins another, so their order does not matter.
    for (auto& [word, element] : words)
        if (auto stars = TryReadStars(text, word)) return ElementStars{element, *stars};
    return std::nullopt;
}

}
