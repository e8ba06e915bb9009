/*
 * Handles the shop's priced actions by two paths. Refills and event entries have a price that
 * depends on the moment, so their handlers compute it and go through SpendGems, whose retry runs
 * the handler again. The others put a price or a shop row or product id into UseCurrencyRoutine,
 * whose retry keeps the prices it was given. On both paths the goods are granted in a success
 * callback after the payment, and the state from before it goes along with the request. The refill
 * counters drive the refill prices until a new game day resets them.
 */
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

#include <algorithm>

// What is bought for gems and gold. An action that finds too few gems starts again after a purchase.
namespace Qor::Engine {

using StateBefore = std::optional<std::string>;

// --- refills: each one of a game day costs more than the last ---

int32_t ShopEngine::GemCost(const ShopDataId& item) const {
    auto* row = conf.shop.Find(item);
    // A missing row reads as a price of 0, so the refill handlers check that theirs exists before
    // they charge.
    return row ? row->GemCost : 0;
}

// With a base of 50 and a step of 25, the third refill of the day costs 50 + 25 * 2 = 100. Without
// a row for the step the price stays flat.
int32_t ShopEngine::EnergyRefillPrice() const {
    return GemCost(ShopDataId("FullEnergy")) + GemCost(ShopDataId("EnergyIncremental")) * player.RefillsBought();
}

int32_t ShopEngine::LootTicketRefillPrice() const {
    return GemCost(ShopDataId("LootTickets")) + GemCost(ShopDataId("LootTicketsIncremental")) * player.LootTicketRefillsBought();
}

int64_t ShopEngine::SecondsUntilRefillPriceReset() const { return SecondsUntilRefresh(refillPriceRefreshTime, clock.Time()); }

// Counts from the last reset and not from now, so a day that has passed meanwhile gives a moment
// already over, and TryResetRefillPrice acts on it. The field is 0 until this has run, so call it
// before the first attempt to reset.
void ShopEngine::UpdateRefreshTimes() {
    refillPriceRefreshTime = NextGameDay(player.GetRefillPriceLastReset(), conf.globals->UtcOffset);
    EngineLog.Debug("Next refill refresh at {0}, the last was at {1}", refillPriceRefreshTime, player.GetRefillPriceLastReset());
}

void ShopEngine::TryResetRefillPrice() {
    if (SecondsUntilRefillPriceReset() > 0) return;
    EngineLog.Debug("Resetting refill price at {0}", clock.Time());
    auto before = player.StateBefore();
    player.SetRefillsBoughtRaw(0);
    player.SetLootTicketRefillsBoughtRaw(0);
    // Must come before UpdateRefreshTimes, which reads it. The other way round, the moment would
    // stay in the past and the next call would reset again.
    player.SetRefillPriceResetTimestamp(clock.Time());
    UpdateRefreshTimes();
    Pb::Messages::C2S_ShopResetRefillPrice request;
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    Post(std::make_shared<ShopResetRefillPriceEvent>());
}

// --- for gems at a price of the moment ---

struct ShopEngine::GemPurchase {
    // Handlers fill these fields by position, so their order matters. OnSuccess and Result have to
    // be set, as both are used without a check.
    int32_t Price = 0;
    Engine::Econ Econ;
    std::function<void(StateBefore)> OnSuccess;
    std::shared_ptr<ShopResultEvent> Result;
    std::function<Routine()> Retry; // with the price of that moment
};

// Retry calls the whole handler, so price and conditions are worked out again: if the refill
// prices were reset while the player was buying gems, he now pays the base price. The failed
// attempt still posts its result, and the retry makes a new one.
Routine ShopEngine::SpendGems(GemPurchase purchase) {
    bool success = false;
    auto before = player.StateBefore();
    {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::use_currency);
        success = player.TryConsumeGems(purchase.Price, purchase.Econ);
        if (success) {
            purchase.OnSuccess(std::move(before));
        } else {
            UseGemsNotificationData missing;
            missing.GemCost = purchase.Price;
            missing.AvailableGems = player.Gems();
            missing.OnSuccessRoutine = purchase.Retry;
            co_yield UseGemsNotification(missing);
        }
    }
    PostResult(purchase.Result, success);
}

