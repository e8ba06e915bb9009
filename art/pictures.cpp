/*
 * Turns a picture's name into words, a tint and a hash, and then into a painted bitmap. The words
 * choose the painter and, where one of them is known, the tint; the hash settles what they leave
 * open, so the same name gives the same picture. A name goes through SplitName, HashOf and TintOf
 * once, when PictureName is made, and PaintByWords then hands it to the first painter that fits.
 * Initials are the last resort.
 */
#include "art/pictures.h"

#include "art/drawings.h"

#include <algorithm>
#include <span>

namespace Qor::Art {

using namespace Platform;

// Signs of the interface are white, so that a tint gives them any colour.
struct WordsOfColor {
    // Red in the highest of the three bytes, as FromRgb reads it.
    uint32_t Rgb;
    std::string_view Words;
};
static constexpr WordsOfColor colors[] = {
    {0xe8552f, "fire"}, {0x2f8fe0, "water"}, {0x4caf3f, "nature"}, {0xf0c53a, "light"}, {0x8a68da, "dark token"}, {0xc93a8c, "chaos"},
    {0x8d97a5, "common"}, {0x4fae5b, "uncommon"}, {0x3d86e0, "rare shard"}, {0x9a55dd, "epic"}, {0xf0a030, "legendary"},
    {0xe5484d, "deity"}, {0xf4bd36, "gold trophy crown lantern"}, {0xb4c0d0, "silver hammer tinkerer medal league"},
    {0xc98350, "bronze"}, {0x37c3e8, "gem"}, {0xf5d02f, "energy"}, {0xe0433f, "health heart heal target leech drain"}, {0x4f8df0, "mana"},
    {0x6cc13c, "poison"}, {0xd8a23a, "honor"}, {0x7fd6e8, "soul"}, {0x74d47a, "check"}, {0xffd24a, "star critical stunned stun experience"},
    {0xb9c3d6, "lock"}, {0x7fb4e8, "shield chat reflect defence globe language location"}, {0x6fcf9f, "ticket"}, {0xc07a3c, "chest"},
    {0xe8c15a, "key clock podium rank premium"}, {0xe6d3a3, "scroll quest"}, {0xd65fb0, "potion"}, {0xe5654d, "boss"},
    {0xc6d0e2, "melee pvp raid attack"}, {0x8fcf6a, "ranged accuracy dodge"}, {0xb48cff, "spell cursed curse"}, {0xc3ccdd, "piece"},
    
    {0xffffff, "white"}, {0xe2643f, "shop"}, {0x8ea3d0, "castle fort main home altar film"}, {0x9a6ad8, "book codex summon evolve"},
    {0xe0577a, "gift calendar"}, {0x4fbfd0, "portal"}, {0xd9bd84, "map story"}, {0x9fb0d8, "person friend"},
    {0xe0a04a, "hero heroes plug"}, {0x4fa8e0, "guild"}, {0xa9b4c8, "stone"}, {0xc98f4e, "bag"}, {0x6f7ba6, "bomb"},
    {0x6fcf6a, "recovery regeneration"}, {0xf3d3ae, "hand"}, {0x7fd04a, "poisoned"}, {0xff6a4a, "enraged enrage"}, {0x8fc8ff, "shielded"},
    {0x8fdcff, "frozen freeze frost ice"}, {0xff9a3c, "burning burn"}, {0xa26be0, "corrupted corrupt"},
    {0xf0f5ff, "settings close left right up down menu mail replay info plus minus search slash"},
    {0xf0f5ff, "filter sort edit sound music eye follow copy exit help camera"},
};
// The last word's digit is the index, counted from 1: "3" gives the third colour.
static constexpr uint32_t milestones[] = {0xb4c0d0, 0xc98350, 0x3d86e0, 0x9a55dd, 0xf4bd36};  // by their numbers

Color FromRgb(uint32_t rgb) { return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1}; }

