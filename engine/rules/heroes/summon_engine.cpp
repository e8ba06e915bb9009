/*
 * Takes a summon from the player's request to the answer of the server. ProcessAction checks that
 * the summon can give heroes, takes a free summon or has the shop take the price, and then goes
 * through OnSummonHeroSuccess to SummonAndSend, which draws the heroes and sends the request. The
 * drawn event waits in eventWaitingForServer until SummonResponse hands it out. The highlighted
 * summon chosen by CheckActiveHighlightedRareSummon is shared state: it affects the check, the
 * draws and the request, so it has to be brought up to date before a summon.
 */
#include "engine/rules/heroes/summon_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/pushed.h"
#include "engine/foundation/language.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/shop/offer_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

SummonEngine::SummonEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}
SummonEngine::~SummonEngine() = default;

// --- heroes that the server highlights for a while ---

void SummonEngine::SetHighlightedRareSummons(const std::vector<std::shared_ptr<Pb::Game::HighlightedRareSummon>>& summons) {
    // Replaces the whole list but leaves the current summon alone. That one is held by a shared
    // pointer, so it lives on until the next CheckActiveHighlightedRareSummon chooses again.
    highlightedSummons = BuildPushed<HighlightedSummonData>(summons, GetActiveLocale(callbacks.Language()));
    EngineLog.Debug("Got {0} highlighted summons from server", summons.size());
}

const HighlightedSummonData* SummonEngine::CheckActiveHighlightedRareSummon() {
    auto isForPlayer = [&](const std::shared_ptr<HighlightedSummonData>& summon) {
        // A summon whose target group isn't found counts as meant for everybody; with a group, the
        // player has to match it.
        auto group = metagame.OfferEngine->GetTargetGroup(summon->TargetGroupId);
        return summon->IsActiveNow(clock.Time()) && (!group || metagame.OfferEngine->IsMatch(*group));
    };
    auto active = std::ranges::find_if(highlightedSummons, isForPlayer);
    // The first match in list order wins. The choice is stored because CanSummon and the draws
    // read it later, and it becomes null when nothing matches. The pointer returned is owned by
    // this member, so don't keep it beyond the next call.
    currentHighlightedSummon = active == highlightedSummons.end() ? nullptr : *active;
    return currentHighlightedSummon.get();
}

// --- what it costs ---

static constexpr int32_t bundleSize = 10; // rare summons that are sold together
// Exactly ten rare summons make a bundle. Nine or eleven are priced one by one, and so are ten of
// another type.
static bool IsBundle(SummonType type, int32_t amount) { return type == SummonType::Hard && amount == bundleSize; }
static ShopDataId ShopItem(SummonType type, int32_t amount) {
    return ShopDataId(Format("SummonHero{0}{1}", type, IsBundle(type, amount) ? "Bundle" : ""));
}

int32_t SummonEngine::GetSummonCost(SummonType type, int32_t amount) const {
    auto* item = conf.shop.Find(ShopItem(type, amount));
    if (!item) return -1;
    // The first currency with a price of at least 1 counts: gems, then gold, then honor.
    int32_t price = item->GemCost >= 1 ? item->GemCost : item->GoldCost >= 1 ? item->GoldCost : item->HonorCost;
    // The price of a bundle already covers all its heroes. At a price of 30, five single summons
    // cost 150, while a bundle item with price 250 costs 250 and not 2500.
    return IsBundle(type, amount) ? price : amount * price;
}

// --- summoning ---

static const SummonDataId& SummonOf(const QorConfig& conf, SummonType type) {
    // Every type but Hard gets the soft summon.
    return type == SummonType::Hard ? conf.globals->HardSummonId : conf.globals->SoftSummonId;
}
SummonDataId SummonEngine::GetSummonIdFromElement(Elements element) { return SummonDataId(Format("{0}Summon01", element)); }
bool SummonEngine::CanSummonElement(Elements element) const { return CanSummon(GetSummonIdFromElement(element), 1); }

// Nothing is paid for a summon that might give nothing.
bool SummonEngine::CanSummon(const SummonDataId& id, int32_t amount) const {
    auto* summon = conf.summon.Find(id);
    if (!summon) EngineLog.Warning("Couldn't find summon data for id {0}", id);
    if (!summon || amount < 1 || summon->Pools.empty()) return false;
    // A pool that is missing from the configuration is treated like one without heroes.
    auto hasHeroes = [&](const SummonPoolDataId& pool) {
        auto* data = conf.summonPools.Find(pool);
        return data && !data->HeroIds.empty();
    };
    auto haveHeroes = [&](const std::vector<SummonPoolDataId>& pools, const std::vector<int32_t>& chances) {
        // Pools and chances belong together by position, and the shorter list sets the end. A pool
        // with chance 0 may be empty, since it isn't meant to be drawn; one empty pool with a
        // positive chance refuses the whole summon.
        for (size_t i = 0; i < std::min(pools.size(), chances.size()); i++)
            if (chances[i] > 0 && !hasHeroes(pools[i])) return false;
        return true;
    };
    // Must follow the same choice as Call::PoolChances in the draws: if the highlighted summon
    // brings chances of its own, those decide which pools need heroes.
    bool isHighlighted = id == conf.globals->HardSummonId && currentHighlightedSummon && !currentHighlightedSummon->PoolChances.empty();
    // Besides the ordinary roll, a hero can come from a pool that is due by its karma limit, from
    // the first pool, or from a bundle pool when ten or more are summoned. Each of these ways is
    // checked, with a limit above 0 serving as the sign that karma can lead to that pool.
    return haveHeroes(summon->Pools, isHighlighted ? currentHighlightedSummon->PoolChances : summon->PoolChances) &&
           haveHeroes(summon->Pools, summon->KarmaLimits) && (!player.IsFirstSummon(id) || hasHeroes(summon->FirstPool)) &&
           (amount < bundleSize || haveHeroes(summon->BundlePools, summon->BundlePoolChances));
}

