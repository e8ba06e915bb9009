/*
 * Sells fort upgrades for gold and goods for PvP points. A purchase is described by a Purchase and
 * goes through the same steps: check the season limit, remember the player's state, take the
 * points, give the goods, count them and send the request. The state has to be taken before any
 * payment, because it goes to SendChange as the state before the change. The summon follows its
 * own path, since the SummonEngine finishes it.
 */
#include "engine/rules/arena/pvp_shop_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/config/pvp_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- fort ---

const PvPFortData& PvPShopEngine::PvPGetFortData(int32_t level) const {
    // Levels start at 1 and rows at 0. With 10 rows, level 0 reads row 0 and level 12 reads row 9.
    // The inner max keeps the bounds of clamp in order even for an empty table.
    return conf.pvpFort.at(size_t(std::clamp(level, 1, std::max(1, int32_t(conf.pvpFort.size()))) - 1));
}

float PvPShopEngine::PvPGetFortHealthMultiplier(int32_t level) const { return PvPGetFortData(level).HealthMultiplier; }
// This relies on the rows being sorted by level, with the highest last.
int32_t PvPShopEngine::PvPFortMaxLevel() const { return conf.pvpFort.back().Level; }
// The row of the present level holds the rank and the price for leaving it, so neither this nor
// the cost looks at level + 1.
int32_t PvPShopEngine::PvPFortRankRequirement() const { return PvPGetFortData(player.PvPFortLevel()).RankRequired; }
int32_t PvPShopEngine::PvPFortUpgradeCost() const { return PvPGetFortData(player.PvPFortLevel()).Cost; }

bool PvPShopEngine::TryUpgradePvPFort() {
    int32_t level = player.PvPFortLevel();
    auto& row = PvPGetFortData(level);
    // These two cases fail without a message; only missing gold is reported to the player.
    if (row.Level >= PvPFortMaxLevel() || player.Level() < row.RankRequired) return false;
    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::upgrade_pvp_fort);
    // The payment is booked under the old level and the progress below under the new one: going
    // from 3 to 4 records "3" here and 4 there.
    if (!player.TryConsumeGold(row.Cost, {TrackingSource::fort_menu, "upgrade_fort", Format("{0}", level), TargetCategory::fort_level})) {
        Refuse("NotEnoughGold", {row.Cost, player.Gold()});
        return false;
    }
    player.SetPvPFortLevel(++level);
    callbacks.Metrics().TrackProgressionPvPFort(TrackingSource::fort_menu, "upgrade_fort", metagame.PvPEngine->PvPSeasonId(), level);
    SendChange(std::move(before), Pb::Messages::C2S_PvPUpgradeFort());
    return true;
}

// --- purchases ---

static Econ InPvPShop(std::string action, std::string target, TargetCategory category) {
    return {TrackingSource::pvp_shop, std::move(action), std::move(target), category};
}

int32_t PvPShopEngine::PvPShopSeasonBoughtCount(const std::string& product) const {
    // The count is kept under the season's id, so purchases of one season don't use up the limit
    // of another.
    return player.PvPShopSeasonBoughtCount(metagame.PvPEngine->PvPSeasonId(), product);
}

bool PvPShopEngine::IsWithinLimit(const Purchase& purchase) const {
    // With a limit of 3, a purchase passes at 0, 1 and 2 bought and is refused at 3. The Kind
    // completes the name of the message, as in "PvPShop.SeasonLimit.Hero".
    if (purchase.SeasonLimit < 1 || PvPShopSeasonBoughtCount(purchase.Product) < purchase.SeasonLimit) return true;
    Refuse(Format("PvPShop.SeasonLimit.{0}", purchase.Kind));
    return false;
}

bool PvPShopEngine::TryPay(const Purchase& purchase) {
    if (player.TryConsumePvpPoints(purchase.Price, purchase.Econ)) return true;
    Refuse("NotEnoughPvPPoints", {purchase.Price, player.PvpPoints()});
    return false;
}

void PvPShopEngine::Count(const Purchase& purchase) {
    // Goods without a limit aren't counted, so their bought count says nothing about how many were
    // sold.
    if (purchase.SeasonLimit >= 1) player.IncrementPvPShopSeasonBoughtCount(metagame.PvPEngine->PvPSeasonId(), purchase.Product);
}

// Gives the goods once they are paid; that answers with the request that tells the server.
template<class Give>
bool PvPShopEngine::TryBuy(const Purchase& purchase, Give give) {
    // The limit is checked before the payment, so a refusal costs no points.
    if (!IsWithinLimit(purchase)) return false;
    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(purchase.Instance);
    if (!TryPay(purchase)) return false;
    // The goods are given only after TryPay has succeeded. What give returns must have a Time
    // field, which is filled in below for all the goods alike.
    auto request = give();
    Count(purchase);
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    return true;
}

bool PvPShopEngine::TryBuyPvPShopHero(int32_t index) {
    auto& shop = *conf.pvpShopData;
    // Goods, prices and limits are parallel lists read with the same index, so a new entry has to
    // be added to all of them. The same holds for the other goods.
    auto i = size_t(index);
    auto& hero = shop.HeroDataIds.at(i);
    auto& id = hero.StringValue();
    Purchase purchase{"Hero", id, shop.HeroPrices.at(i), shop.HeroSeasonLimits.at(i), TrackingInstance::buy_pvp_shop_hero,
                      InPvPShop("purchase", id, TargetCategory::card)};
    // Capturing by reference works because TryBuy calls the lambda before it returns and doesn't
    // keep it.
    return TryBuy(purchase, [&] {
        metagame.HeroEngine->RewardHero(hero, 1, HeroSource::Summon, purchase.Econ);
        return Pb::Messages::C2S_PvPShopHeroBuy{.HeroDataId = id};
    });
}

