/*
 * Grants what a store product contains and records the purchase, the money spent and the
 * subscriptions that run on afterwards. ClaimPurchase leads: it charges prices in gold or gems,
 * lets GiveContent hand out everything but the gems, and then records the purchase, starts a
 * subscription and gives the gems. A subscription is one record per product, with a number of days
 * and a starting time. It is judged in two ways, by calendar day in HasActiveSubscription and to
 * the millisecond in IsSubscriptionRunning.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/heroes/hero_engine.h"

#include <cmath>

// What the player has bought, and what runs for days after it.
namespace Qor::Engine {

// The store has taken the money already: everything is given, even when a price in gold or gems can't be paid.
int32_t Player::ClaimPurchase(const std::string& skuId, const ProductData& product) {
    if (product.IsOffer()) MarkOfferBought(product.Id);

    Econ econ{TrackingSource::shop, "in_app_purchase", skuId, TargetCategory::iap};
    // The placeholders are numbered, so the text needn't follow the order of the arguments: {11}
    // is RewardEnergy, which is passed last.
    ShopLog.Debug("Claiming purchase, goldCost: {0} gemCost: {1} gold: {2}, gems: {3}, energy: {11}, guildBossEnergy: {4}, pvpEnergy: {5}, "
                  "rareSummons: {6}, heroIds: {7}, item: {8}, oneTime: {9}, days: {10}",
                  product.PriceCredits, product.PriceGems, product.RewardCredits, product.RewardGems, product.RewardBossEnergy,
                  product.RewardPvPEnergy, product.RewardRareSummons, product.RewardHeroes.size(), product.Id, product.HasOneTimeOffer,
                  product.Days, product.RewardEnergy);

    if (product.PriceCredits > 0) (void)TryConsumeGold(product.PriceCredits, econ);
    if (product.PriceGems > 0) (void)TryConsumeGems(product.PriceGems, econ);
    GiveContent(product, econ);

    const std::string& itemId = product.Id.StringValue();
    // Has to be decided before RecordPurchase, which raises the count to 1. With RewardGems of 500
    // and a one-time offer, the first purchase gives 1000 gems and later ones 500.
    bool doubled = product.HasOneTimeOffer && GetPurchaseCount(itemId) == 0;
    int32_t gems = doubled ? product.RewardGems * 2 : product.RewardGems;
    RecordPurchase(itemId);
    // Starts the full number of days from now. Days left from an earlier purchase of the same
    // product are replaced, not added.
    if (product.Days > 0) UpdateSubscription(product.Id, Now(), product.Days);
    // Gems are given here and not in GiveContent because only this method knows whether they are
    // doubled. The caller gets the final amount back, doubling included.
    if (gems > 0) GivePaidGems(gems, econ);
    return gems;
}

// All but the gems. Bought energy may exceed the maximum.
void Player::GiveContent(const ProductData& product, const Econ& econ) {
    if (product.RewardCredits > 0) GiveGold(product.RewardCredits, econ);
    if (product.RewardEnergy > 0) GiveEnergy(product.RewardEnergy, true, econ);
    if (product.RewardBossEnergy > 0) GiveGuildBossEnergy(product.RewardBossEnergy, true);
    if (product.RewardPvPEnergy > 0) GivePvPEnergy(product.RewardPvPEnergy, true);
    if (product.RewardRareSummons > 0) GiveFreeRareSummon(product.RewardRareSummons, econ);

    // A hero the config doesn't know is skipped, and the rest of the bundle is still given.
    for (auto& kind : product.RewardHeroes)
        if (conf.HeroExists(kind)) Metagame().HeroEngine->RewardHero(kind, 1, HeroSource::Bundle, econ);

    for (auto& scroll : product.RewardScrolls) GiveScroll(scroll.Type, scroll.Element, scroll.Count, econ);
    if (product.RewardRuneShards > 0) GiveRuneShards(RuneShardType::Rune, product.RewardRuneShards, econ);
    if (product.RewardSoulShards > 0) GiveRuneShards(RuneShardType::Soul, product.RewardSoulShards, econ);
    for (auto& symbol : product.RewardRuneSymbols) GiveRuneSymbols(symbol.Type, symbol.Count, econ);
    for (auto& essence : product.RewardRuneEssences) GiveRuneEssence(essence.Type, essence.Count, econ);
    for (auto& key : product.RewardPortalKeys)
        if (key.Count > 0) GivePortalKey(key.Type, key.Count, econ);
    if (product.RewardLootTickets > 0) GiveLootTickets(product.RewardLootTickets, econ);
    for (auto& item : product.RewardItems)
        if (item.Count > 0) GiveItem(item.Id, item.Count, econ);
    for (auto& event : product.DynamicEventPoints)
        for (auto& points : event->Points) Metagame().DynamicEventEngine->GiveEventPoints(event->EventId, points->PointsId, points->Amount);
    for (auto& piece : product.RewardHeroPieces) GiveHeroPiece(*piece, econ);
}

// --- history ---

void Player::RecordPurchase(const std::string& itemId) {
    // The item's count goes up by one, or a record starts at 1 if there was none. The last
    // purchase and its time are overwritten either way.
    bool known = false;
    for (auto& purchase : state.PurchaseCounts)
        if (purchase->ItemId.Get() == itemId) {
            purchase->Count++;
            known = true;
        }
    if (!known) AddRecord(state.PurchaseCounts, &Pb::Game::PurchaseCount::ItemId, itemId).Count = 1;
    state.LastPurchase = itemId;
    state.LastPurchaseAt = CreateTimestamp(Now());
}

// ClaimPurchase relies on this being 0 for an item that was never bought, as that is what doubles
// the gems.
int32_t Player::GetPurchaseCount(const std::string& itemId) const {
    return ValueOf(FindRecord(state.PurchaseCounts, &Pb::Game::PurchaseCount::ItemId, itemId), &Pb::Game::PurchaseCount::Count);
}
const std::string& Player::GetLastPurchase() const { return state.LastPurchase.Get(); }
// Answers -1 before the first purchase, which no time from 0 onwards can be mistaken for.
int64_t Player::GetLastPurchaseAt() const { return state.LastPurchaseAt ? state.LastPurchaseAt->MillisecondsSinceEpoch : -1; }

void Player::TrackSessionStart() { state.SessionCount++; }

void Player::TrackPurchase(float dollars) {
    state.PurchaseCount++;
    // Sums whole cents, so that float errors don't pile up over many purchases. A product just
    // below 499 would be cut to 498 by a plain cast; rounding first gives 499.
    state.DollarCentsSpent += int32_t(std::nearbyint(dollars * 100)); // halves to the even neighbour
}

float Player::DollarsSpent() const { return float(state.DollarCentsSpent) * 0.01f; }

// --- subscriptions: they run for Count days from the moment they were last started or claimed ---

void Player::UpdateSubscription(const ProductId& product, int64_t time, int32_t count) {
    // Both the days and the starting time are overwritten, so they have to be passed as a pair:
    // the days are counted from that time.
    auto& status = FindOrAddRecord(state.SubscriptionStatus, &Pb::Game::SubscriptionStatus::ItemId, product);
    status.Count = count;
    status.DateRedeemed = CreateTimestamp(time);
}

// Calendar days, so that the gems of the last day can be claimed until its midnight.
bool Player::HasActiveSubscription(const std::string& itemId) const {
    // The first record of the item with at least one day decides. Redeemed on day 100 with a Count
    // of 30, it is active through day 130, where 30 >= 30 still holds, and ends with day 131.
    for (auto& status : state.SubscriptionStatus)
        if (status->ItemId.Get() == itemId && status->Count >= 1)
            return status->Count >= Now() / DayMs - TimeOf(status->DateRedeemed) / DayMs;
    return false;
}

bool Player::IsSubscriptionRunning(const Pb::Game::SubscriptionStatus& status) const {
    // Ends exactly Count times 24 hours after the start. One day redeemed at noon runs until the
    // next noon, while HasActiveSubscription still says yes until the midnight after that.
    return status.Count >= 1 && Now() < TimeOf(status.DateRedeemed) + status.Count * DayMs;
}

// Restarts the record at the time of the claim, so daysLeft must fit that time. Thirty days from
// day 100 end on day 130; a claim on day 103 has to pass 27 to keep that end.
void Player::ClaimSubscription(const ProductId& product, int64_t time, int32_t daysLeft, int32_t gems) {
    if (gems > 0) {
        auto data = conf.TryGetProduct(product);
        // A product missing from the config only costs the tracking its store id; the gems are
        // given all the same.
        GivePaidGems(gems, {TrackingSource::shop, "daily_gems", data ? data->GooglePlayStoreProductId : "", TargetCategory::iap});
    }
    UpdateSubscription(product, time, daysLeft);
}

}
