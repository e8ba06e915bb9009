/*
 * Maps engine values to fixed colours, each lookup depending on its argument alone. Every enum
 * lookup also has an answer for values it doesn't list, so callers needn't check first. Channels
 * run from 0 to 1, and the listed colours are fully opaque.
 */
#include "client/visuals/colors.h"

#include <map>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Nothing is clamped, so the arguments must lie between 0 and 255; 255 becomes exactly 1.
static constexpr Color Bytes(int red, int green, int blue) { return {float(red) / 255, float(green) / 255, float(blue) / 255, 1}; }

Color GetElementColor(Elements element) {
    static const std::map<Elements, Color> colors{{Elements::Fire, {1, 0, 0, 1}},
                                                  {Elements::Water, Bytes(0, 180, 255)},
                                                  {Elements::Nature, {0, 1, 0, 1}},
                                                  {Elements::Light, {1, 0.92156863f, 0.015686275f, 1}},
                                                  {Elements::Dark, {1, 0, 1, 1}},
                                                  {Elements::Light | Elements::Dark, {0.5f, 0.5f, 0.5f, 1}},
                                                  {Elements::All, {1, 1, 1, 1}}};
    // The whole set of flags is the key: a mixture outside the table, such as Fire with Nature, is
    // black rather than a blend.
    auto found = colors.find(element);
    return found == colors.end() ? Color{0, 0, 0, 1} : found->second;
}

Color GetHeroRarityColor(Rarity rarity) {
    switch (rarity) {
        case Rarity::Common: return Bytes(207, 214, 230);
        case Rarity::Uncommon: return Bytes(166, 227, 160);
        case Rarity::Rare: return Bytes(156, 200, 255);
        case Rarity::Epic: return Bytes(201, 155, 255);
        case Rarity::Legendary: return Bytes(255, 200, 110);
        case Rarity::Deity: return Bytes(255, 164, 156);
        default: return {};
    }
}
// Goes by the number behind the enum, so both rarities must keep their values in step.
Color GetRuneRarityColor(RuneRarity rarity) { return GetHeroRarityColor(Rarity(rarity)); }

Color GetAwakenRankTextColor(AwakenRank rank) {
    // The last colour serves all ranks but silver and gold.
    return rank == AwakenRank::Silver ? Bytes(101, 245, 250) : rank == AwakenRank::Gold ? Bytes(255, 235, 0) : Bytes(255, 121, 29);
}
Color GetAwakenRankBgColor(AwakenRank rank) {
    return rank == AwakenRank::Silver ? Bytes(4, 171, 207) : rank == AwakenRank::Gold ? Bytes(251, 204, 3) : Bytes(115, 40, 5);
}
Color AmountColor(bool isEnough) { return isEnough ? Bytes(184, 239, 172) : Bytes(255, 159, 147); }

Color EssenceToColor(RuneEssence essence) {
    switch (essence) {
        case RuneEssence::Red: return {0.9f, 0.3f, 0.25f, 1};
        case RuneEssence::Blue: return {0.3f, 0.5f, 0.95f, 1};
        case RuneEssence::Green: return {0.35f, 0.8f, 0.35f, 1};
        case RuneEssence::White: return {1, 1, 1, 1};
        // A dark grey stands in for any essence not named above.
        default: return {0.2f, 0.2f, 0.25f, 1};
    }
}

}