// Summoning sends its own request, so the purchase counts before.
bool PvPShopEngine::TryBuyPvPShopElementSummon(int32_t index) {
    auto& shop = *conf.pvpShopData;
    auto i = size_t(index);
    auto element = shop.ElementSummons.at(i);
    // The limit counts per element, while the tracking target is the plain word "element" for all
    // of them.
    Purchase purchase{"ElementSummon", Player::PvPShopProduct(element), shop.ElementSummonPrices.at(i),
                      shop.ElementSummonSeasonLimits.at(i), TrackingInstance::pvp_shop_element_summon,
                      InPvPShop("summon", "element", TargetCategory::summon)};
    if (!IsWithinLimit(purchase)) return false;
    // This must be known before TryPay, or the points would be spent on a summon that can't take
    // place.
    if (!metagame.SummonEngine->CanSummonElement(element)) {
        EngineLog.Error("The PvP shop sells a summon of {0}, but there is none", element);
        return false;
    }
    auto scope = callbacks.UseTrackingInstance(purchase.Instance);
    auto before = player.StateBefore();
    if (!TryPay(purchase)) return false;
    Count(purchase);
    // The earlier state is handed over, as it is the SummonEngine that reports the change, and
    // this has to be the state before the payment.
    metagame.SummonEngine->OnSummonHeroSuccessPvPShopElement(std::move(before), element, purchase.Econ);
    return true;
}

bool PvPShopEngine::TryBuyPvPShopItem(int32_t index) {
    auto& shop = *conf.pvpShopData;
    auto i = size_t(index);
    auto& item = shop.ItemDataIds.at(i);
    auto& id = item.StringValue();
    // The item's id serves as the product that the season counts, as the tracking target and as
    // the id in the request.
    Purchase purchase{"Item", id, shop.ItemPrices.at(i), shop.ItemSeasonLimits.at(i), TrackingInstance::buy_pvp_shop_item,
                      InPvPShop("purchase", id, TargetCategory::potion)};
    return TryBuy(purchase, [&] {
        player.GiveItem(item, 1, purchase.Econ);
        return Pb::Messages::C2S_PvPShopItemBuy{.ItemId = id};
    });
}

bool PvPShopEngine::TryBuyPvPShopRuneStone(int32_t index) {
    auto& shop = *conf.pvpShopData;
    auto i = size_t(index);
    auto stone = shop.RuneStones.at(i);
    // The count uses the key from PvPShopProduct, the tracking uses the name of the stone.
    // Changing the key would separate a stone from what was already counted for it.
    Purchase purchase{"RuneStone", Player::PvPShopProduct(stone), shop.RuneStonePrices.at(i), shop.RuneStoneSeasonLimits.at(i),
                      TrackingInstance::buy_pvp_shop_rune_stone, InPvPShop("purchase", NameOf(stone), TargetCategory::rune_stone)};
    return TryBuy(purchase, [&] {
        player.GiveRuneStone(stone, 1, purchase.Econ);
        Pb::Messages::C2S_PvPShopRuneStoneBuy request;
        // The request has its own type for the field, so the value is converted to whatever that
        // type is.
        request.RuneStone = decltype(request.RuneStone)(stone);
        return request;
    });
}

bool PvPShopEngine::TryBuyPvPShopPortalKey(int32_t index) {
    auto& shop = *conf.pvpShopData;
    auto i = size_t(index);
    auto& key = shop.PortalKeyIds.at(i);
    auto& id = key.StringValue();
    Purchase purchase{"PortalKey", id, shop.PortalKeyPrices.at(i), shop.PortalKeySeasonLimits.at(i),
                      TrackingInstance::buy_pvp_shop_portal_key, InPvPShop("purchase", id, TargetCategory::portal_key)};
    return TryBuy(purchase, [&] {
        player.GivePortalKey(key, 1, purchase.Econ);
        return Pb::Messages::C2S_PvPShopPortalKeyBuy{.PortalKeyId = id};
    });
}

bool PvPShopEngine::TryBuyPvPShopHeroPieces(int32_t index) {
    auto& shop = *conf.pvpShopData;
    auto i = size_t(index);
    auto& piece = *shop.HeroPieces.at(i);
    // The piece string is both the counted product and the content of the request, so pieces with
    // different strings have separate limits.
    auto text = piece.PieceString();
    Purchase purchase{"HeroPieces", text, shop.HeroPiecePrices.at(i), shop.HeroPieceSeasonLimits.at(i),
                      TrackingInstance::buy_pvp_shop_hero_piece, InPvPShop("purchase", NameOf(piece.Type), TargetCategory::hero_piece)};
    return TryBuy(purchase, [&] {
        player.GiveHeroPiece(piece, purchase.Econ);
        return Pb::Messages::C2S_PvPShopHeroPieceBuy{.PieceString = text};
    });
}

}
