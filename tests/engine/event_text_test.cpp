/*
 * Checks the text that battle events give of themselves: an event's own fields come before those
 * of its bases, and an event that holds others nests their text inside its lists.
 */
#include "engine/messages/battle_events.h"

#include <gtest/gtest.h>

using namespace Qor::Engine;

TEST(EventTextTest, ShowsFieldsFromTheOwnClassToTheBases) {
    HeroHealedEvent healed;
    healed.HeroId = BattleHeroId("h1");
    healed.Amount = healed.ActualAmount = 5;
    healed.CombinedHealth = 80;
    healed.PrerequisiteEvents = {typeid(SuperCastEvent), typeid(ComboCastEvent)};
    EXPECT_EQ(healed.ToString(), "HeroHealedEvent, Amount=5, ActualAmount=5, CombinedHealth=80, RefreshCombinedHealth=False, IsLeech=False, HeroId=h1, "
                                 "EventId=, PrerequisiteEvents=[SuperCastEvent, ComboCastEvent], PrerequisiteEventIds=[]");

    SpellCastEvent cast;                                                    // holds other events
    cast.CasterIds = {BattleHeroId("h1"), BattleHeroId("h2")};
    cast.HeroHealedEvents = {std::make_shared<HeroHealedEvent>(healed)};
    auto text = cast.ToString();
    EXPECT_NE(text.find("CasterIds=[h1, h2]"), std::string::npos) << text;
    EXPECT_NE(text.find("HeroHealedEvents=[HeroHealedEvent, Amount=5"), std::string::npos) << text;
    // The cast leaves SuperCastEvent unset, so the field is still named, with nothing after the
    // equals sign.
    EXPECT_NE(text.find("SuperCastEvent=, "), std::string::npos) << text;
}
