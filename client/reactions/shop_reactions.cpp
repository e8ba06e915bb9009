/*
 * Shows what a purchase has brought and resumes what the player was paying for. The energy and
 * entry handlers share a path: a failed event ends them, then the stats are refreshed, Celebrate
 * plays the reward, and a dungeon named in the event is entered, simulated or prepared for.
 * Purchases in the device's store end in InAppPurchaseFinishedEvent, which tidies up the overlay
 * and the gem questions before it looks at Success, and on success sends the engine an action that
 * lets the interrupted purchase go on.
 */
#include "client/reactions/shop_reactions.h"

#include "client/screens/chests/chest_opening.h"
#include "client/screens/chests/daily_rewards.h"
#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/events/achievement_client.h"
#include "client/screens/events/event_client.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/liveops.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/screens/shop/shop_offers.h"
#include "client/screens/shop/shop_purchases.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/reward_flights.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/config/reward_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "engine/rules/map/simulation_engine.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;

static constexpr float gemFlight = 1.2f;                                     // seconds until they reach their counter

// The sound plays in any case; without a product it is all there is. With one, the gems come from
// the argument and the energies from the product: 500 gems and a product with RewardPvPEnergy 5
// make a reward of Gems 500 and PvPEnergy 5, plus whatever boss energy the product has.
void ShopReactions::Celebrate(const ProductData* product, int32_t gems) {
    hub.World.The<Platform::Audio>().Play("UIReward", {.Variation = "Small"});
    if (!product) return;
    RewardData reward;
    reward.Gems = gems;
    reward.GuildBossEnergy = product->RewardBossEnergy;
    reward.PvPEnergy = product->RewardPvPEnergy;
    hub.MetaClient->RewardIconSelect->Instantiate(reward, true);
}

void ShopReactions::Simulate(const DungeonId& dungeon) {
    auto& simulations = *hub.Game.Metagame().SimulationEngine;
    // The overlays close only if the simulation was accepted; after a refusal they stay open.
    if (simulations.TrySimulateDungeon(dungeon, hub.ActionBlocker->Until(), ScreenType::Map)) hub.ScreenHandler->DisableOverlays();
}

// --- energy and entries ---------------------------------------------------------------------------------------------------------

void ShopReactions::HandleEvent(const ShopResetRefillPriceEvent&) { hub.RefreshPlayerStats(); }
void ShopReactions::HandleEvent(const ShopBuyFullEnergyEvent& event) {
    ShopLog.Debug("Handling ShopBuyFullEnergyEvent {0} {1}", event.Success, event.DungeonId);
    if (!event.Success) return;
    hub.RefreshPlayerStats();
    Celebrate();
    if (event.DungeonId.IsEmpty()) return;                                  // else it was bought on the way in
    if (event.Simulation) Simulate(event.DungeonId);
    else hub.Game.TryEnterDungeon(event.DungeonId);
}
void ShopReactions::HandleEvent(const ShopBuyExtraEntryEvent& event) {
    ShopLog.Debug("Handling ShopBuyExtraEntryEvent {0} {1}", event.Success, event.DungeonId);
    if (!event.Success) return;
    hub.RefreshPlayerStats();
    Celebrate();
    hub.MetaClient->EventClient->RefreshDungeonPanel();                      // he may still change his mind, and the next one costs more
    if (event.DungeonId.IsEmpty()) return;
    // The return keeps a simulation from going on to the reinforcements, which are just for a
    // dungeon the player enters himself.
    if (event.Simulation) return Simulate(event.DungeonId);
    hub.MetaClient->Reinforcements->GoToReinforcements(event.DungeonId, ScreenType::Events);
}
void ShopReactions::HandleEvent(const ShopBuyGuildBossEnergyEvent& event) {
    ShopLog.Debug("Handling ShopBuyGuildBossEnergyEvent");
    if (event.Success) TakeEnergy(event.DungeonId, event.ProductId);
}
void ShopReactions::HandleEvent(const ShopBuyPvPEnergyEvent& event) {
    ShopLog.Debug("Handling ShopBuyPvPEnergyEvent");
    if (event.Success) TakeEnergy(event.DungeonId, event.ProductId);
}
void ShopReactions::TakeEnergy(const DungeonId& dungeon, const ProductId& product) {
    hub.RefreshPlayerStats();
    if (!dungeon.IsEmpty()) hub.Game.TryEnterDungeon(dungeon);
    // The pointer comes from a temporary that lives until the end of this statement, which is long
    // enough as Celebrate doesn't keep it. If no product is found, just the sound plays.
    Celebrate(hub.Game.Configs().TryGetProduct(product).get());
}

// --- other goods ------------------------------------------------------------------------------------------------------------------

