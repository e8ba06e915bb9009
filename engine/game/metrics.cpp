/*
 * Builds the Currency values that say what a booking is about. Fixed names are written out in
 * small letters; names with a part taken from an enum, a number or an id go through Named, or come
 * from helpers for single runes and scrolls. Details such as level or rank are filled for hero
 * cards and single runes and otherwise stay unset.
 */
#include "engine/game/metrics.h"

#include "core/format.h"
#include "engine/foundation/str.h"
#include "engine/foundation/unit_flags.h"
#include "engine/player/rune.h"

// The names of everything that the economy reports count, always in small letters.
namespace Qor::Engine {

// The lowering comes after the formatting and so takes in the inserted values too. Stars of 3 in
// "hero_pieces_random_{0}" give "hero_pieces_random_3".
template<class... Values>
static Currency Named(std::string_view format, const Values&... values) {
    return {.Name = Str::ToLowerInvariant(Format(format, values...))};
}

static Currency OfHero(Currency currency, const HeroId& hero, int32_t level, int32_t rank) {
    currency.CardLevel = level;
    currency.CardRank = rank;
    currency.ObjectId = hero.StringValue();
    return currency;
}

Currency Currency::Gems(int32_t freeAmount, int32_t paidAmount) {
    return {.Name = "gems", .FreeAmount = freeAmount, .PaidAmount = paidAmount};
}
// The brace list fills the first field of Currency, so this and the similar lines below rest on
// Name being declared first.
Currency Currency::Gold() { return {"gold"}; }
Currency Currency::Honor() { return {"honor"}; }
Currency Currency::GuildPoints() { return {"guild_points"}; }
Currency Currency::PvpPoints() { return {"pvp_points"}; }
Currency Currency::MazePoints() { return {"maze_points"}; }
Currency Currency::LootTickets() { return {"loot_tickets"}; }
Currency Currency::GrandChestKeys() { return {"grand_chest_keys"}; }
Currency Currency::FreeSummons() { return {"free_summons"}; }
Currency Currency::FreeRareSummons() { return {"free_rare_summons"}; }
// The reported name is plain "chests", unlike the name of the method.
Currency Currency::TimerChests() { return {"chests"}; }
Currency Currency::Energy() { return {"energy"}; }
Currency Currency::EvolveCurrency() { return {"evolve_currency"}; }
Currency Currency::PremiumEvolveCurrency() { return {"premium_evolve_currency"}; }

// The name doesn't pass through Named, so its spelling is up to CreateRuneCurrencyId; Scrolls
// relies on its own helper in the same way. Level and quality are set even when they are 0, which
// differs from a currency without these details.
Currency Currency::OneRune(const Rune& rune) {
    return {.Name = CreateRuneCurrencyId(rune.RuneSetStat, rune.MainBonusStat, rune.Slot, rune.Rarity),
            .RuneLevel = rune.Level,
            .RuneQuality = int32_t(rune.Quality)};
}
Currency Currency::Runes() { return {"runes"}; }
Currency Currency::RuneShards(RuneShardType type) { return Named("rune_shards_{0}", type); }
Currency Currency::RuneStones(RuneStone stone) { return Named("rune_stones_{0}", stone); }
Currency Currency::RuneSymbols(RuneSetStat symbol) { return Named("rune_symbols_{0}", symbol); }
Currency Currency::RuneEssences(RuneEssence essence) { return Named("rune_essences_{0}", essence); }

Currency Currency::Cards(const HeroDataId& kind, const HeroId& hero, int32_t level, int32_t rank) {
    return OfHero(Named("cards_{0}", kind), hero, level, rank);
}
// Carries the same hero details as Cards, but under one shared name whatever the kind of hero.
Currency Currency::CardsGeneric(const HeroId& hero, int32_t level, int32_t rank) { return OfHero({"cards"}, hero, level, rank); }
Currency Currency::HeroPieces(const HeroDataId& kind) { return Named("hero_pieces_{0}", kind); }
Currency Currency::HeroPiecesUniversal(int32_t stars) { return Named("hero_pieces_universal_{0}", stars); }
Currency Currency::HeroPiecesRandom(int32_t stars) { return Named("hero_pieces_random_{0}", stars); }
Currency Currency::HeroPiecesRandom(int32_t stars, Elements element) { return Named("hero_pieces_random_{0}_{1}", stars, element); }
Currency Currency::HeroPiecesGeneric() { return {"hero_pieces"}; }
Currency Currency::AwakenSkills(const AwakenSkillDataId& skill, AwakenRank rank) { return Named("awakened_skills_{0}_{1}", skill, rank); }

Currency Currency::Potions(const ItemDataId& item) { return Named("potions_{0}", item); }
Currency Currency::Scrolls(ScrollType type, Elements element) { return {CreateScrollCurrencyId(type, element)}; }
Currency Currency::PortalKeys(const PortalKeyDataId& key) { return Named("portal_keys_{0}", key); }

}
