/*
 * Reads the text entries of a voucher into typed lists that can be granted without further
 * parsing. ReadVoucher passes each underscore-separated list to ReadEntries with a small reader of
 * its own, and checks plain hero and item ids against the configuration. A reader can turn an
 * entry down quietly by returning nothing, or throw, which logs a warning. Either way the other
 * entries are still read.
 */
#include "engine/rules/chests/voucher_content.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/str.h"
#include "protocol/game.h"

namespace Qor::Engine {

// Entries such as "alchemical_3". What does not read is left out.
template<class T, class ReadEntry>
static std::vector<T> ReadEntries(const std::vector<std::string>& texts, ReadEntry read) {
    std::vector<T> entries;
    // The try stands inside the loop, so an exception costs one entry and not the rest of the
    // list.
    for (auto& text : texts) try {
            if (std::optional<T> entry = read(Split(text, '_'))) entries.push_back(std::move(*entry));
        } catch (const std::exception& error) {
            EngineLog.Warning("An entry '{0}' of a voucher is left out: {1}", text, error.what());
        }
    return entries;
}

using Parts = std::vector<std::string_view>;

// Matches without regard to case, so "alchemical" finds a member spelled "Alchemical". The throw
// is caught in ReadEntries.
static RuneStone ReadRuneStone(std::string_view name) {
    for (auto& member : MembersOf<RuneStone>())
        if (Str::ToLowerInvariant(member.Name) == Str::ToLowerInvariant(name)) return RuneStone(member.Value);
    throw std::invalid_argument("no such rune stone");
}

// Expects rarity, quality and set, and optionally a main stat as fourth part. Names that parse can
// still lack configuration, so each value is looked up there too before the rune counts as known.
static std::optional<VoucherContent::RuneKind> ReadRuneKind(const QorConfig& conf, const Parts& parts) {
    if (parts.size() < 3) return std::nullopt;
    VoucherContent::RuneKind kind{ParseMember<RuneRarity>(parts[0]), ParseMember<RuneQuality>(parts[1]), ParseMember<RuneSetStat>(parts[2]), std::nullopt};
    if (parts.size() > 3) kind.MainStat = ParseMember<RuneStat>(parts[3]);
    bool isKnown = conf.runeRarityGlobals.Contains(kind.Rarity) && conf.runeQualityGlobals.Contains(kind.Quality) &&
                   conf.runeSets.Contains(kind.Set) && (!kind.MainStat || conf.runes.Contains(*kind.MainStat));
    return isKnown ? std::optional(kind) : std::nullopt;
}

// Everything is read before anything is given, so that a bad entry can't leave a voucher half claimed.
VoucherContent ReadVoucher(const Pb::Game::Voucher& voucher, const QorConfig& conf) {
    VoucherContent content;
    using Stones = std::pair<RuneStone, int32_t>;
    content.RuneStones = ReadEntries<Stones>(voucher.RuneStones, [](const Parts& parts) -> std::optional<Stones> {
        // Exactly two parts are needed: "alchemical_3" gives a count of 3, while "alchemical"
        // alone is dropped without a warning.
        if (parts.size() != 2) return std::nullopt;
        return Stones(ReadRuneStone(parts[0]), ParseNumber<int32_t>(parts[1]));
    });
    using Keys = std::pair<PortalKeyDataId, int32_t>;
    content.PortalKeys = ReadEntries<Keys>(voucher.PortalKeys, [](const Parts& parts) -> std::optional<Keys> {
        if (parts.size() != 2) return std::nullopt;
        return Keys(PortalKeyDataId(parts[0]), ParseNumber<int32_t>(parts[1]));
    });
    content.Runes = ReadEntries<VoucherContent::RuneKind>(voucher.Runes, [&](const Parts& parts) { return ReadRuneKind(conf, parts); });
    using Pieces = HeroPieceRewards::value_type;
    content.HeroPieces = ReadEntries<Pieces>(voucher.HeroPieces, [](const Parts& parts) {
        // A missing part makes at() throw, so here a short entry is logged, unlike in the readers
        // above.
        return std::make_shared<HeroPieceRewardData>(HeroPieceRewardData::ParseFromSheetValue(parts.at(0), ParseNumber<int32_t>(parts.at(1))));
    });
    for (auto& hero : voucher.Heroes)
        if (!hero.empty() && conf.heroes.Find(HeroDataId(hero))) content.Heroes.emplace_back(hero);
    for (auto& item : voucher.Items)
        if (!item.empty() && conf.items.Find(ItemDataId(item))) content.Items.emplace_back(item);
    return content;
}

}
