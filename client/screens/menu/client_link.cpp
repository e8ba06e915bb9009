#include "client/screens/menu/client_link.h"

#include "core/log.h"

#include <cctype>
#include <map>
#include <stdexcept>

namespace Qor::Client {

std::optional<ClientLink> ParseLink(std::string_view link) {
    static const std::map<std::string, ClientLink, std::less<>> places{
        {"SHOP", ShopLink{}},
        {"SHOP_PVP", GloryShopLink{}},
        {"SHOP_GUILD", GuildShopLink{}},
        {"SHOP_OFFERS", ShopLink{"ShopOffers"}},
        {"SHOP_GEMS", ShopLink{"Gems"}},
        {"SHOP_PVP_ENERGY", ShopLink{"PvP Energy"}},
        {"SHOP_CHAOS_ENERGY", ShopLink{"Chaos Energy"}},
        {"SHOP_CHESTS", ShopLink{"Chests"}},
        {"GUILD", GuildLink{}},
        {"ARENA", ArenaLink{}},
        {"MAIN_MENU", MainMenuLink{}},
        {"HERO_COLLECTION", HeroCollectionLink{}},
        {"MAP", MapLink{}},
        {"MAP_NEXT", MapNextDungeonLink{}},
        {"GUILD_BOSS", GuildBossLink{}},
        {"MAZE", MazeLink{}},
        {"PORTAL", PortalLink{}},
        {"CHEST", ChestLink{}},
        {"CRAFTING", CraftLink{}},
        {"ALTAR", AltarLink{}},
        {"DAILY_QUEST", DailyQuestLink{}},
    };
    if (link.empty()) throw std::invalid_argument("Null or empty linkString supplied.");
    std::string keyword(link);
    for (char& c : keyword) c = char(std::toupper(uint8_t(c)));             // in Turkish, too
    if (keyword.starts_with("STORY_DUNGEON")) {                             // STORY_DUNGEON(dung3)
        auto open = link.find('('), close = link.find(')');
        if (open != link.npos && close != link.npos && close > open + 1)
            return StoryDungeonLink{Engine::DungeonId(link.substr(open + 1, close - open - 1))};
    } else if (auto found = places.find(keyword); found != places.end()) {
        return found->second;
    }
    EngineLog.Error("Unknown client link string: {0}", link);
    return std::nullopt;
}

}
