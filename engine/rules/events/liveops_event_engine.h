/*
 * Declares the receiver of pushed offer and summon records, one routine for each kind of action,
 * and the check for a new summon highlight, which is a plain method to be called again and again.
 */
#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Takes the records of offers, events and summons that the server pushes.
class LiveopsEventEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    // A coroutine keeps just the reference, so the action must live until the routine has
    // finished.
    Routine ProductsUpdated(const UpdateProductsAction& action);
    Routine UpdateLiveopsEvents(const LiveopsEventsAction& action);
    Routine TargetGroupsUpdated(const TargetGroupsAction& action);
    Routine ShopElementsUpdated(const ShopElementsAction& action);
    Routine HeroCardOffersUpdated(const HeroCardOffersAction& action);
    Routine SummonsUpdated(const HighlightedRareSummonsAction& action);
    void TryUpdateSummonHighlight();
};

}
