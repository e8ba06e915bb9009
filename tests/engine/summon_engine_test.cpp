/*
 * Checks which heroes a summon brings, what it costs and when it is refused. SetSummonRules
 * replaces the rare summon's pools with single heroes, so that a hero's name tells which pool was
 * drawn. A summon pays and sends its request at once; SummonResponse then brings the SummonEvent,
 * which Answer turns into hero names. A refusal gives its SummonEvent straight away, with a
 * reason. Chances are parts of 1000, and tests set one entry to 1000 to make the outcome certain.
 */
#include "engine/rules/heroes/summon_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/offer_data.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/rules/arena/pvp_shop_engine.h"
#include "engine/rules/guild/guild_shop_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const SummonDataId rare("Rare");

// Three pools and one for the first time, each of one hero of three stars; nobody is highlighted.
void SetSummonRules(TestGame& game) {
    auto& conf = game.Config();
    auto& summon = conf.summon.At(rare);
    summon.Pools.clear();
    // The first element fixes the type of the list, and the bare braces after it become pairs of
    // the same type.
    for (auto& [name, hero] : {std::pair("first", "FireSorrel1"), {"0", "FireTorvin1"}, {"1", "WaterNerissa1"}, {"2", "WaterGundar1"}}) {
        SummonPoolData pool;
        pool.Id = SummonPoolDataId(name);
        pool.HeroIds = {HeroDataId(hero)};
        conf.summonPools.Set(pool.Id, pool);
        // The name is a plain character pointer; without the std::string the comparison would be
        // between addresses. The pool for the first time stays out of the usual list.
        if (name != std::string("first")) summon.Pools.push_back(pool.Id);
    }
    summon.FirstPool = SummonPoolDataId("first");
    summon.PoolChances = {700, 250, 50};
    // Only pool 1 has a limit that forces it after a run without luck. A 0 means no limit: pool 2
    // can stay away while the others are drawn.
    summon.KarmaLimits = {0, 4, 0};
    // Bundles and highlights are switched off here, and a test that wants them turns them on after
    // this call.
    summon.BundlePools.clear();
    summon.HighlightHeroChance = 0;
}

std::shared_ptr<Pb::Game::HighlightedRareSummon> Archers() { // for everybody, while it lasts
    auto summon = std::make_shared<Pb::Game::HighlightedRareSummon>();
    summon->Id = "archers";
    // Chances and heroes are left for the caller to fill in; the dates make it last a single day.
    summon->Active = true;
    summon->StartTime = "2026-01-01 00:00:00";
    summon->EndTime = "2026-01-02 00:00:00";
    return summon;
}

void Highlight(TestGame& game, std::shared_ptr<Pb::Game::HighlightedRareSummon> summon) {
    game.Metagame().SummonEngine->SetHighlightedRareSummons({std::move(summon)});
    // The list has to be set first, because this check picks the running summon from it by the
    // clock.
    game.Metagame().SummonEngine->CheckActiveHighlightedRareSummon();
}

SummonAction Rare(int32_t amount, bool free = false) {
    SummonAction action;
    action.SummonType = SummonType::Hard;
    action.Amount = amount;
    action.Free = free;
    return action;
}

struct SummonTest : testing::Test {
    TestGame Game{"veteran", [](auto& player) { player.Id = "p1"; }};
    SummonData& Summon = Game.Config().summon.At(rare);
    SummonTest() { SetSummonRules(Game); }

    std::vector<std::string> Answer() { // who has come
        Game.Told();
        Game.Do(SummonResponse());
        std::vector<std::string> kinds;
        // A summon that brought no event gives an empty list and not a failure, so the caller has
        // to compare or check the result.
        if (auto summoned = Game.Last<SummonEvent>())
            for (auto& hero : summoned->HeroIds) kinds.push_back(Game.Metagame().HeroEngine->GetHero(hero).HeroDataId.StringValue());
        return kinds;
    }
};

