/*
 * Checks when the highlighted hero of a summon changes and what is sent about it. Tick stands for
 * one update of the engine. All steps share one game, so each check builds on the clock, the hero
 * list and the requests that the steps before it left behind.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/offer_data.h"
#include "engine/foundation/overrides.h"
#include "engine/rules/events/liveops_event_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using Qor::Pb::Messages::C2S_SummonHighlight;

namespace {

void Tick(TestGame& game) { game.Metagame().LiveopsEventEngine->TryUpdateSummonHighlight(); }

TEST(SummonHighlight, ChangesAfterADay) {
    TestGame game;
    auto& heroes = game.Config().summon.At(game.Config().globals->HardSummonId).HighlightHeroIds;
    ConfigurationOverride::Load(R"({"ShopHighlightHeroId": "DarkNyx1"})");  // what a developer is shown changes nothing
    Tick(game);
    ConfigurationOverride::Load("");
    auto first = game.Requests.Last<C2S_SummonHighlight>().Current;
    EXPECT_EQ(std::ranges::count(heroes, HeroDataId(first)), 1);
    ExpectRepeatable(game, Tick);
    // heroes refers to the list inside the configuration, so this leaves the engine a single other
    // choice and makes the next highlight predictable.
    heroes = {HeroDataId(first), HeroDataId("DarkNyx1")};
    game.Clock.Pass(86'400);
    Tick(game);
    EXPECT_EQ(game.Requests.All.size(), 1u);
    // Pass counts seconds and Now milliseconds: after exactly 86,400 seconds nothing is sent, one
    // millisecond later the change is.
    game.Clock.Now++;
    Tick(game);
    auto sent = game.Requests.Last<C2S_SummonHighlight>();
    EXPECT_EQ(sent.Current, "DarkNyx1");
    EXPECT_EQ(sent.Previous, first);

    heroes.erase(heroes.begin());                                           // nobody else is left
    game.Clock.Pass(100'000);
    Tick(game);
    EXPECT_EQ(game.Requests.All.size(), 2u);
    EXPECT_EQ(game.Player().GetCurrentSummonHighlightFirstFormId(), HeroDataId("DarkNyx1"));
    game.Player().SetCurrentSummonHighlightId(HeroDataId("of a later game"));
    EXPECT_TRUE(game.Player().GetCurrentSummonHighlightId().IsEmpty());
}

}
