/*
 * Works out which shop offers, hero card offers and live events the player gets to see. The Set
 * methods only store what the server pushed; the Update methods then build the active lists,
 * picking one entry per place by target group and turning its offers into products with an end.
 * Pushed data therefore shows only after a following update, and an entry counts only if its
 * target group has been stored. Time and purchase limits can run out between updates, so
 * IsOfferActive checks them again when asked.
 */
#include "engine/rules/shop/offer_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/pushed.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/language.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/shop/shop_engine.h"

#include <algorithm>
#include <limits>

namespace Qor::Engine {

// --- what the server pushes ---

void OfferEngine::SetOffers(const std::vector<std::shared_ptr<Pb::Config::Product>>& products) {
    // Replaces the whole list. Offers that are already active are objects of their own and stay
    // until the next update.
    offers = conf.AddOffers(products, GetActiveLocale(callbacks.Language()));
    loaded = true;
    ShopLog.Debug("Got {0} offers from server", offers.size());
}

void OfferEngine::SetTargetGroups(const std::vector<std::shared_ptr<Pb::Game::TargetGroup>>& groups) {
    targetGroups = BuildPushed<TargetGroupData>(groups);
    ShopLog.Debug("Got {0} target groups from server", targetGroups.size());
}

void OfferEngine::SetShopElements(const std::vector<std::shared_ptr<Pb::Game::ShopElement>>& elements) {
    shopElements = BuildPushed<ShopElementData>(elements);
    ShopLog.Debug("Got {0} shop elements from server", shopElements.size());
}

void OfferEngine::SetHeroCardOffers(const std::vector<std::shared_ptr<Pb::Game::HeroCardOffer>>& cards) {
    heroCardOffers = BuildPushed<HeroCardOfferData>(cards);
    ShopLog.Debug("Got {0} hero card offers from server", heroCardOffers.size());
}

void OfferEngine::SetEvents(const std::vector<std::shared_ptr<Pb::Game::LiveopsEvent>>& events) {
    liveopsEvents = BuildPushed<LiveopsEventData>(events, GetActiveLocale(callbacks.Language()));
    ShopLog.Debug("Got {0} tabs from server", liveopsEvents.size());
}

// --- which offers a place shows: those of the first target group that fits the player. A sticky group then keeps him ---

std::vector<std::shared_ptr<ProductData>> OfferEngine::OffersNamedBy(const Pb::Game::OfferEntry& entry) const {
    std::vector<std::shared_ptr<ProductData>> named;
    // The result follows the order of the entry's ids, not that of the loaded offers. An id that
    // isn't loaded adds nothing, so the result may be empty.
    for (auto& id : entry.OfferIds)
        std::ranges::copy_if(offers, std::back_inserter(named), [&](auto& offer) { return offer->Id.StringValue() == id; });
    return named;
}

// Serves events, hero cards and shop elements alike, which need an Id, Offers, StartTime and
// EndTime. For entries A and B, where B is sticky and already marked for this place, B wins even
// if A fits now, and B's own conditions are not tested again.
template<class Place>
std::vector<std::shared_ptr<ProductData>> OfferEngine::FindOffers(const Place& place, ProductGroup group) {
    ShopLog.Debug("EntriesToActiveOffers - {0}", place.Offers.size());
    auto find = [&](auto fits) {
        auto found = std::ranges::find_if(place.Offers, [&](auto& entry) {
            // An entry whose target group is unknown is passed over, so the tests never see a null
            // group.
            auto target = GetTargetGroup(entry->TargetId);
            return target && fits(*entry, *target);
        });
        return found == place.Offers.end() ? nullptr : found->get();
    };
    auto* entry = find([&](auto& entry, auto& target) { return entry.IsStickyTarget && callbacks.IsStickyTarget(place.Id, target.Id); });
    if (entry) ShopLog.Debug("Element {0} sticky targeted {1}", place.Id, entry->TargetId);
    else if ((entry = find([&](auto&, auto& target) { return IsMatch(target); }))) {
        auto named = OffersNamedBy(*entry);
        // Marked only when the entry names a loaded offer. Otherwise the player would be tied to a
        // group that has nothing to show him.
        if (!named.empty() && entry->IsStickyTarget) callbacks.MarkStickyTarget(place.Id, entry->TargetId);
        ShopLog.Debug("Element {0} matched target {1} - {2} offers", place.Id, entry->TargetId, named.size());
    }
    std::vector<std::shared_ptr<ProductData>> active;
    if (!entry) {
        ShopLog.Debug("Element {0} - {1} offers", place.Id, offers.size());
        return active;
    }
    // Each source is turned into a new product for this place, and those for which MakeOffer
    // returns null are dropped.
    for (auto& source : OffersNamedBy(*entry))
        if (auto offer = MakeOffer(*source, group, place.StartTime, place.EndTime)) active.push_back(offer);
    return active;
}

// Null for an offer that the store doesn't sell, that is over, or that the player has bought often enough. Its days begin when this
// device first shows it.
std::shared_ptr<ProductData> OfferEngine::MakeOffer(const ProductData& source, ProductGroup group, const std::string& start,
                                                    const std::string& end) {
    auto inAppProduct = metagame.ShopEngine->GetInAppProduct(source.Id);
    if (!inAppProduct) {
        ShopLog.Debug("Skipping offer {0} because no InAppProduct with same ID", source.Id);
        return nullptr;
    }
    // One offer that can't be built is logged and left out, so that it doesn't stop the update of
    // the others.
    try {
        auto offer = std::make_shared<ProductData>(source, group, start, end, inAppProduct);
        // Must come before the end is worked out: without a start time SecondsUntilOfferEnd
        // returns -1, and an offer shown for the first time would be dropped.
        MarkOfferStarted(offer->Id);
        return SecondsUntilOfferEnd(*offer) > 0 && !player.IsOfferLimitFull(offer->Id) ? offer : nullptr;
    } catch (const std::exception& error) {
        EngineLog.Warning("The offer {0} is left out: {1}", source.Id, error.what());
        return nullptr;
    }
}

// Compares ids and not pointers, since the same offer is a different object in each place that
// made it.
static bool Lists(const OfferEngine::Offers& offers, const ProductId& product) {
    return std::ranges::any_of(offers, [&](auto& offer) { return offer->Id == product; });
}

// --- updates ---

void OfferEngine::UpdateOffers() {
    ShopLog.Debug("Updating offers");
    UpdateCarouselOffers();
    UpdateHeroCardOffers();
    UpdateShopOffers();
}

void OfferEngine::RefreshLiveopsEvents() {
    ShopLog.Debug("Refreshing liveops events");
    UpdateCarouselOffers();
}

// An offer is shown by the first event that has it.
void OfferEngine::UpdateCarouselOffers() {
    // The new lists are built aside and moved in at the end, so the members keep the former state
    // until the new one is complete.
    std::vector<std::shared_ptr<const LiveopsEventData>> newEvents;
    OrderedMap<std::string, Offers> byEvent;
    Offers shown;
    for (auto& event : liveopsEvents) {
        // Of several active events with the same id, the first one in the server's order is used.
        if (!event->IsActive(clock.Time()) || byEvent.Contains(event->Id)) continue;
        // The entry is added before any offer is known, so an active event may have an empty list
        // here.
        auto& own = byEvent.Add(event->Id);
        for (auto& offer : FindOffers(*event, ProductGroup::Offer)) {
            if (Lists(shown, offer->Id)) continue;
            shown.push_back(offer);
            own.push_back(offer);
        }
        // Type "Event" is worth showing without offers. Other types need at least one offer that
        // no earlier event has taken.
        if (event->Type == "Event" || !own.empty()) newEvents.push_back(event);
    }
    activeEvents = std::move(newEvents);
    activeCarouselOffersByEventId = std::move(byEvent);
    ShopLog.Debug("After update {0} active liveops events", activeEvents.size());
}

void OfferEngine::UpdateHeroCardOffers() {
    OrderedMap<HeroDataId, Offers> byHero;
    for (auto& card : heroCardOffers) {
        if (!card->IsActive(clock.Time())) continue;
        for (auto& offer : FindOffers(*card, ProductGroup::HeroCardOffer)) {
            // This writes to the product made for the card, not to the loaded offer, so other
            // places are not affected.
            offer->ForcePopup = card->ForcePopup;
            // The heroes of a card share one product object, so a change to it is seen under each
            // of them.
            for (auto& hero : card->HeroIds) byHero[hero].push_back(offer);
        }
    }
    activeHeroCardOffersByHeroDataId = std::move(byHero);
    ShopLog.Debug("After update {0} heroes with active hero card offers", activeHeroCardOffersByHeroDataId.Size());
}

void OfferEngine::UpdateShopOffers() {
    Offers found;
    // Elements are taken in the server's order, and an offer that appears in several keeps the
    // product made for the first.
    for (auto& element : shopElements)
        if (element->IsActive(clock.Time()))
            for (auto& offer : FindOffers(*element, ProductGroup::ShopOffer))
                if (!Lists(found, offer->Id)) found.push_back(offer);
    activeShopOffers = std::move(found);
    ShopLog.Debug("After update {0} active shop offers", activeShopOffers.size());
}

// --- offers ---

bool OfferEngine::MarkOfferStarted(const ProductId& product) { return callbacks.MarkOfferStarted(product.StringValue(), clock.Time()); }

// The nearer of two ends: that of its place, and that of its own days.
int32_t OfferEngine::SecondsUntilOfferEnd(const ProductData& offer) const {
    // Never started on this device, which callers treat like an offer that is over.
    auto start = callbacks.TryGetOfferStartTime(offer.Id.StringValue());
    if (!start) return -1;
    // Caps a distant end at the largest 32-bit value, where a plain cast could turn it negative.
    auto seconds = [](int64_t left) { return int32_t(std::min<int64_t>(left, std::numeric_limits<int32_t>::max())); };
    // Clock and end are in milliseconds and the result is in seconds. Zero stands for having no
    // end date.
    int64_t now = clock.Time(), untilEndDate = offer.EndDate.empty() ? 0 : (offer.EndTimeMillis - now) / 1000;
    // Without days of its own only the end date counts. An offer that has neither gives 0, and so
    // counts as over.
    if (offer.OfferDays < 1) return seconds(untilEndDate);
    // Started at second 1,000 with 2 days, an offer ends at 173,800. At second 87,400 that leaves
    // 86,400, one day.
    int64_t untilLastDay = *start / 1000 + offer.OfferDays * int64_t(86'400) - now / 1000;
    // Zero means that there is no such end, so the sum is simply the other value. The minimum
    // would wrongly give 0 for an offer with days but no end date.
    if (untilEndDate == 0 || untilLastDay == 0) return seconds(untilEndDate + untilLastDay);
    return seconds(std::min(untilEndDate, untilLastDay));
}

// An offer has to be within its time and limit and still be in the active list that its group
// points to. Products of other groups are never active.
bool OfferEngine::IsOfferActive(const ProductData& offer) const {
    if (SecondsUntilOfferEnd(offer) <= 0 || player.IsOfferLimitFull(offer.Id)) return false;
    auto listed = [&](auto& element) { return Lists(element.second, offer.Id); };
    switch (offer.Group) {
    case ProductGroup::Offer: return std::ranges::any_of(activeCarouselOffersByEventId, listed);
    case ProductGroup::ShopOffer: return Lists(activeShopOffers, offer.Id);
    case ProductGroup::HeroCardOffer: return std::ranges::any_of(activeHeroCardOffersByHeroDataId, listed);
    default: return false;
    }
}

OfferEngine::Offers OfferEngine::GetActiveOffers() const {
    // Works on copies, so the filter below leaves the active lists as the last update made them.
    Offers all = activeShopOffers, carousel = GetActiveCarouselOffers();
    all.insert(all.end(), carousel.begin(), carousel.end());
    for (auto& [hero, list] : activeHeroCardOffersByHeroDataId) all.insert(all.end(), list.begin(), list.end());
    std::erase_if(all, [&](auto& offer) { return !IsOfferActive(*offer); });
    return all;
}

int32_t OfferEngine::NewShopOfferCount() const {
    return int32_t(std::ranges::count_if(activeShopOffers, [&](auto& offer) {
        // A viewed offer stays active but no longer counts as new.
        return IsOfferActive(*offer) && !callbacks.IsOfferViewed(offer->Id.StringValue());
    }));
}

std::shared_ptr<const ProductData> OfferEngine::GetOffer(const ProductId& product) const { return FindById(GetActiveOffers(), product); }

// The lists as the last update left them, with no new check of time or limit. GetActiveOffers does
// that check after joining them.
OfferEngine::Offers OfferEngine::GetActiveCarouselOffers() const {
    Offers all;
    for (auto& [event, list] : activeCarouselOffersByEventId) all.insert(all.end(), list.begin(), list.end());
    return all;
}

OfferEngine::Offers OfferEngine::GetActiveCarouselOffers(const std::string& event) const {
    auto* list = activeCarouselOffersByEventId.Find(event);
    // Offers of an event that DynamicEventEngine claims are held back here;
    // TryGetActiveDynamicEventOffers hands them out.
    return list && !metagame.DynamicEventEngine->LiveopsIsEventOffer(event) ? *list : Offers();
}

OfferEngine::Offers OfferEngine::TryGetHeroOffers(const HeroDataId& hero) const {
    ShopLog.Debug("TryGetHeroOffers");
    Offers active;
    // A hero without a card has no entry and gets an empty list.
    if (auto* list = activeHeroCardOffersByHeroDataId.Find(hero))
        std::ranges::copy_if(*list, std::back_inserter(active), [&](auto& offer) { return IsOfferActive(*offer); });
    return active;
}

// An offer may name the product that it is cheaper than.
OfferEngine::OfferValue OfferEngine::GetOfferValue(const ProductData& offer) const {
    // The field holds either a product id or plain text. If the store knows it as a product, that
    // product's formatted price is returned with true, otherwise the text itself with false.
    auto compared = metagame.ShopEngine->GetInAppProduct(ProductId(offer.OfferValue));
    return compared ? OfferValue{compared->FormattedPrice(), true} : OfferValue{offer.OfferValue, false};
}

// --- live-operations events ---

std::vector<std::shared_ptr<const LiveopsEventData>> OfferEngine::GetActiveLiveOpsEvents() const {
    auto shown = activeEvents;
    // Removed from a copy, so activeEvents still has them for SecondsUntilLiveopsEventEnd.
    std::erase_if(shown, [&](auto& event) { return metagame.DynamicEventEngine->LiveopsIsEventOffer(event->Id); });
    return shown;
}

std::shared_ptr<const LiveopsEventData> OfferEngine::GetLiveopsEvent(const std::string& event) const {
    // Searches everything the server pushed, so an event that is not active can be found too.
    return FindById(liveopsEvents, event);
}

int32_t OfferEngine::SecondsUntilLiveopsEventEnd(const std::string& id) const {
    auto event = FindById(activeEvents, id);
    // Zero covers both an event that isn't active and one that has no end.
    return event && event->EndTimeMillis() != 0 ? SecondsBetween(clock.Time(), event->EndTimeMillis()) : 0;
}

std::optional<std::pair<std::shared_ptr<const LiveopsEventData>, OfferEngine::Offers>> OfferEngine::TryGetActiveDynamicEventOffers() const {
    for (auto& [event, list] : activeCarouselOffersByEventId) {
        // Looks for the opposite of what GetActiveCarouselOffers returns for an event: only those
        // claimed by DynamicEventEngine.
        if (!metagame.DynamicEventEngine->LiveopsIsEventOffer(event)) continue;
        if (list.empty()) break;                                            // only the first such event counts
        return std::pair(GetLiveopsEvent(event), list);
    }
    return std::nullopt;
}

// --- target groups ---

std::shared_ptr<const TargetGroupData> OfferEngine::GetTargetGroup(const std::string& id) const { return FindById(targetGroups, id); }

bool OfferEngine::IsMatch(const TargetGroupData& group) const {
    int64_t now = clock.Time();
    // The cast comes before the multiplication, so 4.99 would count as 400 and not as 499.
    int32_t cents = int32_t(player.DollarsSpent()) * 100;                   // of whole dollars, as the server counts
    // All conditions have to hold. The hero and dungeon conditions below pass when the group
    // leaves them empty.
    return group.Enabled && group.IsRankMatch(player.Level()) && IsDungeonMatch(group) && group.IsSpendingMatch(cents) &&
           group.IsCohortMatch(player.CreatedAt(), now) && group.IsDaysSinceLoginMatch(player.LastMessageReceived, now) &&
           IsAcquiredHeroesMatch(group) && IsMaxLevelHeroesMatch(group) && group.IsPlayerIdMatch(player.Id());
}

bool OfferEngine::IsDungeonMatch(const TargetGroupData& group) const {
    // Null, for an empty id or a dungeon that isn't found, means no bound on that side.
    auto dungeonOf = [&](const DungeonId& id) { return id.IsEmpty() ? nullptr : metagame.DungeonEngine->GetDungeon(id); };
    // The player fits from finishing the first dungeon until he finishes the last one. With both
    // set, he must be done with DungeonMin and not yet with DungeonMax.
    if (auto first = dungeonOf(group.DungeonMin); first && !first->IsFinished()) return false;
    auto last = dungeonOf(group.DungeonMax);
    return !last || !last->IsFinished();
}

bool OfferEngine::IsAcquiredHeroesMatch(const TargetGroupData& group) const {
    // The const view selects the read-only access to the collection, as the code only looks.
    auto& collection = std::as_const(player).HeroCollection();
    // One hero of the list is enough; the player need not have them all.
    return group.HeroesAcquired.empty() || std::ranges::any_of(group.HeroesAcquired, [&](auto& kind) { return collection.HasHero(kind); });
}

bool OfferEngine::IsMaxLevelHeroesMatch(const TargetGroupData& group) const {
    if (group.HeroesMaxLevel.empty()) return true;
    // Any single collected hero of any listed kind at the highest level is enough. A list of which
    // the player has collected none doesn't match.
    for (auto& kind : group.HeroesMaxLevel)
        for (auto& hero : std::as_const(player).HeroCollection().GetCollectedHeroes(kind))
            if (metagame.HeroEngine->GetHero(hero).IsMaxLevel()) return true;
    return false;
}

}
