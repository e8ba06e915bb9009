/*
 * Reads the text of a hero search and tests single heroes against the search and the other
 * settings. Parse cuts the text into terms, and Read finds the key of each in the tables and fills
 * the matching list or range of HeroSearch. Passes goes through the plain settings first and calls
 * Finds last, as that one has to build several strings per hero. Words and names meet in the same
 * form, in lower case and without spaces, so both sides must be changed together.
 */
#include "client/screens/heroes/hero_filter_data.h"

#include "core/log.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"

#include <numeric>

namespace Qor::Client {

using namespace Engine;

// --- the search language -------------------------------------------------------------------------------------------------

namespace {

// Both spellings are accepted, and the member pointer says which list of the search the words go
// to, so a new kind of word needs a row here and a test in Finds.
struct WordKey {
    std::string_view One, Many;
    SearchList<std::string> HeroSearch::*List;
};
constexpr WordKey wordKeys[] = {{"name", "names", &HeroSearch::Names},
                                {"alignment", "alignments", &HeroSearch::Alignments},
                                {"trait", "traits", &HeroSearch::Traits},
                                {"element", "elements", &HeroSearch::Elements},
                                {"keyword", "keywords", &HeroSearch::Keywords}};
struct NumberKey {
    std::string_view One, Many;
    SearchList<int64_t> HeroSearch::*List;                                  // null: understood, but it finds nobody
    int32_t Max;
};
constexpr NumberKey numberKeys[] = {{"star", "stars", &HeroSearch::Stars, 6},
                                    {"rune", "runes", &HeroSearch::Runes, Hero::RuneSlots},
                                    {"runeslot", "runeslots", &HeroSearch::RuneSlots, Hero::RuneSlots},
                                    {"#", "number", nullptr, 1000},
                                    {"index", "indices", nullptr, 1000}};
struct Bare {                                                               // what a word without a key means
    std::string_view Word, Key, Value;
};
// "epic" alone means "star:4"; a word that isn't found here is taken as part of a name.
constexpr Bare bareWords[] = {{"common", "star", "1"}, {"uncommon", "star", "2"},  {"rare", "star", "3"},       {"epic", "star", "4"},
                              {"legendary", "star", "5"}, {"mythical", "star", "6"}, {"extra", "keyword", "extra"}};

// Points into the table, or is null when neither spelling fits. Read takes null from the words as
// the sign to try the numbers.
template<class Keys>
auto* FindKey(const Keys& keys, std::string_view word) {
    auto found = std::ranges::find_if(keys, [&](auto& key) { return key.One == word || key.Many == word; });
    return found == std::end(keys) ? nullptr : &*found;
}

// Moves the caller's own view past a single "!", so the rest can be read at once.
bool TakeExclusion(std::string_view& text) {
    bool isExcluded = text.starts_with('!');
    if (isExcluded) text.remove_prefix(1);
    return isExcluded;
}

using Numbers = std::optional<std::vector<int64_t>>;                        // those below 0 are excluded; nothing when they can't be read

// "3,!4" becomes 3 and -4. One piece that can't be read spoils the whole list. The numbers are
// parsed with 32 bits and kept with 64, so the change of sign can't overflow.
Numbers ReadList(std::string_view text) {                                   // "3,!4", or a single one
    std::vector<int64_t> numbers;
    for (auto piece : Split(text, ',')) {
        int64_t sign = TakeExclusion(piece) ? -1 : 1;
        auto number = TryParseNumber<int32_t>(piece);
        if (!number) return {};
        numbers.push_back(sign * *number);
    }
    return numbers;
}

Numbers ReadRange(std::string_view text, int32_t max) {                     // its two ends: "2-4", "3+"; "-4" and "4-" are up to 4
    // The presets stand for an end that isn't given, while an end that can't be read empties its
    // optional and fails the range. "2-4" sets both, "3+" only the low one, and "-4" leaves one
    // piece, which is the high one.
    std::optional<int32_t> low = 1, high = max;
    if (text.find('-') != text.npos) {
        auto ends = Split(text, '-');
        std::erase(ends, "");
        if (ends.empty() || ends.size() > 2) return {};
        high = TryParseNumber<int32_t>(ends.back());
        if (ends.size() == 2) low = TryParseNumber<int32_t>(ends.front());
    } else low = TryParseNumber<int32_t>(text.substr(0, text.find('+')));
    if (!low || !high) return {};
    constexpr int32_t highest = 100;
    int64_t first = std::max(*low, 1);
    // Ends in the wrong order shrink to the first, so "5-2" gives 5 to 5. The cap turns "2-5000"
    // into 2 to 100 and keeps the list that ReadNumbers makes of it short.
    return {{first, std::max<int64_t>(first, std::min(*high, highest))}};
}

// A comma makes it a list, whatever else the text holds.
bool IsRange(std::string_view text) { return text.find(',') == text.npos && text.find_first_of("-+") != text.npos; }

Numbers ReadNumbers(std::string_view text, int32_t max) {
    if (!IsRange(text)) return ReadList(text);
    auto numbers = ReadRange(text, max);
    if (!numbers) return {};
    int64_t first = numbers->front();
    // From the ends 2 and 4 come three entries, 2, 3 and 4. A range starts at 1 or above, so none
    // of its entries can look like an excluded one.
    numbers->resize(size_t(numbers->back() - first + 1));
    std::iota(numbers->begin(), numbers->end(), first);
    return numbers;
}

// Exactly two numbers are needed: "10-30" and "10,30" both work, while a single "30" is refused
// and with it the whole search.
bool ReadLimits(std::string_view text, int32_t max, HeroRange& range) {
    auto ends = IsRange(text) ? ReadRange(text, max) : ReadList(text);
    if (!ends || ends->size() != 2) return false;
    range = {int32_t(ends->front()), int32_t(ends->back())};
    return true;
}

template<class T>
void Put(SearchList<T>& list, T entry, bool isExcluded) { (isExcluded ? list.Excluded : list.Wanted).push_back(std::move(entry)); }

}

std::optional<HeroSearch> HeroSearch::Parse(std::string_view text, int32_t maxLevel, int32_t maxSize) {
    HeroSearch search;
    // The terms are views into this string, so it has to live until the last one is read. "Level:
    // 10-20 & Epic" gives "level:10-20" and "epic".
    auto plain = Str::ToLowerInvariant(Str::RemoveWhitespace(text));
    std::ranges::replace(plain, '_', '&');
    for (auto term : Split(plain, '&'))
        if (!term.empty() && !search.Read(term, maxLevel, maxSize)) return {};
    return search;
}

bool HeroSearch::Read(std::string_view term, int32_t maxLevel, int32_t maxSize) {
    auto pieces = Split(term, ':');
    auto key = pieces.front(), value = pieces.back();
    // Without a colon the term gets its key here, before the test for an empty value, which then
    // refuses things like "star:".
    if (pieces.size() == 1) {
        auto bare = std::ranges::find(bareWords, term, &Bare::Word);
        std::tie(key, value) = bare == std::end(bareWords) ? std::pair("name", term) : std::pair(bare->Key, bare->Value);
    }
    if (pieces.size() > 2 || value.empty()) return false;
    bool isExcluded = key.starts_with('!');
    // However many marks stand before the key, they count as one.
    while (TakeExclusion(key)) {}
    ClientLog.Debug("Parameters: {0}", value);

    if (key == "level" || key == "levels") return ReadLimits(value, maxLevel, Level);
    if (key == "size" || key == "sizes") return ReadLimits(value, maxSize, Size);
    if (auto* words = FindKey(wordKeys, key)) {
        auto& list = this->*words->List = {};                               // the last of a kind counts
        for (auto word : Split(value, ',')) {
            // A mark on the key turns those on the words around: "!name:a,!b" excludes a and wants
            // b.
            bool isWordExcluded = TakeExclusion(word) != isExcluded;
            // Copied, because the view ends with the string in Parse.
            if (!word.empty()) Put(list, std::string(word), isWordExcluded);
        }
        return true;
    }
    auto* numbers = FindKey(numberKeys, key);
    auto entries = numbers ? ReadNumbers(value, numbers->Max) : std::nullopt;
    // A key without a list only has its numbers checked: "index:5" is accepted and changes
    // nothing, "index:x" fails.
    if (!entries || !numbers->List) return entries.has_value();
    auto& list = this->*numbers->List = {};
    // Larger slot numbers are dropped here, since Finds uses them as positions in the hero's
    // runes, where at() would throw.
    bool isOfSlots = numbers->Max == Hero::RuneSlots;                       // there are no others to ask for
    // The sign from ReadList is taken off again and joined with the mark on the key, as for words:
    // "!rune:2,!3" excludes 2 and wants 3.
    for (auto entry : *entries)
        if (!isOfSlots || std::abs(entry) <= numbers->Max) Put(list, std::abs(entry), (entry < 0) != isExcluded);
    return true;
}

// --- the test of a hero --------------------------------------------------------------------------------------------------

static std::string AsSearched(const std::string& name) { return Str::ToLowerInvariant(Str::RemoveWhitespace(name)); }

// A hero has to satisfy each kind of term. Names match by any part, so "drag" finds "Red Dragon",
// while alignment, element and trait must match whole.
bool HeroSearch::Finds(Metagame& metagame, const Hero& hero) const {
    auto& data = hero.HeroData();
    auto alignment = AsSearched(hero.AlignmentData().Name()), element = AsSearched(metagame.GetLocalization(Format("element.{0}", data.Elements))),
         name = AsSearched(data.Name());
    std::vector<std::string> traits;
    for (auto trait : Enumerate(data.Traits))
        if (auto* known = metagame.Conf.traits.Find(trait)) traits.push_back(AsSearched(known->Name()));
    auto runes = hero.Runes();
    auto runeCount = std::ranges::count_if(runes, [](auto& rune) { return rune != nullptr; });
    // Slots count from 1, positions from 0. Wanted slots must all be filled and excluded ones all
    // free, so "runeslot:1,2" asks for runes in both; that is why they don't go through Allows.
    auto isFull = [&](int64_t slot) { return slot == 0 || runes.at(size_t(slot - 1)); };       // nobody has a slot 0: it asks for nothing
    auto isFree = [&](int64_t slot) { return slot == 0 || !runes.at(size_t(slot - 1)); };
    // The keyword "extra" asks for kinds of which the player has more than one.
    bool hasTwin = metagame.Player.HeroCollection().GetCollectedHeroCount(data.Id) > 1;

    return Alignments.Allows([&](auto& word) { return word == alignment; }) &&
           Elements.Allows([&](auto& word) { return word == element || word == "all"; }) &&
           Names.Allows([&](auto& word) { return name.find(word) != name.npos; }) &&
           Traits.Allows([&](auto& word) { return std::ranges::count(traits, word) > 0; }) &&
           Stars.Allows([&](int64_t stars) { return stars == data.Stars; }) && Runes.Allows([&](int64_t count) { return count == runeCount; }) &&
           std::ranges::all_of(RuneSlots.Wanted, isFull) && std::ranges::all_of(RuneSlots.Excluded, isFree) &&
           (hasTwin || std::ranges::count(Keywords.Wanted, "extra") == 0) && (!hasTwin || std::ranges::count(Keywords.Excluded, "extra") == 0);
}

// The keys serve as names of the toggles in the panel and as parts of the save keys, so renaming
// one loses both ties. The pointers lead into this very object and not into a copy. The order of
// Elements must follow the bits that Passes tests, the first entry being bit 0.
std::array<HeroFilterData::Switch, 21> HeroFilterData::Switches() {
    return {{{"Normal", &Normal},
             {"Others", &Others},
             {"Favorites", &Favorites},
             {"ExpMaterials", &ExpMaterials},
             {"EvolveMaterials", &EvolveMaterials},
             {"Sacrifices", &Sacrifices},
             {"GoldMaterials", &GoldMaterials},
             {"PartyHeroes", &PartyHeroes},
             {"MaxLevelOnly", &MaxLevelOnly},
             {"Reverse", &Reverse},
             {"Star1", &Stars[0]},
             {"Star2", &Stars[1]},
             {"Star3", &Stars[2]},
             {"Star4", &Stars[3]},
             {"Star5", &Stars[4]},
             {"Star6", &Stars[5]},
             {"ElementFire", &Elements[0]},
             {"ElementWater", &Elements[1]},
             {"ElementEarth", &Elements[2]},
             {"ElementLight", &Elements[3]},
             {"ElementDark", &Elements[4]}}};
}

bool HeroFilterData::Passes(Metagame& metagame, const HeroId& id) const {
    auto& hero = std::as_const(*metagame.HeroEngine).GetHero(id);
    auto& data = hero.HeroData();
    int32_t size = std::min(hero.Cost(), metagame.HeroEngine->GetMaxHeroCost());        // awakened heroes may pass the end of the range
    if (!Narrowed(&HeroFilterData::Size, &HeroSearch::Size).Has(size)) return false;
    if (!Narrowed(&HeroFilterData::Level, &HeroSearch::Level).Has(hero.Level)) return false;
    if (MaxLevelOnly && !hero.IsMaxLevel()) return false;
    // Clamped, so that a hero with a star count outside 1 to 6 uses the nearest switch and at()
    // can't throw.
    if (!Stars.at(size_t(std::clamp(data.Stars, 1, 6) - 1))) return false;
    // With all elements switched on nothing is asked, so a hero without any of the five passes
    // too. Otherwise one shared element is enough.
    bool isOfChosen = std::ranges::count(Elements, false) == 0;
    for (size_t i = 0; i < Elements.size(); i++) isOfChosen |= Elements[i] && HasAny(data.Elements, Engine::Elements(1 << i));
    if (!isOfChosen) return false;

    bool isExp = data.IsExpMonster, isEvolve = data.IsEvolveMaterial, isGold = data.IsGoldMaterial;
    // Gold goes before experience and experience before evolving, so a material of several kinds
    // obeys one of these switches: one for both experience and gold only heeds GoldMaterials.
    // Sacrifices are judged apart from that, and Normal covers heroes of none of these kinds.
    if (!ExpMaterials && isExp && !isGold) return false;
    if (!EvolveMaterials && isEvolve && !isExp && !isGold) return false;
    if (!Sacrifices && data.IsSacrifice) return false;
    if (!GoldMaterials && isGold) return false;
    if (!Normal && !isExp && !isEvolve && !isGold && !data.IsSacrifice) return false;

    bool isPartyHero = metagame.PartyEngine->IsPartyMember(id) || metagame.PvPEngine->IsPvPPartyMember(id);
    // One fitting switch is enough: a favorite in the party still passes with Favorites off, as
    // long as PartyHeroes is on. Others covers heroes that are neither.
    bool isWanted = (hero.IsFavorite && Favorites) || (isPartyHero && PartyHeroes) || (!hero.IsFavorite && !isPartyHero && Others);
    return isWanted && (!Search || Search->Finds(metagame, hero));
}

}
