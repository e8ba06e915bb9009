/*
 * Turns plain function calls into action objects and hands them to QorGame::SendAction. The two
 * Send templates do the work: one lets a lambda fill the fields first, the other sends the action
 * as it was constructed. The wrappers return void as soon as SendAction does, when the action may
 * still be waiting in ActionQueue.
 */
#pragma once

#include "core/log.h"
#include "engine/game/game.h"
#include "engine/messages/actions.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// The player's commonest requests, each as one call. They check nothing: what becomes of a request is told by events.
namespace Qor::Engine::GameExts {

// Action has to be named by the caller, as in Send<SetPartyAction>, since the arguments cannot
// tell it. fill runs to its end before the action is sent, so the lambdas below may capture their
// arguments by reference.
template<class Action>
void Send(QorGame& game, auto fill) {
    // Shared ownership, because the queue may keep the action after this function has returned.
    auto action = std::make_shared<Action>();
    fill(*action);
    game.SendAction(std::move(action));
}
template<class Action>
void Send(QorGame& game) {
    game.SendAction(std::make_shared<Action>());
}

// --- the start, and who the player is ---
inline void Start(QorGame& game) { Send<StartAction>(game); }
inline void StartTutorial(QorGame& game) { Send<StartTutorialAction>(game); }
inline void CreatePlayer(QorGame& game, const std::string& name) {
    Send<CreatePlayerAction>(game, [&](auto& a) { a.Name = name; });
}
// Does not wait for a verdict: a CreatePlayer called right after it is sent whatever the check
// will say.
inline void CheckPlayerName(QorGame& game, const std::string& name) {
    Send<CheckPlayerNameAction>(game, [&](auto& a) { a.Name = name; });
}
inline void SelectInitialHero(QorGame& game, const HeroDataId& hero) {
    Send<SelectInitialHeroAction>(game, [&](auto& a) { a.HeroDataId = hero; });
}

// --- friends and the party ---
inline void RemoveFriend(QorGame& game, const FriendId& id) {
    Send<RemoveFriendAction>(game, [&](auto& a) { a.FriendId = id; });
}
// Once logged in, SendAction passes this to PartyEngine before it returns, so it overtakes actions
// that are still queued.
inline void SetParty(QorGame& game, const std::vector<HeroId>& party, const HeroId& partyFriend, bool save = true) {
    Send<SetPartyAction>(game, [&](auto& a) { a.Party = party, a.PartyFriend = partyFriend, a.Save = save; });     // the first party
}
inline void AddReinforcement(QorGame& game, const FriendId& id, const HeroId& hero) {
    Send<AddReinforcementAction>(game, [&](auto& a) { a.FriendId = id, a.HeroId = hero; });
}
inline void RemoveReinforcement(QorGame& game) { Send<RemoveReinforcementAction>(game); }

// --- the shop ---
inline void ShopBuyFullEnergy(QorGame& game, const DungeonId& dungeon, bool simulation) {
    Send<ShopBuyFullEnergyAction>(game, [&](auto& a) { a.DungeonId = dungeon, a.Simulation = simulation; });
}
inline void ShopBuyLootTickets(QorGame& game, const DungeonId& dungeon) {
    Send<ShopBuyLootTicketsAction>(game, [&](auto& a) { a.DungeonId = dungeon; });
}
// The action carries success along and may outlive this call, so whatever the function captured by
// reference must stay alive until the action is done with.
inline void ShopBuyIncreaseHeroLimit(QorGame& game, int32_t amount, const std::function<void()>& success) {
    Send<ShopBuyIncreaseHeroLimitAction>(game, [&](auto& a) { a.Amount = amount, a.Success = success; });
}
inline void ShopBuyGuildBossEnergy(QorGame& game, const ProductId& product, const DungeonId& dungeon, bool showFeedback) {
    Send<ShopBuyGuildBossEnergyAction>(game, [&](auto& a) { a.ProductId = product, a.DungeonId = dungeon, a.ShowFeedback = showFeedback; });
}
inline void ShopBuyPvPEnergy(QorGame& game, const ProductId& product, const DungeonId& dungeon, bool showFeedback) {
    Send<ShopBuyPvPEnergyAction>(game, [&](auto& a) { a.ProductId = product, a.DungeonId = dungeon, a.ShowFeedback = showFeedback; });
}
inline void ShopBuyChest(QorGame& game, const ProductId& product) {
    Send<ShopBuyChestAction>(game, [&](auto& a) { a.ProductId = product; });
}
inline void ShopCheckSubscriptions(QorGame& game) { Send<ShopCheckSubscriptionsAction>(game); }
// The log line is written before the action is sent, so it records a request and not a completed
// purchase.
inline void InAppPurchaseProduct(QorGame& game, const ProductId& product) {
    ShopLog.Debug("Purchas product: {0}", product);
    Send<InAppPurchaseProductAction>(game, [&](auto& a) { a.ProductId = product; });
}
inline void ShopBuyPvPOpponentsRefresh(QorGame& game, bool useGems) {
    Send<ShopBuyPvPOpponentsRefreshAction>(game, [&](auto& a) { a.UseGems = useGems; });
}
inline void ShopBuyDailyReward(QorGame& game, int32_t day) {
    Send<ShopBuyDailyRewardAction>(game, [&](auto& a) { a.Day = day; });
}
inline void ShopBuyEventEntry(QorGame& game, const EventDataId& event, const DungeonId& dungeon, bool simulation) {
    Send<ShopBuyEventEntryAction>(game, [&](auto& a) { a.EventId = event, a.DungeonId = dungeon, a.Simulation = simulation; });
}

// --- heroes and runes ---
inline void SummonHero(QorGame& game, SummonType type, bool free, int32_t amount) {
    Send<SummonAction>(game, [&](auto& a) { a.SummonType = type, a.Free = free, a.Amount = amount; });
}
// Try gives no result here: the function is void, and the caller cannot tell from it whether the
// rune was equipped.
inline void TryEquipRune(QorGame& game, const RuneId& rune, const HeroId& hero) {
    Send<TryEquipRuneAction>(game, [&](auto& a) { a.RuneId = rune, a.HeroId = hero; });
}
inline void TryUnequipRune(QorGame& game, const RuneId& rune, const HeroId& hero) {
    Send<TryUnequipRuneAction>(game, [&](auto& a) { a.RuneId = rune, a.HeroId = hero; });
}

}