void ShopReactions::HandleEvent(const ShopBuyIncreaseHeroLimitEvent& event) {
    ShopLog.Debug("Handling ShopBuyIncreaseHeroLimitEvent");
    if (!event.Success) return;
    hub.MetaClient->HeroCollection->RefreshHeroCollection();
    hub.RefreshPlayerStats();
    Celebrate();
}
void ShopReactions::HandleEvent(const ShopBuyChestEvent& event) {
    ShopLog.Debug("Handling ShopBuyChestEvent");
    if (!event.Success) return hub.MetaClient->ChestOpening->Cancel();       // its finds come with an event of their own
    hub.RefreshPlayerStats();
    Celebrate();
}
void ShopReactions::HandleEvent(const ShopBuyDailyRewardEvent& event) {
    ShopLog.Debug("Handling ShopBuyDailyRewardEvent");
    // DailyRewards hears of the day either way, through Show after a failure and ShowClaimed after
    // a success.
    if (!event.Success) return hub.MetaClient->DailyRewards->Show(event.Day);
    hub.RefreshPlayerStats();
    hub.MarkerManager->RefreshAllMarkers();
    hub.MetaClient->AchievementClient->RefreshDailyRewardsProgress();
    hub.MetaClient->DailyRewards->ShowClaimed(event.Day);
}
void ShopReactions::HandleEvent(const ShopClaimSubscriptionEvent& event) {
    ShopLog.Debug("Handling ShopClaimSubscriptionEvent");
    // The delay gives the gems time to arrive before the counter changes.
    hub.RefreshPlayerStats(gemFlight);
    hub.MetaClient->ShopClient->RefreshProducts();
    if (event.ShowFx) {
        Celebrate();
        InstantiateGemReward(hub);
    }
    RefreshBoosted();
}
// Also called after each finished store purchase, successful or not, as well as after a claimed
// subscription.
void ShopReactions::RefreshBoosted() {                                      // what a subscription adds to
    hub.MetaClient->ChestSlots->ForceRefreshTimerChests();
    hub.MetaClient->PartyEditor->LoadParty();
}

// --- the device's store -------------------------------------------------------------------------------------------------------------

void ShopReactions::HandleEvent(const InAppNotEnoughGemsEvent&) {
    ShopLog.Debug("Handling InAppNotEnoughGemsEvent");
    hub.MetaClient->ShopPurchases->EnableOverlay();
}
// What gems were missing for has let the touches go. The answer to a summon or chest opens its screen, wherever the player is by then.
static Routine AwaitAnswer(ClientHandler& hub) {
    // The block lives as long as this routine, so touches stay off until none of the three
    // conditions in the loop holds any more.
    auto touches = hub.ActionBlocker->Block();
    auto& rules = hub.Game.Metagame();
    // A reference, not a copy: each round of the loop has to see whether the action is still
    // pending now.
    auto& goods = rules.PendingServer.DynamicEventBuyItemAction;
    while (rules.SummonEngine->AwaitsAnswer() || rules.InventoryEngine->AwaitsTimerChest() || goods) co_yield Nothing;
}
void ShopReactions::HandleEvent(const InAppPurchaseFinishedEvent& event) {
    ShopLog.Debug("Handling InAppPurchaseCompleteEvent");
    auto& meta = *hub.MetaClient;
    // From here to the loop over the questions the steps run for failed purchases too, since the
    // overlay has to go whatever the outcome.
    hub.RefreshPlayerStats(gemFlight);
    meta.ShopClient->RefreshProducts();
    meta.ShopPurchases->DisableOverlay();
    RefreshBoosted();
    // The question may have been asked under either name. One that isn't open is simply skipped.
    for (auto* question : {"NotEnoughGems", "NotEnoughGemsBattle"})
        if (auto dialog = hub.NotificationHandler->TryGetNotification(NotificationDataId(question))) dialog->Hide(false);
    if (!event.Success) {
        // ReasonId names the notification and Reason fills its variable. A failure without a
        // ReasonId ends without a message.
        if (!event.ReasonId.empty()) hub.NotificationHandler->Send(NotificationDataId(event.ReasonId), {.Variables = {event.Reason}});
        return;
    }
    auto complete = std::make_shared<InAppPurchaseCompleteAction>();         // what waited for the gems goes on
    complete->OnSuccessRoutine = event.OnSuccessRoutine;
    // The event's action is copied into the lambda, as it may be called after the event is gone,
    // and it may be empty. It must run before AwaitAnswer starts: the requests it makes are what
    // AwaitAnswer looks for, and with none pending the routine would end at once and leave touches
    // on.
    complete->OnSuccessAction = [this, goOn = event.OnSuccessAction] {
        if (goOn) goOn();
        hub.Start("AwaitAnswer", AwaitAnswer(hub));
    };
    hub.Game.SendAction(std::move(complete));
    Celebrate(event.ProductData.get(), event.Gems);
    // The event may come without product data; then no offer is dismissed and Celebrate plays just
    // the sound.
    if (event.ProductData) meta.ShopOffers->DismissOffer(event.ProductData->Id);
    meta.Liveops->RefreshLiveopsScreens();
}

}
