/*
 * Checks which players a target group takes in. One player is given known heroes, levels and
 * spending; then each case changes one condition of an otherwise open group and asks the offer
 * engine whether the player still matches. The cases hold references to the local values of the
 * test, so they can only be used within it.
 */
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/offer_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_game.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

TEST(TargetGroups, HoldThePlayersThatTheyDescribe) {
    TestGame game;
    auto& collection = game.Player().HeroCollection();
    auto& own = game.Metagame().HeroEngine->GetHero(collection.CollectedHeroes().at(0));
    const std::string hero = own.HeroDataId.StringValue();
    std::string stranger;
    // Ends with the last configured hero that the player does not own. It would stay empty for a
    // player who owns them all.
    for (auto& [id, data] : game.Config().heroes)
        if (!collection.HasHero(id)) stranger = id.StringValue();
    // All copies go down to level 1, since a single one at its highest level would satisfy
    // HeroesMaxLevel.
    for (auto& id : collection.GetCollectedHeroes(own.HeroDataId)) game.Metagame().HeroEngine->GetHero(id).Level = 1;
    // Brings the total to 0.99 dollars whatever was spent before, which has to count as T1 and not
    // as T2.
    game.Player().TrackPurchase(0.99f - game.Player().DollarsSpent());

    using Group = Pb::Game::TargetGroup;
    struct Case {
        const char* What;
        std::function<void(Group&)> Set;
        bool Matches;
    };
    const int32_t level = game.Player().Level();
    const Case cases[] = {
        {"everybody", [](Group&) {}, true},
        {"switched off", [](Group& group) { group.Enabled = false; }, false},
        {"a higher level", [&](Group& group) { group.RankMin = level + 1; }, false},
        {"dungeons that are gone", [](Group& group) { group.DungeonMin = group.DungeonMax = "gone"; }, true},
        {"less than a dollar is nothing", [](Group& group) { group.SpendingTiers = {"T1"}; }, true},
        {"who spent cents", [](Group& group) { group.SpendingTiers = {"T2"}; }, false},
        {"who has one of the heroes",
         [&](Group& group) {
             // One owned hero in the list is enough.
             group.HeroesAcquired = {stranger, hero};
         },
         true},
        {"who has another", [&](Group& group) { group.HeroesAcquired = {stranger}; }, false},
        {"who has raised a hero", [&](Group& group) { group.HeroesMaxLevel = {hero}; }, false},
        {"this player",
         [&](Group& group) {
             group.PlayerIds = {"somebody", game.Player().Id().StringValue()};
         },
         true},
        {"somebody else", [](Group& group) { group.PlayerIds = {"somebody"}; }, false},
    };
    auto& offers = *game.Metagame().OfferEngine;
    LogLines log; // of dungeons that are gone
    for (auto& [what, set, matches] : cases) {
        Group group;
        // Comes before the case is applied, so that a case can still switch the group off.
        group.Enabled = true;
        set(group);
        EXPECT_EQ(offers.IsMatch(TargetGroupData(group)), matches) << what;
    }
    // Raising this one copy is enough, even if others stay at level 1.
    own.Level = own.GetMaxLevel();
    Group raised;
    raised.Enabled = true, raised.HeroesMaxLevel = {hero};
    EXPECT_TRUE(offers.IsMatch(TargetGroupData(raised)));
}

}