// Worked out from the seeds apart from the program.
TEST_F(SummonTest, TheServerDrawsTheSameHeroes) {
    int32_t gems = Game.Player().Gems();
    Game.Do(Rare(10));
    // Ten at 250 each would be 2500; the tenth is free.
    EXPECT_EQ(Game.Player().Gems(), gems - 2250);
    EXPECT_EQ(Game.Last<SummonEvent>(), nullptr); // they are shown when the server has answered
    auto common = "FireTorvin1", better = "WaterNerissa1", best = "WaterGundar1";
    EXPECT_THAT(Answer(), ElementsAre("FireSorrel1", best, common, common, common, better, best, common, common, common));
    // Four heroes followed the last one from pool 1, yet its count is 3: the one from the better
    // pool 2 does not add to it.
    for (auto [pool, count] : {std::pair(0, 0), {1, 3}, {2, 3}}) EXPECT_EQ(Game.Player().GetSummonPoolKarmaCount(rare, pool), count);
    ExpectRepeatable(Game, [](TestGame& server) {
        // The repeated game starts with the usual rules, so it needs the same pools before it can
        // draw the same heroes.
        SetSummonRules(server);
        server.Do(Rare(10));
    });

    Game.Do(SummonResponse());
    EXPECT_EQ(Game.Callbacks.Quits, 0); // an answer that comes twice
}

TEST_F(SummonTest, TheLastOfTenIsAtLeastGood) {
    SummonPoolData good;
    good.Id = SummonPoolDataId("good");
    good.HeroIds = {HeroDataId("FireYsolde1")};
    Game.Config().summonPools.Set(good.Id, good);
    // The tenth hero comes from these pools if none of the nine before him was good enough. Here
    // none is, so the one FireYsolde1 stands in the last place.
    Summon.BundlePools = {good.Id};
    Summon.BundlePoolChances = {1000};
    Game.Do(Rare(10));
    auto heroes = Answer();
    EXPECT_EQ(heroes.at(9), "FireYsolde1");
    EXPECT_EQ(std::ranges::count(heroes, "FireYsolde1"), 1);
    Game.Config().summonPools.At(SummonPoolDataId("0")).HeroIds = good.HeroIds; // now one of the others is
    // The first summon is over, so FireSorrel1 could now come through the bundle alone. Pool 0
    // already gives good heroes, so the last place is drawn like the others and he must not appear
    // there.
    Summon.BundlePools = {SummonPoolDataId("first")};
    Game.Do(Rare(10));
    EXPECT_NE(Answer().at(9), "FireSorrel1");
}

