/*
 * Passes pushed records on to the offer and summon engines and changes the highlighted summon hero
 * from day to day. Each routine stores its records first and yields afterwards, so whoever handles
 * the yielded event finds the new data in place. Target groups, shop elements and hero card offers
 * yield Nothing, so their arrival is not announced by an event from here. The highlight is no
 * routine: it changes the player's state and reports that to the server.
 */
#include "engine/rules/events/liveops_event_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/offer_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/summon_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// What is on offer changes only when the client asks for it again.

Routine LiveopsEventEngine::ProductsUpdated(const UpdateProductsAction& action) {
    metagame.OfferEngine->SetOffers(action.Products);
    co_yield std::make_shared<ProductsUpdatedEvent>();
}

Routine LiveopsEventEngine::UpdateLiveopsEvents(const LiveopsEventsAction& action) {
    metagame.OfferEngine->SetEvents(action.Events);
    co_yield std::make_shared<LiveopsEventsUpdatedEvent>();
}

Routine LiveopsEventEngine::TargetGroupsUpdated(const TargetGroupsAction& action) {
    metagame.OfferEngine->SetTargetGroups(action.TargetGroups);
    co_yield Nothing;
}

Routine LiveopsEventEngine::ShopElementsUpdated(const ShopElementsAction& action) {
    metagame.OfferEngine->SetShopElements(action.ShopElements);
    co_yield Nothing;
}

Routine LiveopsEventEngine::HeroCardOffersUpdated(const HeroCardOffersAction& action) {
    metagame.OfferEngine->SetHeroCardOffers(action.HeroCardOffers);
    co_yield Nothing;
}

Routine LiveopsEventEngine::SummonsUpdated(const HighlightedRareSummonsAction& action) {
    metagame.SummonEngine->SetHighlightedRareSummons(action.Summons);
    co_yield std::make_shared<SummonsUpdatedEvent>();
}

// Another hero is highlighted after a day, counted from the last change. Without another one the present hero stays.
void LiveopsEventEngine::TryUpdateSummonHighlight() {
    int64_t now = clock.Time();
    // Exactly one day is still too early; the change needs at least a millisecond more.
    if (now - player.SummonHighlightLastUpdated() <= DayMs) return;
    auto* summon = conf.summon.Find(conf.globals->HardSummonId);
    auto isOther = [current = player.GetCurrentSummonHighlightFirstFormId()](auto& hero) { return hero != current; };
    // Also true for an empty list. The time of the last change stays as it is, so a later call
    // picks a hero as soon as the config offers another one.
    if (!summon || std::ranges::none_of(summon->HighlightHeroIds, isOther)) return;     // asked every second: no snapshot for nothing
    auto before = player.StateBefore();
    metagame.SummonEngine->SelectRandomSummonHighlightId(now);
    player.SetSummonHighlightLastUpdated(now);
    Pb::Messages::C2S_SummonHighlight request;
    request.Time = Now();
    // Current and previous are both read after the draw, so that the message tells its outcome.
    request.Current = player.GetCurrentSummonHighlightFirstFormId().StringValue();
    request.Previous = player.GetPreviousSummonHighlightId().StringValue();
    SendChange(std::move(before), std::move(request));
}

}
