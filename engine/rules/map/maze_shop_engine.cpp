/*
 * Draws goods for the maze shop, sells them for maze points and replaces them for free or for
 * gems. InitState has to come first, because Refresh and TryBuyItem only log a warning without a
 * state. Each draw is seeded with a counter that SetState moves on, so the goods follow from the
 * player's noise and the number of refreshes. A purchase is booked locally and sent at once, while
 * the caller's callback waits in PendingServer for the server's answer.
 */
#include "engine/rules/map/maze_shop_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "engine/rules/waiting.h"
#include "protocol/messages.h"

#include <algorithm>
#include <numeric>

namespace Qor::Engine {

using SlotState = Pb::Game::MazeShopItemState;

// --- the goods ---

// One item may fill several slots.
std::vector<std::shared_ptr<SlotState>> MazeShopEngine::GetRandomItems(int32_t seed) const {
    // Chances and ids are filled in the same order, because the bucket drawn from the one is used
    // as index into the other.
    std::vector<int32_t> chances;
    std::vector<MazeShopDataId> ids;
    for (auto& [id, item] : conf.mazeShopItems) {
        chances.push_back(item.Chance);
        ids.push_back(id);
    }
    // Chances are weights and need not add up to 100: with 10, 30 and 60 the second item has 30
    // parts of 100.
    int32_t sum = std::reduce(chances.begin(), chances.end());
    std::vector<std::shared_ptr<SlotState>> slots;
    // Without stock or chances there is nothing to draw from, and the shop stays empty.
    if (sum < 1) return slots;
    auto noise = metagame.NewPlayerNoise()["maze_shop_refresh"][seed];
    for (int32_t i = 0; i < conf.globals->MazeShopItemCount; i++)
        slots.emplace_back(std::make_shared<SlotState>())->Id = ids.at(size_t(noise[i].GetBucket(sum, chances))).StringValue();
    return slots;
}

// Puts a fresh state in place of the old one, so marks of purchased slots go with it. The two
// counters differ: refreshCount sets the price and starts over, GlobalRefreshCount only grows and
// is the seed for the next draw. The first goods use seed 0 and leave 1 for the refresh after
// them.
void MazeShopEngine::SetState(int32_t seed, int32_t refreshCount, int64_t nextFreeRefresh) {
    auto state = std::make_shared<Pb::Game::MazeShopState>();
    state->Items = GetRandomItems(seed);
    state->RefreshCount = refreshCount;
    state->NextFreeRefreshAt = CreateTimestamp(nextFreeRefresh);
    state->GlobalRefreshCount = seed + 1;
    player.SetMazeShopState(state);
}

void MazeShopEngine::InitState() {
    // A state that exists is kept, so repeated calls do no harm to the goods.
    if (player.GetMazeShopState()) return;
    auto before = player.StateBefore();
    // The next free refresh is due right away, so the first refresh costs nothing.
    SetState(0, 0, clock.Time());
    SendChange(std::move(before), Pb::Messages::C2S_MazeShopRefresh{.Time = Now()});
}

std::vector<const MazeShopData*> MazeShopEngine::GetMazeShopItems() const {
    // Static, because callers get a pointer to it. It fills the place of a lost item so that
    // positions still match the slot indices that TryBuyItem takes.
    static const MazeShopData gone;
    std::vector<const MazeShopData*> items;
    for (auto& slot : ValueOf(player.GetMazeShopState(), &Pb::Game::MazeShopState::Items)) {
        auto* item = conf.mazeShopItems.Find(MazeShopDataId(slot->Id.Get()));
        items.push_back(item ? item : &gone);
    }
    return items;
}

bool MazeShopEngine::IsMazeShopItemPurchased(int32_t index) const {
    auto slots = ValueOf(player.GetMazeShopState(), &Pb::Game::MazeShopState::Items);
    if (index < 0 || size_t(index) >= slots.size()) return false;
    auto& slot = *slots[size_t(index)];
    // An item that has left the stock counts as purchased, which keeps TryBuyItem from looking it
    // up. An index out of range does not count as purchased.
    return slot.Purchased || !conf.mazeShopItems.Contains(MazeShopDataId(slot.Id.Get()));
}

// --- other goods ---

int32_t MazeShopEngine::GetMazeShopSecondsUntilFreeRefresh() const {
    auto& state = player.GetMazeShopState();
    // The added second keeps the countdown from reaching zero too early: with 500 ms left it shows
    // 1. Without a state it is 0.
    return state ? int32_t(std::max<int64_t>(0, TimeOf(state->NextFreeRefreshAt) + 1000 - clock.Time()) / 1000) : 0;
}

int64_t MazeShopEngine::GetMazeSecondsUntilFreeRefresh() const {
    auto& maze = *metagame.MazeEngine;
    // Not held at zero, so it turns negative after the maze has ended.
    return (maze.GetMazeData(maze.GetCurrentMazeId()).EndDateMs - clock.Time()) / 1000;
}

// Free after a while; until then each refresh costs more than the one before it.
int32_t MazeShopEngine::GetRefreshPrice() const {
    auto& state = player.GetMazeShopState();
    if (!state || TimeOf(state->NextFreeRefreshAt) <= clock.Time() || state->RefreshCount < 1) return 0;
    // With prices 50 and 100, a count of 1 costs 50, a count of 2 costs 100, and so does any
    // higher one.
    return AtOrLast(conf.globals->MazeShopRefreshPrices, state->RefreshCount - 1);
}

void MazeShopEngine::Refresh(std::function<void()> callback) {
    // Holds on to the old state, whose counters are still read while the new one is made.
    auto former = player.GetMazeShopState();
    if (!former) return EngineLog.Warning("MazeShopState is null");
    int32_t price = GetRefreshPrice();
    if (price > player.Gems()) {
        EngineLog.Warning("Not enough gems");
        // Runs the whole refresh again after the gems are bought, so the price is worked out anew.
        return metagame.ShopEngine->AskForGems(price, [=, this] { Refresh(callback); });
    }
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::maze_shop_refresh);
    auto before = player.StateBefore();
    callbacks.Metrics().TrackActivity("maze_shop_refresh", "");
    if (price > 0 && !player.TryConsumeGems(price, {TrackingSource::maze_shop, "refresh"})) return;
    int64_t now = clock.Time(), nextFree = TimeOf(former->NextFreeRefreshAt);
    // Before the free time the count goes up and the time stays. Afterwards the count starts over
    // at 1 and the interval runs from now, not from the time that was missed.
    if (now < nextFree) SetState(former->GlobalRefreshCount, former->RefreshCount + 1, nextFree);
    else SetState(former->GlobalRefreshCount, 1, now + conf.globals->MazeShopFreeRefreshInterval * int64_t(1000));
    SendChange(std::move(before), Pb::Messages::C2S_MazeShopRefresh{.Time = Now()});
    callback();
}

