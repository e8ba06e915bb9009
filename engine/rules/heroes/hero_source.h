#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

#include <string>
#include <variant>

namespace Qor::Engine {

// How a dungeon is reached.
struct DungeonSource {
    struct Story {                                                          // one of the three lists of an area
        AreaDataId AreaId;
        DungeonDifficulty Type = DungeonDifficulty::Normal;
    };
    struct Event { EventDataId EventId; };
    struct PortalEvent { PortalEventDataId PortalEventId; };

    std::variant<Story, Event, PortalEvent> Kind;
};

// A place where a hero can be had. std::visit tells the kinds apart; a handler of Summon takes every summon without its own.
struct HeroSourceInfo {
    struct Chest { Engine::ChestDataId ChestDataId; };
    struct Dungeon {
        Engine::DungeonId DungeonId;
        Engine::DungeonSource DungeonSource;
        bool FoundAsCapture = false;                                        // from one of its regular monsters
        bool IsRareDrop = false;                                            // from one of its rare monsters
        bool FoundInBossChest = false;
    };
    struct Summon { Engine::SummonDataId SummonDataId; };
    struct UnknownSummon : Summon {};
    struct RareSummon : Summon { bool InNormal = false, InBundle = false, CurrentlyInHighlight = false; };
    struct HonorSummon : Summon {};
    struct GuildShopSummon : Summon { Elements Element = Elements::None; };
    struct GloryShopSummon : Summon { Elements Element = Elements::None; };
    struct DynamicEvent { std::string DynamicEventId, ShopItemId; };
    struct DynamicEventOffer { Engine::ProductId ProductId; std::string OfferName; };
    struct Offer { Engine::ProductId ProductId; std::string OfferName; };
    struct Craft { CraftDataId CraftId; };
    struct Altar { HeroDataId HeroId; };
    struct Evolve { HeroDataId Hero; std::string HeroName; };               // the hero that evolves into the wanted one
    struct DailyQuest { DailyQuestDataId QuestId; std::string QuestName; };
    struct GuildShop {};
    struct GloryShop {};

    std::variant<Chest, Dungeon, UnknownSummon, RareSummon, HonorSummon, GuildShopSummon, GloryShopSummon, DynamicEvent, DynamicEventOffer,
                 Offer, Craft, Altar, Evolve, DailyQuest, GuildShop, GloryShop> Kind;
    std::string ToString() const;                                           // empty but for chests and summons
};

}
