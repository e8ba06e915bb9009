/*
 * Paints a picture from nothing but its name. A PictureName splits the name into lower-case words,
 * hashes it, and takes its tint from the first word with a known colour or, failing that, from the
 * hash. PaintPicture then picks a painter by the words, and a name that fits no icon gets its
 * initials.
 */
#include "platform/draw/pictures.h"

#include <algorithm>

namespace Qor::Platform {

struct NamedColor {
    std::string_view Word;
    uint32_t Rgb;
};
// The first six are also the tints for names without a known word, chosen by hash % 6, so a new
// colour belongs behind them.
static constexpr NamedColor colors[] = {
    {"fire", 0xe8552f},   {"water", 0x2f8fe0},    {"nature", 0x4caf3f}, {"light", 0xf0c53a},  {"dark", 0x8a68da},      {"chaos", 0xc93a8c},
    {"common", 0x8d97a5}, {"uncommon", 0x4fae5b}, {"rare", 0x3d86e0},   {"epic", 0x9a55dd},   {"legendary", 0xf0a030}, {"deity", 0xe5484d},
    {"gold", 0xf4bd36},   {"silver", 0xb4c0d0},   {"bronze", 0xc98350}, {"gem", 0x37c3e8},    {"energy", 0xf5d02f},    {"health", 0xe0433f},
    {"heart", 0xe0433f},  {"mana", 0x4f8df0},     {"poison", 0x6cc13c}, {"honor", 0xd8a23a},  {"soul", 0x7fd6e8},      {"check", 0x74d47a},
    {"star", 0xffd24a},   {"lock", 0xb9c3d6},     {"shield", 0x7fb4e8}, {"ticket", 0x6fcf9f}, {"chest", 0xc07a3c},     {"key", 0xe8c15a},
    {"scroll", 0xe6d3a3}, {"trophy", 0xf4bd36},   {"potion", 0xd65fb0}, {"boss", 0xe5654d},   {"melee", 0xc6d0e2},     {"ranged", 0x8fcf6a},
    {"spell", 0xb48cff},  {"piece", 0xc3ccdd},     {"clock", 0xe8c15a},
};
// Signs of the interface are white, so that a tint gives them any colour.
static constexpr std::string_view whites[] = {"settings", "close",  "left", "right", "up",    "down",  "menu",
                                              "mail",     "replay", "info", "plus",  "minus", "search", "slash"};

// One s more counts as the plural: gems matches gem.
bool IsWord(std::string_view word, std::string_view known) {
    return word == known || (word.size() == known.size() + 1 && word.starts_with(known) && word.ends_with('s'));
}

static Color FromRgb(uint32_t rgb) { return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1}; }

// A word begins after a separator, at a change of kind, and at the last of several capitals when a
// small letter follows. So HPBar gives hp and bar, and Gold2x gives gold, 2 and x. Bytes from 128
// on count as small letters and are kept unchanged, which leaves UTF-8 letters whole.
static std::vector<std::string> SplitName(std::string_view name) {
    std::vector<std::string> words;
    auto kind = [](char c) {
        return c >= 'A' && c <= 'Z' ? 'A' : c >= 'a' && c <= 'z' ? 'a' : c >= '0' && c <= '9' ? '0' : uint8_t(c) >= 128 ? 'a' : ' ';
    };
    char before = ' ';
    for (size_t i = 0; i < name.size(); i++) {
        char own = kind(name[i]);
        bool lastOfCapitals = own == 'A' && before == 'A' && i + 1 < name.size() && kind(name[i + 1]) == 'a'; // PvPEnergy, HPBar
        bool starts = own != ' ' && (before == ' ' || lastOfCapitals || (own != before && !(before == 'A' && own == 'a')));
        if (starts) words.emplace_back();
        if (own != ' ') words.back() += own == 'A' ? char(name[i] + 32) : name[i];
        before = own;
    }
    return words;
}

// FNV-1a, with the upper bits mixed into the lower ones at the end.
static uint32_t HashOf(std::string_view text) {
    uint32_t hash = 2166136261u;
    for (char c : text) hash = (hash ^ uint8_t(c)) * 16777619u;
    return hash ^ hash >> 15;
}

// The order of the words decides, not that of the table: DarkFire is dark. The white signs must
// match exactly, without a plural.
static Color TintOf(const std::vector<std::string>& words, uint32_t hash) {
    for (auto& word : words) {
        for (auto& color : colors)
            if (IsWord(word, color.Word)) return FromRgb(color.Rgb);
        if (std::ranges::find(whites, word) != std::end(whites)) return {0.94f, 0.96f, 1, 1};
    }
    return FromRgb(colors[hash % 6].Rgb);
}

// Whoever has several pictures looks alike in all of them.
static std::string_view WithoutKind(std::string_view name) {
    // Knight_Portrait and Knight_Figure both hash as Knight, so they fall back to the same tint.
    for (std::string_view kind : {"_Portrait", "_Figure"})
        if (name.ends_with(kind)) return name.substr(0, name.size() - kind.size());
    return name;
}

// Tint needs the words and the hash, so it is set after both.
PictureName::PictureName(std::string_view name) : Words(SplitName(name)), Hash(HashOf(WithoutKind(name))) { Tint = TintOf(Words, Hash); }

bool PictureName::Has(std::string_view word) const { return std::ranges::find(Words, word) != Words.end(); }

// The first case that fits wins: a name with both glow and portrait becomes a glow. Has compares
// whole words without plurals, hence the two forms of illustration.
Bitmap PaintPicture(std::string_view name, int width, int height, float scale) {
    Painter painter(width, height, scale);
    PictureName own(name);
    if (own.Has("glow"))
        PaintGlow(painter, own);
    else if (own.Has("illustration") || own.Has("illustrations"))
        PaintLandscape(painter, own);
    else if (own.Has("portrait") || own.Has("figure"))
        PaintFigure(painter, own);
    else if (!PaintIcon(painter, own))
        PaintInitials(painter, own);
    return painter.Finish();
}

}
