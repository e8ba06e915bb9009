/*
 * Lists where a hero can be had. SearchHero asks the engine for the hero's sources, and PlaceOf
 * turns each into a link to a screen and a flag that says whether it is locked, asking the game's
 * engines where that depends on progress. A source without a link still gives a result, so whoever
 * follows ClientLocation must first check that it is there.
 */
#include "client/screens/heroes/hero_search.h"

#include "core/cases.h"
#include "core/type_name.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/hero_search_engine.h"
#include "engine/rules/map/dungeon_engine.h"

namespace Qor::Client {

using namespace Engine;

namespace {

// The defaults mean no way there and not locked, so a branch that gives only a link counts as
// open.
struct Place {
    std::optional<ClientLink> Link;
    bool IsLocked = false;
};
using Source = HeroSourceInfo;

// Each kind of source needs its own branch, so a new kind does not compile until it has one. The
// branches spell out their return type because visit needs the same type from all of them, and a
// braced list alone has none.
Place PlaceOf(Metagame& metagame, const Source& source) {
    bool noPvP = !metagame.PvPEngine->PvPUnlocked(), noEvents = !metagame.DynamicEventEngine->DynamicEventsUnlocked();
    return std::visit(Cases{
                          [&](const Source::Dungeon& place) -> Place {
                              // Only story dungeons can be linked to; another dungeon comes back
                              // without a link and not locked.
                              if (!std::holds_alternative<DungeonSource::Story>(place.DungeonSource.Kind)) return {};
                              auto* dungeon = metagame.DungeonEngine->GetDungeon(place.DungeonId);
                              // A dungeon that the engine does not find counts as locked, and
                              // testing the pointer first keeps State from being read through
                              // null.
                              return {StoryDungeonLink{place.DungeonId}, !dungeon || dungeon->State == DungeonState::Locked};
                          },
                          [](const Source::RareSummon&) -> Place { return {SummonLink()}; },
                          [](const Source::HonorSummon&) -> Place { return {SummonLink()}; },
                          [&](const Source::GloryShopSummon&) -> Place { return {GloryShopLink(), noPvP}; },
                          [](const Source::GuildShopSummon&) -> Place { return {GuildShopLink()}; },
                          [&](const Source::DynamicEvent& place) -> Place { return {DynamicEventShopLink{place.DynamicEventId, place.ShopItemId}, noEvents}; },
                          [&](const Source::DynamicEventOffer&) -> Place { return {DynamicEventOffersLink(), noEvents}; },
                          [&](const Source::Craft& place) -> Place { return {CraftLink(), !metagame.CraftEngine->HasHeroPiecesForCrafting(place.CraftId)}; },
                          [&](const Source::Altar& place) -> Place {
                              auto heroes = metagame.CraftEngine->GetAvailableSuperiorHeroes();
                              // Open only if superior heroes are unlocked and this hero is among
                              // those available at the moment.
                              return {AltarLink(), !metagame.Player.SuperiorHeroesUnlocked() || !std::ranges::count(heroes, place.HeroId)};
                          },
                          [](const Source::Offer& place) -> Place { return {OfferProductLink{place.ProductId, place.OfferName}}; },
                          [](const Source::Evolve& place) -> Place { return {HeroInfoLink{place.Hero}}; },
                          [](const Source::DailyQuest& place) -> Place { return {DailyQuestLink{place.QuestId}}; },
                          [](const Source::GuildShop&) -> Place { return {GuildShopLink()}; },
                          [&](const Source::GloryShop&) -> Place { return {GloryShopLink(), noPvP}; },
                          [](const Source::Chest&) -> Place { return {}; },
                          [](const Source::Summon&) -> Place { return {}; },
                      },
                      source.Kind);
}

}

// Keeps the engine's order and gives one result for each source, without merging: a rare and an
// honor summon both lead to the summon screen and stay two entries.
std::vector<ClientHeroSearchResult> SearchHero(QorGame& game, const HeroDataId& hero) {
    std::vector<ClientHeroSearchResult> results;
    for (auto& source : game.Metagame().HeroSearchEngine->FindHeroSources(hero)) {
        auto place = PlaceOf(game.Metagame(), source);
        results.push_back({source, std::move(place.Link), place.IsLocked});
    }
    return results;
}

// Names only the type of the link, not what it holds, and leaves the location blank without one.
// IsLocked does not appear in the text.
std::string ClientHeroSearchResult::ToString() const {
    auto location = ClientLocation ? std::visit([](auto& link) { return TypeName(typeid(link)); }, *ClientLocation) : "";
    return Format("HeroFindResult{{Source: {0}, Location: {1}}}", SourceInfo.ToString(), location);
}

}