static std::vector<std::string> SplitName(std::string_view name) {
    std::vector<std::string> words;
    auto kind = [](char c) {
        // Bytes from 128 up belong to letters outside ASCII. They count as small letters, so UTF-8
        // names aren't cut inside a character, and they stay as they are.
        return c >= 'A' && c <= 'Z' ? 'A' : c >= 'a' && c <= 'z' ? 'a' : c >= '0' && c <= '9' ? '0' : uint8_t(c) >= 128 ? 'a' : ' ';
    };
    char before = ' ';
    for (size_t i = 0; i < name.size(); i++) {
        char own = kind(name[i]);
        bool lastOfCapitals = own == 'A' && before == 'A' && i + 1 < name.size() && kind(name[i + 1]) == 'a'; // PvPEnergy, HPBar
        // A word starts after a sign, at the last of several capitals, or where the kind changes,
        // except from a capital to its small letters. So "HPBar" gives "hp" and "bar", and
        // "Milestone3" gives "milestone" and "3".
        bool starts = own != ' ' && (before == ' ' || lastOfCapitals || (own != before && !(before == 'A' && own == 'a')));
        if (starts) words.emplace_back();
        if (own != ' ') words.back() += own == 'A' ? char(name[i] + 32) : name[i];
        before = own;
    }
    return words;
}

// FNV-1a over the bytes, with the high bits then folded into the low ones, since a remainder such
// as hash % 6 would otherwise use them poorly. Overflow wraps, as unsigned numbers do. A change
// here would repaint all that depends on a name's hash.
uint32_t HashOf(std::string_view text) {
    uint32_t hash = 2166136261u;
    for (char c : text) hash = (hash ^ uint8_t(c)) * 16777619u;
    return hash ^ hash >> 15;
}

static Color TintOf(const std::vector<std::string>& words, uint32_t hash) {
    if (std::ranges::count(words, "milestone"))
        if (size_t number = size_t(words.back()[0] - '1'); number < std::size(milestones)) return FromRgb(milestones[number]);
    // For a background the last word alone decides. The call goes no deeper, because it passes a
    // single word.
    if (std::ranges::count(words, "background") && words.size() > 1) return TintOf({words.back()}, hash);
    // The first six rows of the table must stay the elements: they are searched first, and the
    // fallback below picks among them.
    static constexpr std::span<const WordsOfColor> all = colors, elements = all.first(6);
    for (auto known : {elements, all})                                      // "Scroll_Royal_Fire" is rather of fire than a scroll
        for (auto& word : words)
            for (auto& color : known)
                if (HasWord(color.Words, word)) return FromRgb(color.Rgb);
    return FromRgb(colors[hash % 6].Rgb);
}

// Whoever has several pictures looks alike in all of them.
static std::string_view WithoutKind(std::string_view name) {
    // This shortens the text for the hash alone; the words keep "portrait" or "figure", which
    // choose the painter.
    for (std::string_view kind : {"_Portrait", "_Figure"})
        if (name.ends_with(kind)) return name.substr(0, name.size() - kind.size());
    return name;
}

// The tint is set in the body because it needs both the words and the hash.
PictureName::PictureName(std::string_view name) : Words(SplitName(name)), Hash(HashOf(WithoutKind(name))) { Tint = TintOf(Words, Hash); }

bool PictureName::Has(std::string_view word) const { return std::ranges::find(Words, word) != Words.end(); }

static bool PaintByWords(Painter& painter, const PictureName& name) {
    static constexpr std::pair<std::string_view, void (*)(Painter&, const PictureName&)> kinds[] = {
        {"glow", PaintGlow},         {"isle", PaintIsle},     {"illustration", PaintLandscape}, {"illustrations", PaintLandscape},
        {"portrait", PaintFigure},   {"figure", PaintFigure}, {"emblem", PaintEmblem}};
    // The order of the table decides, not that of the words: a name with both "isle" and
    // "illustration" becomes an isle.
    for (auto [word, paint] : kinds)
        if (name.Has(word)) return paint(painter, name), true;
    return PaintIcon(painter, name);
}

Bitmap PaintPicture(std::string_view name, int width, int height, float scale) {
    Painter painter(width, height, scale);
    PictureName own(name);
    if (!PaintByWords(painter, own)) PaintInitials(painter, own);
    return painter.Finish();
}

bool IsDrawn(std::string_view name) {
    // Really paints, on a canvas of one pixel, so the answer comes from the same rules as in
    // PaintPicture and needs no second list of known words.
    Painter painter(1, 1, 1);
    return PaintByWords(painter, PictureName(name));
}

}
