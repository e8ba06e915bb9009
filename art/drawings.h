#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Qor::Art {

// The art of the small pictures. Outlines lie on a square of 100, y downwards; what runs the other way round cuts a hole.

bool HasWord(std::string_view words, std::string_view word);                // in a list with blanks; also in the plural

struct Drawing {
    struct Part {
        std::string_view Path;
        float Tone = 0;                                                     // of the picture's colour: towards white, below 0 towards black
        float Pen = 0;                                                      // drawn along the path with this thickness instead of filled
    };
    std::string_view Words;                                                 // that name it
    std::vector<Part> Parts;                                                // the first one is the whole outline
};
struct Sign {                                                               // one of the font's
    std::string_view Words;
    char32_t Character;
};
struct LightShape {
    std::string_view Word, Path;
};
struct Emblem {                                                             // of a guild
    uint32_t Dye;                                                           // of its cloth
    std::string_view Sign, Cloth;                                           // what is sewn on it, by its word; its outline
};

const std::vector<Drawing>& Drawings();
const std::vector<Sign>& Signs();
const std::vector<LightShape>& LightShapes();
const std::vector<Emblem>& Emblems();
const std::vector<std::string_view>& RuneSigns();
const std::vector<std::string_view>& RuneStones();                          // for any of a hero's places, then one for each

}
