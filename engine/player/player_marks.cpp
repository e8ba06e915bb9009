/*
 * Records what a player has already seen, summoned, bought or refilled, and answers questions
 * about it straight from the saved state. Most methods come in pairs, one that marks and one that
 * reads, and they meet in the same record or timestamp. Records for summons, offers and the PvP
 * shop are looked up by id and made when first needed, so a missing record has a meaning of its
 * own: never summoned, not started or nothing bought. Limits and caps come from the configuration
 * at the time of reading and are not stored.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/product_data.h"
#include "engine/foundation/overrides.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/heroes/hero_engine.h"

// What the player has seen, used and bought so far.
namespace Qor::Engine {

// --- tutorial ---

// An old player whose stage no longer exists is not sent through the intro again.
TutorialStage Player::GetTutorialStage() const {
    // Stages are saved by name and matched by name, so the numbers of the enum may change without
    // harming saved players, while renaming a stage makes it unknown here.
    for (auto& stage : MembersOf<TutorialStage>())
        if (stage.Name == state.TutorialStage.Get()) return TutorialStage(stage.Value);
    EngineLog.Error("Unknown tutorial stage '{0}'", state.TutorialStage);
    return TutorialStage::Finished;
}
void Player::SetTutorialStage(TutorialStage stage) { state.TutorialStage = NameOf(stage); }
bool Player::HasTutorialBeenTriggered(const TutorialSlideDataId& slide) const { return ContainsId(state.TutorialsTriggered, slide); }
void Player::MarkTutorialAsTriggered(const TutorialSlideDataId& slide) { AddIdOnce(state.TutorialsTriggered, slide); }

// --- last looked at ---

int64_t Player::ShopLastViewed() const { return TimeOf(state.ShopLastViewed); }
int64_t Player::EventsLastViewed() const { return TimeOf(state.EventsLastViewed); }
int64_t Player::FeedLastViewed() const { return TimeOf(state.FeedLastViewed); }
int64_t Player::InboxLastViewed() const { return TimeOf(state.InboxLastViewed); }
int64_t Player::PvPHistoryLastViewed() const { return TimeOf(state.PvpHistoryLastViewed); }
int64_t Player::GuildFuseLastRequested() const { return TimeOf(state.GuildFuseLastRequested); }
int64_t Player::GuildDonationCountLastReset() const { return TimeOf(state.GuildDonationCountLastReset); }
void Player::MarkShopViewed() { state.ShopLastViewed = CreateTimestamp(Now()); }
void Player::MarkEventsViewed() { state.EventsLastViewed = CreateTimestamp(Now()); }
void Player::MarkFeedViewed() { state.FeedLastViewed = CreateTimestamp(Now()); }
void Player::MarkInboxViewed() { state.InboxLastViewed = CreateTimestamp(Now()); }
void Player::MarkPvPHistoryViewed() { state.PvpHistoryLastViewed = CreateTimestamp(Now()); }
// The offset shifts the stored moment away from now, in the unit of Now(): a positive one puts the
// request into the future, a negative one into the past.
void Player::MarkFuseLastRequested(int64_t offset) { state.GuildFuseLastRequested = CreateTimestamp(Now() + offset); }
void Player::MarkGuildDonationCountLastReset() { state.GuildDonationCountLastReset = CreateTimestamp(Now()); }

// --- summons: each pool's karma counts the summons since one from it or from a later pool ---

bool Player::IsFirstSummon(const SummonDataId& summon) const { return !ContainsId(state.SummonedHeros, summon); }
void Player::SetSummoned(const SummonDataId& summon) { AddIdOnce(state.SummonedHeros, summon); }

// Returns a pointer to the record itself, so callers can change it although the state comes in as
// const.
static auto Find(const Pb::Game::PlayerState& state, const SummonDataId& summon) {
    return FindRecord(state.SummonCounts, &Pb::Game::SummonCount::SummonId, summon);
}

int32_t Player::GetSummonCount(const SummonDataId& summon) const { return ValueOf(Find(state, summon), &Pb::Game::SummonCount::Count); }

void Player::IncrementSummonCount(const SummonDataId& summon, int32_t poolCount) {
    // For summons without a known pool. A new record starts with one zero for each pool; the karma
    // of a record that exists stays as it is.
    if (!Find(state, summon)) AddRecord(state.SummonCounts, &Pb::Game::SummonCount::SummonId, summon).PoolKarmaCounts.resize(poolCount);
    Find(state, summon)->Count++;
}

void Player::IncrementSummonCount(const SummonDataId& summon, int32_t poolCount, int32_t pool) {
    auto& used = FindOrAddRecord(state.SummonCounts, &Pb::Game::SummonCount::SummonId, summon);
    used.Count++;
    auto& karma = used.PoolKarmaCounts;
    // The list only grows, with zeros for the new pools, which also refills it after
    // ResetSummonKarmas.
    if (int32_t(karma.size()) < poolCount) karma.resize(poolCount);
    // The pool drawn and those before it start over, later ones count on. With karma 4, 2, 7 and a
    // summon from pool 1, the result is 0, 0, 8.
    for (int32_t i = 0; i < poolCount; i++) karma[i] = i > pool ? karma[i] + 1 : 0;
}

int32_t Player::GetSummonPoolKarmaCount(const SummonDataId& summon, int32_t pool) const {
    auto used = Find(state, summon);
    // A pool that the list does not reach yet has no karma, so the answer is 0 and at() is not
    // called.
    return used && pool < int32_t(used->PoolKarmaCounts.size()) ? used->PoolKarmaCounts.at(pool) : 0;
}

void Player::ResetSummonKarmas() {
    // Only the karma goes; the number of summons in Count is kept.
    for (auto& used : state.SummonCounts) used->PoolKarmaCounts.clear();
}

// --- the highlighted hero of the summon shop ---

HeroDataId Player::GetCurrentSummonHighlightFirstFormId() const { return HeroDataId(state.SummonHighlightIdCurrent.Get()); }
HeroDataId Player::GetPreviousSummonHighlightId() const { return HeroDataId(state.SummonHighlightIdPrevious.Get()); }

// In its last form.
HeroDataId Player::GetCurrentSummonHighlightId() const {
    // A forced hero wins over the saved one and is returned as given, without the step to its last
    // form.
    auto& forced = ConfigurationOverride::Instance().ShopHighlightHeroId;
    if (!forced.empty()) return HeroDataId(forced);
    auto hero = GetCurrentSummonHighlightFirstFormId();
    return conf.HeroExists(hero) ? Metagame().HeroEngine->GetMaxFormHeroDataId(hero) : HeroDataId();        // a later game may know others
}

void Player::SetCurrentSummonHighlightId(const HeroDataId& hero) {
    // The current id has to move over before it is overwritten, or the previous one would be lost.
    state.SummonHighlightIdPrevious = state.SummonHighlightIdCurrent;
    state.SummonHighlightIdCurrent = hero.StringValue();
}

int64_t Player::SummonHighlightLastUpdated() const { return TimeOf(state.SummonHighlightLastUpdated); }
void Player::SetSummonHighlightLastUpdated(int64_t time) { state.SummonHighlightLastUpdated = CreateTimestamp(time); }

// --- offers ---

static auto Find(const Pb::Game::PlayerState& state, const ProductId& offer) {
    return FindRecord(state.OfferStates, &Pb::Game::OfferState::ProductId, offer);
}

bool Player::IsOfferBought(const ProductId& product) const { return ValueOf(Find(state, product), &Pb::Game::OfferState::Bought); }

// Full only when there is a record, the product is configured and its limit is above 0; a limit of
// 0 means no limit. With a limit of 3, the third purchase makes it full.
bool Player::IsOfferLimitFull(const ProductId& product) const {
    auto offer = Find(state, product);
    auto data = offer ? conf.TryGetProduct(product) : nullptr;
    // Testing data is enough to protect offer too, because data is looked up only when an offer
    // was found.
    return data && data->ShopOfferLimit > 0 && offer->PurchaseCount >= data->ShopOfferLimit;
}

void Player::MarkOfferBought(const ProductId& product) {
    auto& offer = FindOrAddRecord(state.OfferStates, &Pb::Game::OfferState::ProductId, product);
    offer.Bought = true;
    offer.PurchaseCount++;
}

// Purchases of a product that the configuration does not list as an offer are reported as 0, even
// if its record counted some.
int32_t Player::GetShopOfferPurchaseCount(const ProductId& product) const {
    auto offer = Find(state, product);
    auto data = offer ? conf.TryGetProduct(product) : nullptr;
    return data && data->IsOffer() ? offer->PurchaseCount : 0;
}

// An empty result means that the offer has no record at all, which a time of 0 could not tell
// apart.
std::optional<int64_t> Player::TryGetOfferStartTime(const ProductId& product) const {
    auto offer = Find(state, product);
    if (!offer) return std::nullopt;
    return TimeOf(offer->OfferStartTime);
}

// True means that the offer starts now, false that it already had a record, whose start time is
// then left alone.
bool Player::MarkOfferStarted(const ProductId& product) {
    if (auto started = Find(state, product)) {
        if (!ConfigurationOverride::Instance().EditorShowAllOffers) return false;
        // With the override on, the offer starts afresh: its purchase count and its bought and
        // viewed marks go with the old record.
        std::erase(state.OfferStates, started);
    }
    ShopLog.Debug("Offer marked started {0}", product);
    AddRecord(state.OfferStates, &Pb::Game::OfferState::ProductId, product).OfferStartTime = CreateTimestamp(Now());
    return true;
}

bool Player::IsOfferViewed(const ProductId& product) const { return ValueOf(Find(state, product), &Pb::Game::OfferState::Viewed); }
void Player::MarkOfferViewed(const ProductId& product) {
    // No record is made here, since MarkOfferStarted would take it for an offer that has already
    // started.
    if (auto offer = Find(state, product)) offer->Viewed = true;
}

// --- refills ---

int64_t Player::GetRefillPriceLastReset() const { return TimeOf(state.RefillPriceLastReset); }
void Player::SetRefillPriceResetTimestamp(int64_t time) { state.RefillPriceLastReset = CreateTimestamp(time); }
// The saved number may exceed the cap and is cut only when read: with a cap of 5, a saved 7 counts
// as 5.
int32_t Player::RefillsBought() const { return std::min(state.RefillsBought, conf.globals->EnergyRefillCap); }
int32_t Player::LootTicketRefillsBought() const { return std::min(state.LootTicketRefillsBought, conf.globals->LootTicketRefillCap); }

// --- the PvP shop: only one season is remembered ---

std::string Player::PvPShopProduct(Elements element) { return Format("summon-{0}", element); }
std::string Player::PvPShopProduct(RuneStone stone) { return Format("stone-{0}", stone); }

int32_t Player::PvPShopSeasonBoughtCount(const PvPSeasonDataId& season, const std::string& product) const {
    auto& bought = state.PvpShopSeasonProducts;
    // Counts of another season do not apply, so the answer is 0; the old record stays until the
    // next purchase.
    if (!bought || bought->SeasonId.Get() != season.StringValue()) return 0;
    return ValueOf(FindRecord(bought->ProductStates, &Pb::Game::PvpShopSeasonProductState::ProductId, product),
                   &Pb::Game::PvpShopSeasonProductState::BoughtCount);
}

void Player::IncrementPvPShopSeasonBoughtCount(const PvPSeasonDataId& season, const std::string& product) {
    auto& bought = state.PvpShopSeasonProducts;
    // The first purchase in a new season replaces the whole record. After 2 bought in one season
    // and 1 in the next, the new season reads 1 and the old one 0.
    if (!bought || bought->SeasonId.Get() != season.StringValue()) {
        bought = std::make_shared<Pb::Game::PvpShopSeasonProducts>();
        bought->SeasonId = season.StringValue();
    }
    FindOrAddRecord(bought->ProductStates, &Pb::Game::PvpShopSeasonProductState::ProductId, product).BoughtCount++;
}

}