TEST_F(SummonTest, HighlightedHeroesComeMoreOften) {
    Summon.HighlightHeroChance = 1000;
    Summon.HighlightHeroIds = {HeroDataId("DarkNyx1")};
    Summon.HighlightFormChances = {0, 0, 0, 1000};
    Game.Do(Rare(1, true));
    EXPECT_THAT(Answer(), ElementsAre("DarkNyx3"));
    EXPECT_TRUE(Game.Player().IsFirstSummon(rare)); // the first pool is still to come
    // This highlight comes from the config and has no id to send; the one set by the server
    // further down does.
    EXPECT_EQ(Game.Requests.Last<C2S_SummonRareFree>().HighlightedSummonId, "");

    auto server = Archers();
    server->HeroIds = {"WaterPell1"};
    server->Chance = 1000;
    server->FormChances = {0, 0, 0, 0, 1000};
    // Setting the rules again also puts the config's highlight back to 0, so WaterPell1's family
    // can come only from the server's summon. The same function prepares the repeated game.
    auto highlight = [=](TestGame& game) {
        SetSummonRules(game);
        Highlight(game, server);
        game.Do(Rare(1, true));
    };
    highlight(Game);
    EXPECT_THAT(Answer(), ElementsAre("WaterPell2"));
    EXPECT_EQ(Game.Requests.Last<C2S_SummonRareFree>().HighlightedSummonId, "archers");
    ExpectRepeatable(Game, highlight);
    // The summon lasts one day, so a day later it is over whatever the hour was.
    Game.Clock.Pass(86'400);
    EXPECT_EQ(Game.Metagame().SummonEngine->CheckActiveHighlightedRareSummon(), nullptr);
}

TEST_F(SummonTest, RareHeroesHaveLearnedAlready) {
    // Each ratio leaves a single outcome, so the level depends on the block alone: ten times the
    // block plus 3. Block 0 gives 3 and block 3 gives 33; block 4 would give 43, but the hero
    // stops at 35.
    auto& globals = *Game.Config().globals;
    globals.FirstTierLevelRatio = {0, 0, 1000};
    globals.SecondTierLevelRatio = {0, 0, 0, 1000};
    struct Case {
        int32_t Block, Level;
    };
    for (auto [block, level] : {Case{0, 3}, {1, 13}, {2, 23}, {3, 33}, {4, 35}}) { // he can't learn more
        // Clears all seven blocks, or the one tried before would keep its chance beside the new
        // one.
        globals.ThreeStarRareSummonLevelRange.assign(7, 0);
        globals.ThreeStarRareSummonLevelRange[size_t(block)] = 1000;
        Game.Do(Rare(1));
        Answer();
        EXPECT_EQ(Game.Metagame().HeroEngine->GetHero(Game.Last<SummonEvent>()->HeroId).Level, level);
    }
}

TEST_F(SummonTest, PaysNothingForNobody) {
    auto unknown = [](TestGame& game) { game.Config().globals->HardSummonId = SummonDataId("gone"); };
    auto empty = [](TestGame& game) { game.Config().summonPools.At(SummonPoolDataId("1")).HeroIds.clear(); };
    auto overdue = [=](TestGame& game) {                                    // its limit leads to it, though no chance does
        // Chance now reaches pool 0 alone, but pool 1 still has its limit of 4. An empty pool that
        // only the limit can reach has to stop the summon too.
        game.Config().summon.At(rare).PoolChances = {1000};
        empty(game);
    };
    auto highlighted = [=](TestGame& game) {                                // or the chances while heroes are highlighted
        // Without limits and with the usual chances on pool 0, the highlighted summon's own
        // chances are the one way left to the empty pool.
        game.Config().summon.At(rare).KarmaLimits.clear();
        overdue(game);
        auto summon = Archers();
        summon->PoolChances = {0, 1000};
        Highlight(game, summon);
    };
    struct Case {
        const char* Name;
        std::function<void(TestGame&)> Prepare;
        SummonAction Action;
    };
    for (auto& test : {Case{"unknown", unknown, Rare(1)},
                       {"a pool without heroes", empty, Rare(1)},
                       {"a pool that is overdue", overdue, Rare(1)},
                       {"a pool for highlighted heroes", highlighted, Rare(1)},
                       {"no price", [](auto& game) { game.Config().shop.Clear(); }, Rare(1)},
                       {"no heroes", nullptr, Rare(0)},
                       {"more than are free", nullptr, Rare(4, true)}}) {
        SCOPED_TRACE(test.Name);
        // Each case gets a game of its own, because the preparations spoil its rules for good.
        TestGame game;
        SetSummonRules(game);
        // Calling an empty std::function throws, and the last two cases need no preparation.
        if (test.Prepare) test.Prepare(game);
        game.Told();
        game.Do(test.Action);
        ASSERT_TRUE(game.Last<SummonEvent>());
        EXPECT_EQ(game.Last<SummonEvent>()->ReasonId, "Summon.NotEnoughCurrency");
        EXPECT_THAT(game.Requests.All, IsEmpty());
        // All three free summons must still be there, also after the case that asked for four.
        EXPECT_EQ(game.Player().Serialize().FreeRareSummons, 3);
    }
}

TEST_F(SummonTest, HonorAndPointsSummonToo) {
    // The same summon twice, free and paid. The type is left at its default, unlike in Rare, which
    // sets Hard.
    auto honor = [](bool free) {
        return [=](TestGame& game) {
            SummonAction action;
            action.Amount = 2;
            action.Free = free;
            game.Do(action);
        };
    };
    const std::function<void(TestGame&)> ways[] = {
        honor(true), honor(false), [](TestGame& game) { EXPECT_TRUE(game.Metagame().GuildShopEngine->TryBuyGuildShopElementSummon(2)); },
        [](TestGame& game) { EXPECT_TRUE(game.Metagame().PvPShopEngine->TryBuyPvPShopElementSummon(2)); }};
    for (auto& summon : ways) {
        summon(Game);
        ExpectRepeatable(Game, summon);
        // Answering within the loop finishes one summon before the next way is tried.
        EXPECT_FALSE(Answer().empty());
    }
    EXPECT_EQ(Game.Requests.Last<C2S_SummonGuildShopElement>().Element, "Nature");
}

TEST_F(SummonTest, TenCostLess) {
    auto& engine = *Game.Metagame().SummonEngine;
    EXPECT_EQ(engine.GetSummonCost(SummonType::Soft, 10), 1000);
    EXPECT_EQ(engine.GetSummonCost(SummonType::Hard), 250);
    EXPECT_EQ(engine.GetSummonCost(SummonType::Hard, 9), 2250);
    // Ten cost as much as nine, 9 * 250 = 2250.
    EXPECT_EQ(engine.GetSummonCost(SummonType::Hard, 10), 2250);
}

}
