#pragma once

#include "core/ordered_map.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/game/rule_engine.h"

#include <utility>

namespace Qor::Engine {

// Which offers this player sees now: by target group, place in the shop, live event and time. What the server pushes counts from the
// next update on.
class OfferEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;
    using Offers = std::vector<std::shared_ptr<const ProductData>>;

    // --- what the server pushes: each a whole set ---
    void SetOffers(const std::vector<std::shared_ptr<Pb::Config::Product>>& products);
    void SetTargetGroups(const std::vector<std::shared_ptr<Pb::Game::TargetGroup>>& groups);
    void SetShopElements(const std::vector<std::shared_ptr<Pb::Game::ShopElement>>& elements);
    void SetHeroCardOffers(const std::vector<std::shared_ptr<Pb::Game::HeroCardOffer>>& cards);
    void SetEvents(const std::vector<std::shared_ptr<Pb::Game::LiveopsEvent>>& liveopsEvents);
    bool IsOffersLoaded() const { return loaded; }
    void UpdateOffers();
    void RefreshLiveopsEvents();

    // --- offers ---
    Offers GetActiveOffers() const;
    std::shared_ptr<const ProductData> GetOffer(const ProductId& product) const;    // null when it is not active
    const Offers& GetActiveShopOffers() const { return activeShopOffers; }
    int32_t NewShopOfferCount() const;                                      // which the player has not looked at
    Offers GetActiveCarouselOffers() const;
    Offers GetActiveCarouselOffers(const std::string& event) const;
    Offers TryGetHeroOffers(const HeroDataId& hero) const;                  // empty when the hero has none
    bool IsOfferActive(const ProductData& offer) const;
    int32_t SecondsUntilOfferEnd(const ProductData& offer) const;           // -1 for one that has not started
    bool MarkOfferStarted(const ProductId& product);                        // on this device; false when it had started already
    struct OfferValue {
        std::string Text;                                                   // the price to compare with, or what the offer says of itself
        bool ProductComparison = false;
    };
    OfferValue GetOfferValue(const ProductData& offer) const;

    // --- live-operations events ---
    std::vector<std::shared_ptr<const LiveopsEventData>> GetActiveLiveOpsEvents() const;
    std::shared_ptr<const LiveopsEventData> GetLiveopsEvent(const std::string& event) const;   // active or not; null when there is none
    int32_t SecondsUntilLiveopsEventEnd(const std::string& event) const;
    // The offers that belong to a live event with points; none when there are no such offers.
    std::optional<std::pair<std::shared_ptr<const LiveopsEventData>, Offers>> TryGetActiveDynamicEventOffers() const;

    // --- target groups ---
    std::shared_ptr<const TargetGroupData> GetTargetGroup(const std::string& id) const;        // null when there is none
    bool IsMatch(const TargetGroupData& group) const;                       // the player, now
private:
    bool IsDungeonMatch(const TargetGroupData& group) const;
    bool IsAcquiredHeroesMatch(const TargetGroupData& group) const;
    bool IsMaxLevelHeroesMatch(const TargetGroupData& group) const;
    void UpdateCarouselOffers();
    void UpdateHeroCardOffers();
    void UpdateShopOffers();
    template<class Place>
    std::vector<std::shared_ptr<ProductData>> FindOffers(const Place& place, ProductGroup group);
    std::vector<std::shared_ptr<ProductData>> OffersNamedBy(const Pb::Game::OfferEntry& entry) const;
    std::shared_ptr<ProductData> MakeOffer(const ProductData& source, ProductGroup group, const std::string& start, const std::string& end);

    bool loaded = false;
    std::vector<std::shared_ptr<ProductData>> offers;
    std::vector<std::shared_ptr<TargetGroupData>> targetGroups;
    std::vector<std::shared_ptr<ShopElementData>> shopElements;
    std::vector<std::shared_ptr<HeroCardOfferData>> heroCardOffers;
    std::vector<std::shared_ptr<LiveopsEventData>> liveopsEvents;

    std::vector<std::shared_ptr<const LiveopsEventData>> activeEvents;
    OrderedMap<std::string, Offers> activeCarouselOffersByEventId;
    Offers activeShopOffers;
    OrderedMap<HeroDataId, Offers> activeHeroCardOffersByHeroDataId;
};

}
