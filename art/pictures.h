#pragma once

#include "platform/draw/painter.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Art {

using Platform::Bitmap;
using Platform::Color;
using Platform::Painter;

// What a picture's name says about how to paint it. Names like "ElementIcon_Fire" or "RuneShardIcon" fall into words at
// capitals, digits and signs; the first one that names a colour or a shape counts.
struct PictureName {
    explicit PictureName(std::string_view name);
    bool Has(std::string_view word) const;
    std::vector<std::string> Words;                                         // in lower case
    Color Tint;
    uint32_t Hash;                                                          // for all that the name leaves open
};

uint32_t HashOf(std::string_view text);
Color FromRgb(uint32_t rgb);

// Choices that a name always makes alike.
class Choices {
public:
    explicit Choices(uint32_t seed) : state(seed | 1) {}
    int Below(int count) { return int(Next() % uint32_t(count)); }
    float Between(float low, float high) { return low + (high - low) * float(Next() % 4096) / 4095; }
    bool OneIn(int count) { return Below(count) == 0; }
    template<class T, size_t N>
    const T& Of(const T (&list)[N]) {
        return list[size_t(Below(int(N)))];
    }
private:
    uint32_t Next() {
        state ^= state << 13, state ^= state >> 17, state ^= state << 5;
        return state * 2654435769u >> 4;
    }
    uint32_t state;
};

// Paints the picture of that name, which has no file, into a place of that size; pixels for each canvas unit.
Bitmap PaintPicture(std::string_view name, int width, int height, float scale);
bool IsDrawn(std::string_view name);                                        // else only its initials are painted

enum class Sight : uint8_t { Castle, Forest, Volcano, Ruins, Crystals, Village };
Sight SightOf(const PictureName& name);                                     // of a place: the same in its landscape and on its isle

bool PaintIcon(Painter& painter, const PictureName& name);                  // false when no word is a shape
void PaintGlow(Painter& painter, const PictureName& name);                  // a light of some shape; with "Flame" what it comes from
void PaintEmblem(Painter& painter, const PictureName& name);
void PaintInitials(Painter& painter, const PictureName& name);
void PaintFigure(Painter& painter, const PictureName& name);
void PaintLandscape(Painter& painter, const PictureName& name);
void PaintIsle(Painter& painter, const PictureName& name);

}
