/*
 * Decides for each kind of subscription whether a day's gems are due or its time is over, and
 * carries that out. A check walks the player's subscriptions and stops at the first with something
 * to do; ClaimSubscription changes the player, informs the server and asks for another check,
 * until a check finds nothing. When larger parties end, the parties are copied before they are cut
 * down, and the copies wait in two members until a new purchase restores them or the renewal is no
 * longer possible or wanted. Renewal offers run as routines of their own, because they may have to
 * wait for the store.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/str.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

// What runs for days after a purchase: gems each day, one more chest that unlocks, larger parties. One check works off one
// subscription; its claim asks for the next check.
namespace Qor::Engine {

// Each time is cut down to a whole day before subtracting, so elapsed hours don't matter: redeemed
// at 23:00 and asked at 01:00 the next day gives 1, while 00:10 to 23:50 of one day gives 0.
static int32_t DaysSinceRedeemed(const Pb::Game::SubscriptionStatus& status, int64_t now) {
    return int32_t(now / DayMs - TimeOf(status.DateRedeemed) / DayMs); // midnights in between
}

std::string ShopEngine::NextGemsIn(const ProductData& product, int64_t milliseconds) const {
    std::string duration;
    // The formatter takes whole seconds, so 5,400,000 ms go in as 5400. Blanks around the duration
    // are trimmed before it is put into the sentence, and around the sentence afterwards.
    Str::AppendFormatToTime(duration, metagame, int32_t(milliseconds / 1000), false, false, Str::TimeFormat::Short);
    return std::string(TrimBlanks(Format(GetLocalization("DailyGems.NextIn"), product.DailyGemReward, TrimBlanks(duration))));
}

void ShopEngine::TellOfSubscription(const ProductData& product) {
    // The first matching kind wins: a product with daily gems is announced as such even if it also
    // has another benefit.
    if (product.DailyGemReward > 0) {
        ShopLog.Debug("Post first daily gems notification");
        Tell("Shop.DailyGems.First", {product.RewardGems, product.Days, NextGemsIn(product, DayMs)});
    } else if (product.RewardChestTimer) {
        EngineLog.Debug("Bought extra chest timer");
        Tell("Shop.ChestTimer", {product.Days});
    } else if (product.RewardPartySize > 0) {
        EngineLog.Debug("Bought extra party size");
        Tell("Shop.PartySize", {product.RewardPartySize, product.Days});
        RestoreParties();
    }
}

// --- parties that had to shrink grow again with the next purchase ---

void ShopEngine::RestoreParties() {
    // The exchange empties the memory, so the parties are restored once and a further purchase
    // doesn't overwrite later changes with them.
    if (auto parties = std::exchange(partiesAtSubscriptionEnd, {}); !parties.empty())
        metagame.PartyEngine->SetAllParties(std::move(parties));
    auto party = std::exchange(pvpPartyAtSubscriptionEnd, std::nullopt);
    if (!party) return;
    // Walks a copy of the heroes, since Remove changes the party. Heroes the player has lost in
    // the meantime must not come back with it.
    for (auto& hero : std::vector(party->Heroes()))
        if (!hero.IsEmpty() && !player.HeroCollection().HasHero(hero)) party->Remove(hero);
    metagame.PvPEngine->SetPvpParty(*party);
}

void ShopEngine::ShrinkParties() {
    // The copy has to come before the clamp, or only the smaller parties would be remembered.
    partiesAtSubscriptionEnd = metagame.PartyEngine->PartiesCopy();
    metagame.PartyEngine->ClampPartiesToMaxSize();
    if (!metagame.PvPEngine->HasPvpParty() || metagame.PvPEngine->PvpParty().IsEmpty()) return;     // the arena may still be closed
    // Detached, so that the clamp on the next line doesn't reach the remembered party.
    pvpPartyAtSubscriptionEnd = metagame.PvPEngine->PvpParty().DetachedCopy();
    metagame.PvPEngine->ClampPvpPartyToMaxSize();
}

void ShopEngine::ForgetParties() {
    partiesAtSubscriptionEnd.clear();
    pvpPartyAtSubscriptionEnd.reset();
}

// --- the check ---

Routine ShopEngine::HandleAction(ShopCheckSubscriptionsAction) {
    for (auto& status : player.GetSubscriptions())
        if (CheckSubscription(*status)) break;
    co_return;
}

// Whether there was something to do.
bool ShopEngine::CheckSubscription(const Pb::Game::SubscriptionStatus& status) {
    auto product = conf.TryGetProduct(ProductId(status.ItemId.Get()));
    if (!product || status.Count <= 0) return false;
    int64_t now = clock.Time();
    // Counts full days from the moment of redeeming, not midnights: with a Count of 7, redeemed at
    // 15:00, it is over at 15:00 seven days later.
    bool isOver = now >= TimeOf(status.DateRedeemed) + status.Count * DayMs;
    if (product->RewardChestTimer) {
        if (!isOver) return false;
        EngineLog.Debug("Finish Chest Timer {0}", product->Id);
        // Zero days left and zero gems: the claim only closes the subscription, and its event asks
        // for no effects.
        ClaimSubscription(*product, TrackingInstance::chest_timer_boost, now, 0, 0);
        callbacks.StartRoutine("SubscriptionChestTimerRenewRoutine", OfferRenewal(product, "Shop.ChestTimer"));
        return true;
    }
    if (product->RewardPartySize > 0) {
        if (!isOver) return false;
        // Has to run before the renewal is offered, because RenewalOffer forgets the remembered
        // parties when the product is no longer sold.
        ShrinkParties();
        EngineLog.Debug("Finish Party Size {0}", product->Id);
        ClaimSubscription(*product, TrackingInstance::party_size_boost, now, 0, 0);
        callbacks.StartRoutine("SubscriptionPartySizeRenewRoutine", OfferRenewal(product, "Shop.PartySize"));
        return true;
    }
    return product->DailyGemReward > 0 && OfferDailyGems(product, status, now);
}

// Days on which nobody came are lost: one claim gives the gems of one day.
bool ShopEngine::OfferDailyGems(std::shared_ptr<const ProductData> product, const Pb::Game::SubscriptionStatus& status, int64_t now) {
    int32_t days = DaysSinceRedeemed(status, now);
    if (days <= 0) return false;
    // With a Count of 30 and three midnights passed, 27 days are left, though only one day's gems
    // are paid.
    int32_t daysLeft = status.Count - days;
    // Keeps the time of the check, so an offer answered after midnight still claims for the day it
    // was made. The shared product stays alive until then.
    auto claim = [this, product, now] { ClaimDailyGems(*product, now); };
    // The next gems come at midnight, so at 18:00 the remainder of the day gives a wait of six
    // hours.
    auto offer = daysLeft < 1 ? Info("Shop.DailyGems.Last", {product->DailyGemReward})
                              : Info("Shop.DailyGems", {product->DailyGemReward, daysLeft, NextGemsIn(*product, DayMs - now % DayMs)});
    offer->AllowCancel = false;
    offer->Calls = {claim};
    if (game.TryGetNotificationData(offer->NotificationId)) Post(offer);
    else claim();                                                           // the server may not know it, and the gems count all the same
    return true;
}

// Several checks may have offered the gems of the same day.
void ShopEngine::ClaimDailyGems(const ProductData& product, int64_t time) {
    // Looks the record up afresh, as another claim may have changed it since the offer. If it is
    // gone or was redeemed on the same day, days is 0 and nothing is paid.
    auto status = FindRecord(player.State().SubscriptionStatus, &Pb::Game::SubscriptionStatus::ItemId, product.Id);
    int32_t days = status ? DaysSinceRedeemed(*status, time) : 0;
    if (days <= 0) return;
    // After a long absence more days may have passed than were left: a Count of 2 and 5 days give
    // -3, which becomes 0, and the last gems are still paid.
    int32_t daysLeft = std::max(0, status->Count - days);
    ShopLog.Debug("Claim daily gems: {0} ts: {1} daysLeft: {2}", product.Id, time, daysLeft);
    ClaimSubscription(product, TrackingInstance::daily_gems, time, daysLeft, product.DailyGemReward);
}

void ShopEngine::ClaimSubscription(const ProductData& product, TrackingInstance instance, int64_t time, int32_t daysLeft, int32_t gems) {
    auto before = player.StateBefore();
    {
        auto scope = callbacks.UseTrackingInstance(instance);
        player.ClaimSubscription(product.Id, time, daysLeft, gems);
    }
    Pb::Messages::C2S_ShopClaimSubscription request;
    request.ProductId = product.Id.StringValue();
    // The server gets the same time that was applied to the player, not the time of sending.
    request.Time = CreateTimestamp(time);
    SendChange(std::move(before), std::move(request));
    auto claimed = std::make_shared<ShopClaimSubscriptionEvent>();
    claimed->ShowFx = gems > 0;
    Post(std::move(claimed));
    // Comes after the player has changed, or the next check would find the same claim due again.
    GameExts::ShopCheckSubscriptions(game);
}

// --- what has ended can be bought again, once the store has said what it sells ---

Routine ShopEngine::OfferRenewal(std::shared_ptr<const ProductData> product, std::string notification) {
    while (!game.Store.ProductsReceived()) co_yield Nothing;
    // The routine owns its product and notification name, so both are still there however long the
    // wait took.
    Post(RenewalOffer(*product, notification));
}

std::shared_ptr<InfoEvent> ShopEngine::RenewalOffer(const ProductData& product, std::string_view notification) {
    auto sold = GetInAppProduct(product.Id);
    // The store must sell the product and our own data must show it; otherwise the player is only
    // told that it has ended.
    if (!sold || !product.Visible) {
        if (product.RewardPartySize > 0) ForgetParties();
        return Info(Format("{0}.End", notification));
    }
    auto offer = Info(Format("{0}.Renew", notification), {product.Days});
    offer->AdditionalDescriptions = {{"YesButton", sold->FormattedPrice()}};
    // Copies the id, since the product reference may be gone by the time the player answers.
    offer->Calls = {[this, id = product.Id] {
        callbacks.ShopClientEnableOverlay();
        GameExts::InAppPurchaseProduct(game, id);
    }};
    // This second call gives up the remembered parties. The first leaves them alone, so that
    // RestoreParties can use them when the purchase arrives.
    if (product.RewardPartySize > 0) offer->Calls.push_back([this] { ForgetParties(); });
    return offer;
}

}
