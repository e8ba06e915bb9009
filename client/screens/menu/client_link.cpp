/*
 * Turns a link text into a typed ClientLink, either by a table of fixed keywords or by reading a
 * dungeon id out of brackets. Case doesn't matter for keywords.
 */
#include "client/screens/menu/client_link.h"

#include "core/log.h"
#include "engine/foundation/str.h"

#include <map>
#include <stdexcept>

namespace Qor::Client {

std::optional<ClientLink> ParseLink(std::string_view link) {
    // Built once, on the first call. Keys must be lower case, since the text is lowered before the
    // lookup, and they match only as a whole.
    static const std::map<std::string, ClientLink, std::less<>> places{
        {"shop", ShopLink{}},
        {"shop_pvp", GloryShopLink{}},
        {"shop_guild", GuildShopLink{}},
        {"shop_offers", ShopLink{"ShopOffers"}},
        {"shop_gems", ShopLink{"Gems"}},
        {"shop_pvp_energy", ShopLink{"PvP Energy"}},
        {"shop_chaos_energy", ShopLink{"Chaos Energy"}},
        {"shop_chests", ShopLink{"Chests"}},
        {"guild", GuildLink{}},
        {"arena", ArenaLink{}},
        {"main_menu", MainMenuLink{}},
        {"hero_collection", HeroCollectionLink{}},
        {"map", MapLink{}},
        {"map_next", MapNextDungeonLink{}},
        {"guild_boss", GuildBossLink{}},
        {"maze", MazeLink{}},
        {"portal", PortalLink{}},
        {"chest", ChestLink{}},
        {"crafting", CraftLink{}},
        {"altar", AltarLink{}},
        {"daily_quest", DailyQuestLink{}},
    };
    if (link.empty()) throw std::invalid_argument("Null or empty linkString supplied.");
    auto keyword = Engine::Str::ToLowerInvariant(link);
    if (keyword.starts_with("story_dungeon")) {                             // STORY_DUNGEON(dung3)
        // The id is cut from the original text, not the lowered one, so its case survives. In the
        // example the brackets stand at 13 and 19, which gives 5 characters from 14.
        auto open = link.find('('), close = link.find(')');
        if (open != link.npos && close != link.npos && close > open + 1)
            return StoryDungeonLink{Engine::DungeonId(link.substr(open + 1, close - open - 1))};
    } else if (auto found = places.find(keyword); found != places.end()) {
        return found->second;
    }
    // Story links with missing, empty or reversed brackets end here too.
    EngineLog.Error("Unknown client link string: {0}", link);
    return std::nullopt;
}

}
