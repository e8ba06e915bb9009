/*
 * Declares how offers, target groups, shop elements, hero cards and live events come in as
 * protocol messages, and how the game asks for them as engine data. The setters take the Pb types,
 * while the queries give out shared pointers to const data, so callers can keep an entry but not
 * change it.
 */
#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Which offers this player sees now: by target group, place in the shop, live event and time.
class OfferEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    void SetOffers(const std::vector<std::shared_ptr<Pb::Config::Product>>& products);
    void SetTargetGroups(const std::vector<std::shared_ptr<Pb::Game::TargetGroup>>& groups);
    void SetShopElements(const std::vector<std::shared_ptr<Pb::Game::ShopElement>>& elements);
    void SetHeroCardOffers(const std::vector<std::shared_ptr<Pb::Game::HeroCardOffer>>& offers);
    void SetEvents(const std::vector<std::shared_ptr<Pb::Game::LiveopsEvent>>& events);
    bool IsOffersLoaded() const;
    void UpdateOffers();
    void RefreshLiveopsEvents();

    using Offers = std::vector<std::shared_ptr<const ProductData>>;
    Offers GetActiveOffers() const;
    std::shared_ptr<const ProductData> GetOffer(const ProductId& product) const;    // null when it is not active
    // Gives a reference where GetActiveOffers builds a list by value. Copy it if it has to stay
    // the same while offers are updated.
    const Offers& GetActiveShopOffers() const;
    Offers GetActiveCarouselOffers() const;
    Offers GetActiveCarouselOffers(const std::string& event) const;
    std::vector<std::shared_ptr<const LiveopsEventData>> GetActiveLiveOpsEvents() const;
    std::shared_ptr<const LiveopsEventData> GetLiveopsEvent(const std::string& event) const;
    int32_t SecondsUntilLiveopsEventEnd(const std::string& event) const;
    std::shared_ptr<const TargetGroupData> GetTargetGroup(const std::string& id) const;
    // No hero offers means an empty list, so there is no null to test for.
    Offers TryGetHeroOffers(const HeroDataId& hero) const;                  // empty when the hero has none
    bool IsOfferActive(const ProductData& offer) const;
    int32_t SecondsUntilOfferEnd(const ProductData& offer) const;
    void MarkOfferBought(const ProductId& product);
    bool MarkOfferStarted(const ProductId& product);
};

}
