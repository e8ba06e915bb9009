/*
 * Turns the arena shop's configuration into six sections and hands them to PointShop through
 * Build. Goods, prices, season limits and the number passed to the buying function all go by the
 * same place in their lists, so a good that cannot be shown must still keep its place. Purchases
 * and the counts of the season come from PvPShopEngine; this class stores neither.
 */
#include "client/screens/arena/pvp_shop.h"

#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/event_data.h"
#include "engine/config/product_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_shop_engine.h"

namespace Qor::Client {

using namespace Engine;

PvPShop::PvPShop(MetaClient& client) : PointShop(client, "PvPShopTab", "GoldMedal", ShopTab::Pvp) {
    auto& shop = *conf.pvpShopData;
    auto& rules = *metagame.PvPShopEngine;
    // Works on its own copy of the section. Prices are cut to the number of limits, but goods are
    // not: with five goods, five prices and three limits, three prices remain, the first three
    // goods get their limit and the last two stay in the list without one.
    auto limited = [](Section section, const std::vector<int32_t>& limits) {            // only what has a limit of its own can be sold
        section.Prices.resize(std::min(section.Prices.size(), limits.size()));
        for (size_t i = 0; i < std::min(section.Goods.size(), limits.size()); i++)
            if (section.Goods[i]) section.Goods[i]->SeasonLimit = limits[i];
        return section;
    };
    // The buying functions live on in the section after the constructor has returned. They refer
    // to the engine itself, not to the local name, so the engine has to outlive the shop.
    Section heroes{Kind::Hero, "shop.banner.heroes", "PvPShopData has more HeroDataIds than HeroPrices! Please fix!", {}, shop.HeroPrices,
                   [&rules](int32_t place) { return rules.TryBuyPvPShopHero(place); }};
    // A hero missing from the configuration leaves an empty entry. Skipping it would move the
    // later heroes forward, and each would get the price, limit and buying place of its neighbour.
    for (auto& hero : shop.HeroDataIds) heroes.Goods.push_back(conf.heroes.Contains(hero) ? std::optional(HeroGood(hero)) : std::nullopt);
    Section pieces{Kind::Pieces, "shop.banner.heropieces", "PvPShopData has more HeroPieces than HeroPiecePrices! Please fix!", {}, shop.HeroPiecePrices,
                   [&rules](int32_t place) { return rules.TryBuyPvPShopHeroPieces(place); }};
    for (auto& piece : shop.HeroPieces) pieces.Goods.emplace_back(PiecesGood(*piece));
    Section summons{Kind::Summon, "shop.banner.elementsummon", "PvPShopData has more ElementSummons than ElementSummonPrices! Please fix!", {},
                    shop.ElementSummonPrices, [&rules](int32_t place) { return rules.TryBuyPvPShopElementSummon(place); }};
    for (auto element : shop.ElementSummons) summons.Goods.emplace_back(SummonGood(element));
    Section items{Kind::Item, "shop.banner.items", "PvPShopData has more ItemDataIds than ItemPrices! Please fix!", {}, shop.ItemPrices,
                   [&rules](int32_t place) { return rules.TryBuyPvPShopItem(place); }};
    for (auto& item : shop.ItemDataIds) items.Goods.push_back(ItemGood(item));
    // Runestones and portal keys have the same kind as items; what sets them apart is the buying
    // function, which knows its own list.
    Section stones{Kind::Item, "shop.banner.runestones", "PvPShopData has more RuneStones than RuneStonePrices! Please fix!", {}, shop.RuneStonePrices,
                   [&rules](int32_t place) { return rules.TryBuyPvPShopRuneStone(place); }};
    for (auto stone : shop.RuneStones) stones.Goods.emplace_back(StoneGood(stone));
    Section keys{Kind::Item, "shop.banner.portalkeys", "PvPShopData has more PortalKeyIds than PortalKeyPrices! Please fix!", {}, shop.PortalKeyPrices,
                   [&rules](int32_t place) { return rules.TryBuyPvPShopPortalKey(place); }};
    for (auto& key : shop.PortalKeyIds) keys.Goods.push_back(KeyGood(key));
    // Each section has to be paired with the limits of its own list, as the sections themselves do
    // not tell which limits are theirs.
    Build({limited(heroes, shop.HeroSeasonLimits), limited(pieces, shop.HeroPieceSeasonLimits), limited(summons, shop.ElementSummonSeasonLimits),
           limited(items, shop.ItemSeasonLimits), limited(stones, shop.RuneStoneSeasonLimits), limited(keys, shop.PortalKeySeasonLimits)});
}

int32_t PvPShop::BoughtThisSeason(const std::string& product) const { return metagame.PvPShopEngine->PvPShopSeasonBoughtCount(product); }

// The localized name of the stone is put into the general name pattern. Stars are fixed at 5, and
// one purchase gives one stone.
PointShop::Good PvPShop::StoneGood(RuneStone stone) const {
    Good good{.Icon = Format("RuneStone_{0}", stone), .Name = Format(Localized("runestone.name"), Localized(Format("runestones.{0}", stone))),
              .Description = Localized(Format("runestones.description.{0}", stone)), .Stars = 5, .Product = Player::PvPShopProduct(stone)};
    good.Reward.RuneStones[stone] = 1;
    return good;
}

// An unknown key gives an empty result, which the constructor still adds so that later keys keep
// their place. The name is a pattern that takes a count, here 1.
std::optional<PointShop::Good> PvPShop::KeyGood(const PortalKeyDataId& id) const {
    auto* key = conf.portalKeys.Find(id);
    if (!key) return {};
    Good good{.Icon = key->IconId, .Name = Format(key->Name(), 1), .Description = key->Description(), .Stars = 5, .Product = id.StringValue()};
    good.Reward.PortalKeys[id] = 1;
    return good;
}

}
