/*
 * Sells heroes, element summons, runes, items and hero pieces for guild points. Each purchase
 * takes an index into the shop's configuration, where the goods and their prices lie in separate
 * lists that must stay aligned. Heroes, items and pieces go through TryBuy, which pays, gives and
 * then reports to the server. Summons and runes follow their own order of steps, because something
 * must be checked or made around the payment. When the points do not suffice, the player is told
 * and nothing is given.
 */
#include "engine/rules/guild/guild_shop_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

static Econ InGuildShop(std::string action, std::string target, TargetCategory category) {
    return {TrackingSource::guild_shop, std::move(action), std::move(target), category};
}

bool GuildShopEngine::TryPay(int32_t price, const Econ& econ) {
    if (player.TryConsumeGuildPoints(price, econ)) return true;
    // The price and the player's points go along as values for the message.
    Refuse("NotEnoughGuildPoints", {price, player.GuildPoints()});
    return false;
}

// Gives the goods once they are paid; that answers with the request that tells the server.
template<class Give>
bool GuildShopEngine::TryBuy(TrackingInstance kind, int32_t price, const Econ& econ, Give give) {
    // Taken before TryPay, so that the state handed to SendChange still has the points that are
    // about to be spent.
    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(kind);
    if (!TryPay(price, econ)) return false;
    // Runs only after the payment succeeded. The type of message it returns differs with the
    // goods, which is why this is a template.
    auto request = give();
    SendChange(std::move(before), std::move(request));
    return true;
}

bool GuildShopEngine::TryBuyGuildShopHero(int32_t index) {
    auto& hero = conf.guildShopData->HeroDataIds.at(size_t(index));
    auto econ = InGuildShop("purchase", hero.StringValue(), TargetCategory::card);
    // The lambda may capture by reference because TryBuy calls it before returning and does not
    // keep it.
    return TryBuy(TrackingInstance::buy_guild_shop_hero, conf.guildShopData->HeroPrices.at(size_t(index)), econ, [&] {
        metagame.HeroEngine->RewardHero(hero, 1, HeroSource::Summon, econ);
        return Pb::Messages::C2S_GuildShopHeroBuy{.HeroDataId = hero.StringValue()};
    });
}

bool GuildShopEngine::TryBuyGuildShopElementSummon(int32_t index) {
    auto element = conf.guildShopData->ElementSummons.at(size_t(index));
    // Checked before paying, so that no points go to a summon that cannot take place.
    if (!metagame.SummonEngine->CanSummonElement(element)) {
        EngineLog.Error("The guild shop sells a summon of {0}, but there is none", element);
        return false;
    }
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::guild_shop_element_summon);
    auto before = player.StateBefore();
    auto econ = InGuildShop("summon", "element", TargetCategory::summon);
    if (!TryPay(conf.guildShopData->ElementSummonPrices.at(size_t(index)), econ)) return false;
    // Takes over the state from before the payment, so no SendChange follows here as it does for
    // the other goods.
    metagame.SummonEngine->OnSummonHeroSuccessGuildShopElement(std::move(before), element, econ);
    return true;
}

bool GuildShopEngine::TryBuyGuildShopRune(int32_t index) {
    auto& shop = *conf.guildShopData;
    auto stat = shop.RuneStats.at(size_t(index));
    int32_t price = shop.RunePrices.at(size_t(index));
    if (player.GuildPoints() < price) {                                     // before the rune is made, which takes a number
        Refuse("NotEnoughGuildPoints", {price, player.GuildPoints()});
        return false;
    }
    // Precedes the making of the rune as well as the payment, since making it already takes a
    // number.
    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::buy_guild_shop_rune);
    // Rarity, quality and set are the same for each rune on sale; only the stat depends on the
    // index.
    auto rune = std::make_shared<Rune>(metagame, RuneRarity::Epic, RuneQuality::Good, shop.RuneSetStat, stat);
    auto econ = InGuildShop("purchase", Currency::OneRune(*rune).Name, TargetCategory::rune);
    // The result can be ignored because the points were compared with the price above.
    player.TryConsumeGuildPoints(price, econ);
    player.GiveRune(rune, econ);
    SendChange(std::move(before), Pb::Messages::C2S_GuildShopRuneBuy{.RuneDataId = NameOf(stat)});
    return true;
}

bool GuildShopEngine::TryBuyGuildShopItem(int32_t index) {
    // Refers to the id inside the item table, which is looked up by the shop's entry.
    auto& item = conf.items.At(conf.guildShopData->ItemDataIds.at(size_t(index))).Id;
    auto econ = InGuildShop("purchase", item.StringValue(), TargetCategory::potion);
    return TryBuy(TrackingInstance::buy_guild_shop_item, conf.guildShopData->ItemPrices.at(size_t(index)), econ, [&] {
        player.GiveItem(item, 1, econ);
        return Pb::Messages::C2S_GuildShopItemBuy{.ItemId = item.StringValue()};
    });
}

bool GuildShopEngine::TryBuyGuildShopHeroPieces(int32_t index) {
    // The list holds pointers, so the entry must not be null.
    auto& piece = *conf.guildShopData->HeroPieces.at(size_t(index));
    auto econ = InGuildShop("purchase", NameOf(piece.Type), TargetCategory::hero_piece);
    return TryBuy(TrackingInstance::buy_guild_shop_hero_piece, conf.guildShopData->HeroPiecePrices.at(size_t(index)), econ, [&] {
        player.GiveHeroPiece(piece, econ);
        return Pb::Messages::C2S_GuildShopHeroPieceBuy{.PieceString = piece.PieceString()};
    });
}

}