void MazeShopEngine::SkipTime(int64_t seconds) {
    // Moves the time back, so positive seconds bring the free refresh nearer.
    if (auto& state = player.GetMazeShopState())
        state->NextFreeRefreshAt = CreateTimestamp(TimeOf(state->NextFreeRefreshAt) - seconds * 1000);
}

// --- buying ---

std::string_view MazeShopEngine::WhyNotToBuy(const MazeShopData& item) const {
    auto& heroes = player.HeroCollection();
    if (player.MazePoints() < item.Price) return "NotEnoughMazePoints";
    // With a limit of 100 and 99 heroes, an item with two is refused. The check for heroes on the
    // next line lets other goods through even when the collection is over its limit.
    bool tooMany = heroes.CollectedHeroCount() + int32_t(item.HeroDataIds.size()) > heroes.CollectionLimit();
    return tooMany && !item.HeroDataIds.empty() ? "Summon_MaximumHeroes" : "";
}

bool MazeShopEngine::TryBuyItem(int32_t index, std::function<void(bool)> callback) {
    // The callback gets false at once on any refusal. After a purchase it is not called here but
    // kept for HandleMazeShopEvent.
    auto fail = [&](std::string_view warning, auto... values) {
        EngineLog.Warning(warning, values...);
        callback(false);
        return false;
    };
    auto& state = player.GetMazeShopState();
    if (!state) return fail("MazeShopState is null");
    // Has to come before the purchased check, which answers false for an index out of range.
    if (index < 0 || size_t(index) >= state->Items.size()) return fail("Index out of bounds ({0}/{1})", index, state->Items.size());
    if (IsMazeShopItemPurchased(index)) return fail("Item already purchased");
    auto& slot = *state->Items[size_t(index)];
    auto& item = conf.mazeShopItems.At(MazeShopDataId(slot.Id.Get()));
    if (auto refusal = WhyNotToBuy(item); !refusal.empty()) {
        // Only this refusal has numbers to show: the price and the points at hand.
        if (refusal == "NotEnoughMazePoints") Refuse(refusal, {item.Price, player.MazePoints()});
        else Refuse(refusal);
        callback(false);
        return false;
    }
    Purchase(slot, item, index);
    TellWhatWasBought(item);
    metagame.PendingServer.MazeBuyItemAction = std::move(callback);
    return true;
}

