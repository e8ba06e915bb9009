/*
 * Defines one small type for each place a link can lead to, and the variant that holds any one of
 * them. The types carry only what is needed to find the place, such as an id or a group name, and
 * compare by value. ParseLink makes such a link from text, while code can also build one directly.
 */
#pragma once

#include "core/format.h"
#include "engine/foundation/ids.h"

#include <optional>
#include <variant>

namespace Qor::Client {

// Places in the menus that texts and rules name.
struct StoryDungeonLink { Engine::DungeonId DungeonId; bool operator==(const StoryDungeonLink&) const = default; };
// An empty group names no particular part of the shop.
struct ShopLink { std::string TargetGroup; bool operator==(const ShopLink&) const = default; };              // the group to scroll to
struct GloryShopLink { bool operator==(const GloryShopLink&) const = default; };
struct GuildShopLink { bool operator==(const GuildShopLink&) const = default; };
// ParseLink has no keyword for this one, so it has to be built in code.
struct SummonLink { bool operator==(const SummonLink&) const = default; };
struct GuildLink { bool operator==(const GuildLink&) const = default; };
struct ArenaLink { bool operator==(const ArenaLink&) const = default; };
struct MainMenuLink { bool operator==(const MainMenuLink&) const = default; };
struct HeroCollectionLink { bool operator==(const HeroCollectionLink&) const = default; };
struct MapLink { bool operator==(const MapLink&) const = default; };
struct MapNextDungeonLink { bool operator==(const MapNextDungeonLink&) const = default; };
struct GuildBossLink { bool operator==(const GuildBossLink&) const = default; };
struct MazeLink { bool operator==(const MazeLink&) const = default; };
struct PortalLink { bool operator==(const PortalLink&) const = default; };
struct ChestLink { bool operator==(const ChestLink&) const = default; };
struct CraftLink { bool operator==(const CraftLink&) const = default; };
struct AltarLink { bool operator==(const AltarLink&) const = default; };
struct DailyQuestLink { Engine::DailyQuestDataId QuestId; bool operator==(const DailyQuestLink&) const = default; };
// This link and the ones below it carry no keyword in ParseLink either; they are built in code.
struct DynamicEventOffersLink { bool operator==(const DynamicEventOffersLink&) const = default; };
// With an empty DynamicEventId the handler opens the events screen without a quest panel.
struct DynamicEventShopLink { std::string DynamicEventId, ShopItemId; bool operator==(const DynamicEventShopLink&) const = default; };
struct HeroInfoLink { Engine::HeroDataId HeroId; bool operator==(const HeroInfoLink&) const = default; };
struct OfferProductLink { Engine::ProductId ProductId; std::string ProductName; bool operator==(const OfferProductLink&) const = default; };

using ClientLink = std::variant<StoryDungeonLink, ShopLink, GloryShopLink, GuildShopLink, SummonLink, GuildLink, ArenaLink, MainMenuLink,
    HeroCollectionLink, MapLink, MapNextDungeonLink,
    GuildBossLink, MazeLink, PortalLink, ChestLink, CraftLink, AltarLink, DailyQuestLink, DynamicEventOffersLink, DynamicEventShopLink,
        HeroInfoLink, OfferProductLink>;
// Ignores the case of keywords but keeps that of a dungeon id. Throws std::invalid_argument for an
// empty text, so callers must test for that first.
std::optional<ClientLink> ParseLink(std::string_view link);                 // nothing for an unknown text

}