Routine SummonEngine::ProcessAction(const SummonAction& action) {
    auto type = action.SummonType;
    int32_t amount = action.Amount;
    Econ econ{TrackingSource::shop, "summon", type == SummonType::Hard ? "rare" : "honor", TargetCategory::summon};
    // Has to come before both ways of paying, because neither gives anything back when the draws
    // turn out empty.
    if (!CanSummon(SummonOf(conf, type), amount)) {
        OnSummonHeroFailed();
        co_return;
    }
    if (action.Free) {
        // Must stay in scope while the free summon is taken and the heroes are granted, so that
        // the tracking of both falls under this instance.
        auto scope = callbacks.UseTrackingInstance(type == SummonType::Hard ? TrackingInstance::free_rare_summon
                                                                            : TrackingInstance::free_honor_summon);
        // Taken before TryUseFreeSummons changes the player, since the request is sent along with
        // the state from before the whole action.
        auto before = player.StateBefore();
        if (TryUseFreeSummons(type, amount, econ))
            OnSummonHeroSuccess(type, true, std::move(before), amount, econ);
        else
            OnSummonHeroFailed();
        co_return;
    }
    auto price = std::make_shared<UseCurrencyData>();
    // Counts shop items, not heroes: ten rare summons are one bundle item, three are three single
    // items.
    price->Amount = IsBundle(type, amount) ? 1 : amount;
    // The heroes are drawn in this callback, so none are given before the shop reports success.
    // The values are captured as copies, and the event will later use the original amount of
    // heroes, not the number of items.
    price->OnSuccessAction = [=, this](std::optional<std::string> before) {
        OnSummonHeroSuccess(type, false, std::move(before), amount, econ);
    };
    price->OnFailureAction = [this] { OnSummonHeroFailed(); };
    co_await metagame.ShopEngine->UseCurrencyRoutine(ShopItem(type, amount), price, econ);
}

bool SummonEngine::TryUseFreeSummons(SummonType type, int32_t amount, const Econ& econ) {
    return type == SummonType::Hard ? player.TryConsumeFreeRareSummon(amount, econ) : player.TryConsumeFreeSummon(amount, econ);
}

void SummonEngine::OnSummonHeroFailed() const {
    auto failed = std::make_shared<SummonEvent>();
    failed->Reason = "Not enough currency for summon!";
    failed->ReasonId = "Summon.NotEnoughCurrency";
    Post(failed);
}

// The time of the request is also that of the draws.
template<class Request>
bool SummonEngine::SummonAndSend(std::optional<std::string> stateBefore, const SummonDataId& summon, int32_t amount, const Econ& econ,
                                 Request request) {
    // Whether the request type has a field HighlightedSummonId decides at compile time if this is
    // a rare summon. Adding or removing that field in the protocol therefore also changes levels
    // and highlights in the draws.
    constexpr bool isRare = requires { request.HighlightedSummonId; };
    // Read once and used twice: the draws name some of their noise after this time, so a second
    // reading could put a time into the request that doesn't belong to the heroes drawn.
    int64_t time = clock.Time();
    // Without heroes no request goes out. SummonHeroes has then already posted the failed event.
    if (!SummonHeroes(summon, amount, econ, time, isRare)) return false;
    request.Time = CreateTimestamp(time);
    if constexpr (requires { request.Amount; }) request.Amount = amount;
    if constexpr (isRare)
        if (currentHighlightedSummon) request.HighlightedSummonId = currentHighlightedSummon->Id;
    SendChange(std::move(stateBefore), std::move(request));
    return true;
}

void SummonEngine::OnSummonHeroSuccess(SummonType type, bool free, std::optional<std::string> stateBefore, int32_t amount,
                                       const Econ& econ) {
    auto& summon = SummonOf(conf, type);
    // Moves the state away, so it may run once per call; each path below returns right after it.
    // The result can be dropped because a failure has been posted by then.
    auto send = [&](auto request) { SummonAndSend(std::move(stateBefore), summon, amount, econ, std::move(request)); };
    if (type == SummonType::Hard) return free ? send(Pb::Messages::C2S_SummonRareFree()) : send(Pb::Messages::C2S_SummonRare());
    return free ? send(Pb::Messages::C2S_SummonHonorFree()) : send(Pb::Messages::C2S_SummonHonor());
}

bool SummonEngine::OnSummonHeroSuccessGuildShopElement(std::optional<std::string> stateBefore, Elements element, const Econ& econ) {
    Pb::Messages::C2S_SummonGuildShopElement request;
    request.Element = NameOf(element);
    return SummonAndSend(std::move(stateBefore), GetSummonIdFromElement(element), 1, econ, std::move(request));
}
bool SummonEngine::OnSummonHeroSuccessPvPShopElement(std::optional<std::string> stateBefore, Elements element, const Econ& econ) {
    Pb::Messages::C2S_SummonPvPShopElement request;
    request.Element = NameOf(element);
    return SummonAndSend(std::move(stateBefore), GetSummonIdFromElement(element), 1, econ, std::move(request));
}

// After a broken line the answer may come once more, when nobody waits for it.
Routine SummonEngine::SummonResponse(const Engine::SummonResponse&) {
    // The member is emptied before the event is handed out, so the engine no longer counts as
    // waiting while the event is handled.
    if (auto summoned = std::exchange(eventWaitingForServer, nullptr)) co_yield summoned;
    else EngineLog.Debug("Received SummonResponse but pending event is not SummonEvent!");
}

}