void MazeShopEngine::Purchase(SlotState& slot, const MazeShopData& item, int32_t index) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::maze_shop_purchase);
    auto before = player.StateBefore();
    auto& id = item.Id.StringValue();
    Econ econ{TrackingSource::maze_shop, "purchase", id, TargetCategory::maze_shop_item};
    // Goods are handed over only if the points were really taken.
    if (player.TryConsumeMazePoints(item.Price, econ)) {
        slot.Purchased = true;
        for (auto& hero : item.HeroDataIds) metagame.HeroEngine->RewardHero(hero, 1, HeroSource::MazeShop, econ);
        for (auto& pieces : item.HeroPieces) player.GiveHeroPiece(*pieces, econ);
        // The message names the slot by its index alone, so the order of the slots must stay as
        // drawn.
        SendChange(std::move(before), Pb::Messages::C2S_MazeShopBuy{.Index = index});
    }
    metagame.AchievementEngine->ProgressAllValid("MazeShopBuy", 1, TrackingSource::maze_shop, id);
}

static std::string Describe(const HeroPieceRewardData& pieces, const QorConfig& conf, const Metagame& texts) {
    auto text = [&](std::string_view key, const auto&... values) { return Format(texts.GetLocalization(key), values...); };
    auto rarity = text(Format("rarity.{0}", Rarity(pieces.Stars)));
    switch (pieces.Type) {
    case HeroPieceType::Hero: return text("heropiece.specific", conf.heroes.At(pieces.HeroDataId).Name());
    case HeroPieceType::Random: return text("heropiece.random", rarity);
    case HeroPieceType::Universal: return text("heropiece.universal", rarity);
    case HeroPieceType::RandomElement: return text("heropiece.random.element", rarity, text(Format("element.{0}", pieces.Element)));
    }
    // Reached only by a type that the switch does not list.
    return "Hero Pieces";
}

void MazeShopEngine::TellWhatWasBought(const MazeShopData& item) const {
    // Names only the first hero, or else the first pieces. An item with neither is bought without
    // a message.
    if (!item.HeroDataIds.empty()) Tell("MazeShop.BoughtHero", {conf.heroes.At(item.HeroDataIds[0]).Name()});
    else if (!item.HeroPieces.empty())
        Tell("MazeShop.BoughtHeroPieces", {item.HeroPieces[0]->Count, Describe(*item.HeroPieces[0], conf, metagame)});
}

Routine MazeShopEngine::HandleMazeShopEvent(const MazeShopAction& action) {
    // Other shop actions pass by and leave the waiting callback in place.
    if (!dynamic_cast<const MazeBuyItemResponse*>(&action)) co_return;
    TellWaiting(metagame.PendingServer.MazeBuyItemAction, true);
}

}
