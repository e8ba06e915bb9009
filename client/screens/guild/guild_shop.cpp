/*
 * Fills the guild's tab of the PointShop from guildShopData. The constructor makes five sections,
 * each with its goods, their prices and a call to GuildShopEngine that buys by place, and hands
 * them to Build; the place of a good in its section is what ties it to its price and its purchase.
 * RuneGood turns a stat into the offer of one Epic rune, with its picture, texts and reward.
 */
#include "client/screens/guild/guild_shop.h"

#include "client/screens/runes/rune_pictures.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/rune.h"
#include "engine/rules/guild/guild_shop_engine.h"

namespace Qor::Client {

using namespace Engine;

GuildShop::GuildShop(MetaClient& client) : PointShop(client, "GuildShopTab", "Guild", ShopTab::Guild) {
    auto& shop = *conf.guildShopData;
    auto& rules = *metagame.GuildShopEngine;
    Section heroes{Kind::Hero, "shop.banner.heroes", "GuildShopData has more HeroDataIds than HeroPrices! Please fix!", {}, shop.HeroPrices,
                   [&rules](int32_t place) { return rules.TryBuyGuildShopHero(place); }};
    // A hero that the config doesn't know leaves an empty place instead of being skipped, so later
    // goods keep theirs: of three heroes with the second unknown, the third stays the third and
    // keeps its price.
    for (auto& hero : shop.HeroDataIds) heroes.Goods.push_back(conf.heroes.Contains(hero) ? std::optional(HeroGood(hero)) : std::nullopt);
    Section pieces{Kind::Pieces, "shop.banner.heropieces", "GuildShopData has more HeroPieces than HeroPiecePrices! Please fix!", {},
                   shop.HeroPiecePrices, [&rules](int32_t place) { return rules.TryBuyGuildShopHeroPieces(place); }};
    for (auto& piece : shop.HeroPieces) pieces.Goods.emplace_back(PiecesGood(*piece));
    Section summons{Kind::Summon, "shop.banner.elementsummon",
                    "GuildShopData has more ElementSummons than ElementSummonPrices! Please fix!", {}, shop.ElementSummonPrices,
                    [&rules](int32_t place) { return rules.TryBuyGuildShopElementSummon(place); }};
    for (auto element : shop.ElementSummons) summons.Goods.emplace_back(SummonGood(element));
    Section runes{Kind::Rune, "shop.banner.runes", "GuildShopData has more RuneDataIds than RunePrices! Please fix!", {}, shop.RunePrices,
                   [&rules](int32_t place) { return rules.TryBuyGuildShopRune(place); }};
    for (auto stat : shop.RuneStats) runes.Goods.push_back(RuneGood(stat));
    Section items{Kind::Item, "shop.banner.items", "GuildShopData has more ItemDataIds than ItemPrices! Please fix!", {}, shop.ItemPrices,
                   [&rules](int32_t place) { return rules.TryBuyGuildShopItem(place); }};
    for (auto& item : shop.ItemDataIds) items.Goods.push_back(ItemGood(item));
    Build({heroes, pieces, summons, runes, items});
}

std::optional<PointShop::Good> GuildShop::RuneGood(RuneStat stat) const {
    auto setStat = conf.guildShopData->RuneSetStat;
    auto* set = conf.runeSets.Find(setStat);
    // Without its rune set there is nothing to offer; the empty result still takes up its place in
    // the section.
    if (!set) return {};
    std::string bonuses;                                                    // of each type that a place of a hero has: the draw chooses it
    for (auto type : {RuneType::Absolute, RuneType::Percentage}) {
        bool isKnown = conf.runeMainBonuses.Contains(RuneMainBonusDataId(Format("{0}{1}", stat, type)));
        // A type is listed only if the config has a main bonus for this stat and type and
        // MainBonusTypes contains it. Two types give two bonuses parted by a slash; a single one
        // has no slash.
        if (!isKnown || std::ranges::count(conf.runeGlobals->MainBonusTypes, type) == 0) continue;
        int32_t bonus = GetRuneMainBonus(conf, stat, type, RuneRarity::Epic, 1);
        // Piercing is written as a percentage even where its type is Absolute.
        bonuses += (bonuses.empty() ? "" : " / ") + FormatBonus(bonus, stat == RuneStat::Piercing ? RuneType::Percentage : type);
    }
    Good good{.Icon = Format("Epic{0}Rune", setStat), .Name = Format(Localized("rune.name"), set->Name())};
    good.Description = Format("{0} {1} · +{2}%", bonuses, Localized(Format("rune.{0}.name", stat)), set->Bonus);
    good.Stars = 4;
    good.Info = Format("Rune.Bonus.{0}", stat);
    // One entry in each list, since they describe the same single rune.
    good.Reward.RuneCounts = {1};
    good.Reward.RuneSets = {setStat};
    good.Reward.RuneRarities = {RuneRarity::Epic};
    good.Reward.RuneQualities = {RuneQuality::Good};
    good.Reward.RuneStats = {stat};
    return good;
}

}