Routine ShopEngine::HandleAction(ShopBuyFullEnergyAction action) {
    auto result = std::make_shared<ShopBuyFullEnergyEvent>();
    result->DungeonId = action.DungeonId;
    result->Simulation = action.Simulation;
    if (!conf.shop.Contains(ShopDataId("FullEnergy"))) return Fail(result);
    Econ econ{TrackingSource::shop, "purchase_energy"};
    auto refill = [this, econ](StateBefore before) {
        auto& globals = *conf.globals;
        // An EnergyRefillAmount below 1 selects the player's maximum: with 0 and a MaxEnergy of
        // 60, the refill gives 60.
        int32_t energy = globals.EnergyRefillAmount < 1 ? player.CurrentPlayerProgressionData().MaxEnergy : globals.EnergyRefillAmount;
        player.GiveEnergy(energy, true, econ);
        // This refill's price is fixed by now, so the higher count bears on the next one. Tickets
        // that come bundled don't raise the count of ticket refills.
        player.SetRefillsBoughtRaw(player.RefillsBoughtRaw() + 1);
        if (globals.EnergyLootTicketsBundled) player.GiveLootTickets(globals.LootTicketsRefillAmount, econ);
        SendChange(std::move(before), Pb::Messages::C2S_ShopBuyFullEnergy());
    };
    return SpendGems({EnergyRefillPrice(), econ, refill, result, [this, action] { return HandleAction(action); }});
}

// Screens wait for it as for a refill of energy.
Routine ShopEngine::HandleAction(ShopBuyLootTicketsAction action) {
    auto result = std::make_shared<ShopBuyFullEnergyEvent>();
    result->DungeonId = action.DungeonId;
    result->Simulation = true;
    if (!conf.shop.Contains(ShopDataId("LootTickets"))) return Fail(result);
    Econ econ{TrackingSource::shop, "purchase_loot_tickets"};
    auto refill = [this, econ](StateBefore before) {
        player.GiveLootTickets(conf.globals->LootTicketsRefillAmount, econ);
        // Counted apart from energy, so each kind of refill grows dearer on its own.
        player.SetLootTicketRefillsBoughtRaw(player.LootTicketRefillsBoughtRaw() + 1);
        SendChange(std::move(before), Pb::Messages::C2S_ShopBuyLootTickets());
    };
    return SpendGems({LootTicketRefillPrice(), econ, refill, result, [this, action] { return HandleAction(action); }});
}

Routine ShopEngine::HandleAction(ShopBuyEventEntryAction action) {
    auto result = std::make_shared<ShopBuyExtraEntryEvent>();
    result->DungeonId = action.DungeonId;
    result->Simulation = action.Simulation;
    // An empty EventId is resolved through the dungeon. The retry carries the action as it came,
    // so this lookup and the check below are repeated after a purchase.
    auto event = action.EventId.IsEmpty() ? metagame.EventEngine->GetDungeonEventId(action.DungeonId) : action.EventId;
    auto active = metagame.EventEngine->GetActiveEvents();
    if (std::ranges::find(active, event) == active.end()) {                 // it has ended while the player was asked
        Refuse("Liveops.NoActiveEvents");
        return Fail(result);
    }
    auto addEntry = [this, event](StateBefore before) {
        player.IncrementEventEntriesBought(event);
        Pb::Messages::C2S_ShopBuyExtraEntry request;
        request.EventId = event.StringValue();
        SendChange(std::move(before), std::move(request));
    };
    return SpendGems({metagame.EventEngine->EventExtraEntryGemCost(event),
                      {TrackingSource::shop, "purchase_extra_entry"},
                      addEntry,
                      result,
                      [this, action] { return HandleAction(action); }});
}

