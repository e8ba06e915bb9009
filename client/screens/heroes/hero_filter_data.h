#pragma once

#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <algorithm>
#include <array>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Qor::Client {

// What a search wants of a kind of property. No excluded entry may match; if there are others, one of them must.
template<class T>
struct SearchList {
    std::vector<T> Wanted, Excluded;
    bool operator==(const SearchList&) const = default;
    bool Allows(const auto& matches) const {
        return std::ranges::none_of(Excluded, matches) && (Wanted.empty() || std::ranges::any_of(Wanted, matches));
    }
};

struct HeroRange {
    int32_t Least = 1, Most = std::numeric_limits<int32_t>::max();
    bool operator==(const HeroRange&) const = default;
    bool Has(int32_t value) const { return (Least <= 1 || value >= Least) && value <= Most; }       // an open end also has what is below 1
    HeroRange Within(const HeroRange& other) const { return {std::max(Least, other.Least), std::min(Most, other.Most)}; }
};

// A search text, understood: "bob", "legendary", "element:fire,!dark & level:10-20". Large letters and blanks don't count.
struct HeroSearch {
    SearchList<std::string> Names, Alignments, Traits, Elements, Keywords;
    SearchList<int64_t> Stars, Runes, RuneSlots;
    HeroRange Level, Size;                                                  // what it costs in a party is its size
    bool operator==(const HeroSearch&) const = default;

    static std::optional<HeroSearch> Parse(std::string_view text, int32_t maxLevel, int32_t maxSize);         // nothing when it can't be understood
    bool Finds(Engine::Metagame& metagame, const Engine::Hero& hero) const;       // but for level and size
private:
    bool Read(std::string_view term, int32_t maxLevel, int32_t maxSize);
};

// Which of the player's heroes a list shows.
struct HeroFilterData {
    bool Normal = true, Others = true, Favorites = true, ExpMaterials = true, EvolveMaterials = true, Sacrifices = true;
    bool GoldMaterials = true, PartyHeroes = true, MaxLevelOnly = false, Reverse = false;
    std::array<bool, 6> Stars{true, true, true, true, true, true};
    std::array<bool, 5> Elements{true, true, true, true, true};             // in the order of their flags
    HeroRange Level, Size;
    std::optional<HeroSearch> Search;                                       // narrows further what the rest lets through
    bool operator==(const HeroFilterData&) const = default;

    using Switch = std::pair<std::string_view, bool*>;
    std::array<Switch, 21> Switches();                                      // all that are on or off, by name
    HeroRange Narrowed(HeroRange HeroFilterData::*own, HeroRange HeroSearch::*searched) const {      // by the search
        return Search ? (this->*own).Within((*Search).*searched) : this->*own;
    }
    bool Passes(Engine::Metagame& metagame, const Engine::HeroId& hero) const;
};

}