// Handlers that return this are plain functions: they check at once and hand back a routine. The
// co_return makes this a coroutine too, so a refusal has the same form as a payment and its result
// event is still posted.
Routine ShopEngine::Fail(std::shared_ptr<ShopResultEvent> result) {
    PostResult(std::move(result), false);
    co_return;
}

// --- at the price of a shop row or a product ---

Routine ShopEngine::HandleAction(ShopBuyIncreaseHeroLimitAction action) {
    auto data = std::make_shared<UseCurrencyData>();
    // One Amount serves price, limit and request, which have to agree: 3 at 50 gems each cost 150,
    // and 3 is what the collection and the server are given.
    data->Amount = action.Amount;
    data->SetResultEvent(ShopBuyIncreaseHeroLimitEvent());
    data->OnSuccessAction = [this, action](StateBefore before) {
        player.HeroCollection().IncreaseCollectionLimit(action.Amount);
        Pb::Messages::C2S_ShopBuyIncreaseHeroLimit request;
        request.Amount = action.Amount;
        SendChange(std::move(before), std::move(request));
        if (action.Success) action.Success();
    };
    return UseCurrencyRoutine(ShopDataId("IncreaseHeroLimit"), data, {TrackingSource::card_menu, "purchase_slots"});
}

// Filled in before the payment, so the total looks ahead: 2 at hand and 3 bought give 5. A failed
// attempt carries the same numbers, and Success tells the two apart.
template<class Event, class Action>
static Event EnergyBought(const Action& action, int32_t energyNow, int32_t bought) {
    Event event;
    event.ProductId = action.ProductId;
    event.DungeonId = action.DungeonId;
    event.TotalEnergy = energyNow + bought;
    event.EnergyBought = bought;
    event.ShowFeedback = action.ShowFeedback;
    return event;
}

template<class Request>
static Request About(const ProductId& product) {
    Request request;
    request.ProductId = product.StringValue();
    return request;
}

Routine ShopEngine::HandleAction(ShopBuyGuildBossEnergyAction action) {
    auto product = conf.TryGetProduct(action.ProductId);
    // UseCurrencyRoutine dereferences the product, so an unknown id has to end here.
    if (!product) return Fail(std::make_shared<ShopBuyGuildBossEnergyEvent>());
    int32_t energy = product->RewardBossEnergy;
    auto data = std::make_shared<UseCurrencyData>();
    data->SetResultEvent(EnergyBought<ShopBuyGuildBossEnergyEvent>(action, player.GuildBossEnergy(), energy));
    data->OnSuccessAction = [this, energy, id = action.ProductId](StateBefore before) {
        player.GiveGuildBossEnergy(energy, true);
        SendChange(std::move(before), About<Pb::Messages::C2S_ShopBuyGuildBossEnergy>(id));
    };
    return UseCurrencyRoutine(action.ProductId, data, {TrackingSource::titan, "purchase_chaos_energy"});
}

Routine ShopEngine::HandleAction(ShopBuyPvPEnergyAction action) {
    EngineLog.Debug("Buy PvP Energy Action");
    auto product = conf.TryGetProduct(action.ProductId);
    if (!product) return Fail(std::make_shared<ShopBuyPvPEnergyEvent>());
    int32_t energy = product->RewardPvPEnergy;
    auto data = std::make_shared<UseCurrencyData>();
    data->SetResultEvent(EnergyBought<ShopBuyPvPEnergyEvent>(action, player.PvPEnergy(), energy));
    data->OnSuccessAction = [this, energy, id = action.ProductId](StateBefore before) {
        player.GivePvPEnergy(energy, true);
        SendChange(std::move(before), About<Pb::Messages::C2S_ShopBuyPvPEnergy>(id));
    };
    return UseCurrencyRoutine(action.ProductId, data, {TrackingSource::pvp_menu, "purchase_pvp_energy"});
}

Routine ShopEngine::HandleAction(ShopBuyChestAction action) {
    EngineLog.Debug("Buy Chest Action");
    auto product = conf.TryGetProduct(action.ProductId);
    // The chest is checked as well as the product, because it is created only after the payment,
    // when it would be too late to refuse.
    if (!product || !conf.chests.Contains(product->RewardChest)) return Fail(std::make_shared<ShopBuyChestEvent>());
    auto kind = product->RewardChest;
    ShopBuyChestEvent result;
    result.ProductId = action.ProductId;
    auto data = std::make_shared<UseCurrencyData>();
    // Copies result, so its fields have to be set by now; later changes wouldn't reach the event.
    data->SetResultEvent(result);
    data->OnSuccessAction = [this, kind, id = action.ProductId](StateBefore before) {
        // The id made here leads the next two steps to the same chest. The request names the
        // product alone.
        auto chest = metagame.InventoryEngine->CreateChest(player.IncrementAndGetRunningChestId(), kind);
        metagame.InventoryEngine->GetChest(chest).Unlock();
        metagame.InventoryEngine->OpenShopChest(chest, ScreenType::MainMenuNavigation, 0);
        SendChange(std::move(before), About<Pb::Messages::C2S_ShopBuyChest>(id));
    };
    return UseCurrencyRoutine(action.ProductId, data, {TrackingSource::shop, "purchase", kind.StringValue(), TargetCategory::chest});
}

// The rules of PvP send the request.
Routine ShopEngine::HandleAction(ShopBuyPvPOpponentsRefreshAction action) {
    // Asked once, so a retry after a purchase pays this same cost. As no ResultEvent is set, the
    // common routine posts no result for this action.
    int32_t cost = metagame.PvPEngine->GetPvPRefreshOpponentsCost(action.UseGems);
    auto data = std::make_shared<UseCurrencyData>();
    data->ItemId = action.UseGems ? "RefreshOpponentsGems" : "RefreshOpponents";
    (action.UseGems ? data->GemCost : data->GoldCost) = cost;
    data->OnSuccessAction = [this, action](StateBefore before) {
        metagame.PvPEngine->PvPRefreshOpponents(action.UseGems, std::move(before));
    };
    return UseCurrencyRoutine(data, {TrackingSource::pvp_menu, "refresh_pvp_opponents"});
}

// The rules of daily rewards grant the day and send the request. They may refuse a day, so that is asked before the gems are
// spent: it may have been claimed, or the month may have ended, while the player was asked.
Routine ShopEngine::HandleAction(ShopBuyDailyRewardAction action) {
    auto& rewards = *metagame.DailyRewardEngine;
    int32_t multiplier = rewards.DailyRewardClaimCostMultiplier();
    ShopBuyDailyRewardEvent result;
    result.Day = action.Day;
    auto data = std::make_shared<UseCurrencyData>();
    // The multiplier takes the place of an amount: a row price of 20 gems and a multiplier of 3
    // charge 60.
    data->Amount = multiplier;
    data->SetResultEvent(result);
    // Asked again on a retry, so a day that can no longer be claimed after a gem purchase leaves
    // the new gems unspent.
    data->CanBeBought = [&rewards, day = action.Day] { return rewards.CanClaimDailyReward(day); };
    DailyRewardEngine::PaidClaim claim;
    claim.GemsUsed = rewards.DailyRewardClaimCost();
    claim.Time = clock.Time();
    data->OnSuccessAction = [&rewards, claim, day = action.Day](StateBefore before) {
        // The lambda isn't mutable and its claim is const, so a copy takes the state. Cost and
        // time in it date from the handler's call, even if the payment succeeds on a retry.
        auto paid = claim;
        paid.StateBefore = std::move(before);
        rewards.TryClaimDailyReward(day, std::move(paid));
    };
    return UseCurrencyRoutine(ShopDataId("DailyReward"), data,
                              {TrackingSource::system, "purchase_login_reward", std::to_string(action.Day), TargetCategory::login_reward});
}

}
