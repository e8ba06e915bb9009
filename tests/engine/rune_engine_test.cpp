/*
 * Runs the rune operations, which are levelling, improving, tuning, dismantling, resetting and
 * crafting, on a game with two known runes and fixed rules. The engine draws from seeds, so a test
 * can expect exact outcomes, and a change in the number or order of draws breaks them. Many steps
 * are then replayed with ExpectRepeatable on a server game, which has to be given the same rules
 * first. The last test covers refusals: it prepares a game that lacks one thing and names the
 * message the player should get.
 */
#include "engine/rules/runes/rune_engine.h"

#include "engine/config/config.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/messages/actions.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "tests/support/refusals.h"
#include "tests/support/replay.h"

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;
using Result = RuneModificationResult;

namespace {

const RuneId first("rid0"), second("rid1");

RuneEngine& Runes(TestGame& game) { return *game.Metagame().RuneEngine; }
// Gives null once a rune is gone, which the tests use to see that it was spent.
std::shared_ptr<Rune> Find(TestGame& game, const RuneId& id) { return game.Player().GetCollectedRune(id); }

// Replaces the chances and amounts that the tests below rely on, so their expected draws don't
// depend on the values in the game's config. The rules live in the config of one TestGame, so a
// second game needs this call as well.
void SetRuneRules(TestGame& game) {
    auto& conf = game.Config();
    auto& globals = *conf.runeGlobals;
    globals.BonusUpgradeChances6 = {40, 30, 20, 10, 0};
    globals.TuneChargeChances = {50, 30, 20};
    // What a failed tuning may add to the charge. The tuning test meets two of them: it goes from
    // 0 to 10 to 20 in steps of 10, and later from 0 to 20 in one.
    globals.TuneChargeAmounts = {10, 20, 40};
    for (auto& [rarity, row] : conf.runeRarityGlobals) {
        // Nine rates, one for each step from level 1 to level 10. At 80 percent an attempt can
        // still fail, as the second one does in the level-up test.
        row.UpgradeSuccessRates.assign(9, 80);
        row.DisenchantShardType = RuneShardType::Rune;
        // With bounds of 3 and 5, the 4 shards expected in the dismantling test lie in between.
        row.MinDisenchantShardGain = 3;
        row.MaxDisenchantShardGain = 5;
    }
    for (auto& [quality, row] : conf.runeQualityGlobals) {
        row.TuneChance = 10;
        row.TuneMaxCharge = 100;
        row.EssenceChances = {50, 50};
        row.EssenceDrops = {1, 3, 1, 3};
        row.SymbolDrops = {0, 2};
    }
    for (auto& [stat, set] : conf.runeSets) set.DismantleEssences = {RuneEssence::Red, RuneEssence::Blue};
}

// Two runes alike, rid0 and rid1, each with four bonuses.
void GiveRunes(TestGame& game) {
    SetRuneRules(game);
    for (int32_t i = 0; i < 2; i++) {
        auto rune = std::make_shared<Rune>(game.Metagame(), RuneRarity::Rare, RuneQuality::Normal, RuneSetStat::Attack);
        // A known start from which the tests count; an attempt to level up or a changed bonus adds
        // one.
        rune->SetRunningId(1);
        // Stat, value and hidden rank, in this order. Later tests lean on the ranks: bonus 1 has
        // rank 2 and bonus 3 has rank 5.
        rune->SecondaryBonuses = {{RuneStat::Health, 10, 1}, {RuneStat::Attack, 2, 2}, {RuneStat::Piercing, 2, 1}, {RuneStat::Dodge, 2, 5}};
        // Ids are handed out in the order of giving, so these become rid0 and rid1, and crafted
        // runes go on from rid2.
        game.Player().GiveRune(rune, {});
    }
}

struct RuneEngineTest : testing::Test {
    TestGame Game{"veteran", [](auto& player) { player.Id = "p1"; }};
    // Told drops whatever was announced while the runes were given, so that a test sees its own
    // messages only.
    RuneEngineTest() { GiveRunes(Game), Game.Told(); }
    void Repeat(const std::function<void(TestGame&)>& operation) {
        // The runes are there already in the replay, but the rules are not and must be set before
        // the operation draws.
        ExpectRepeatable(Game, [&](TestGame& server) { SetRuneRules(server), operation(server); });
    }
};

// The draws of this file were worked out from their seeds apart from the program.
TEST_F(RuneEngineTest, AFailedLevelUpIsPaidAllTheSame) {
    auto levelUp = [](TestGame& game) { return Runes(game).TryLevelUpRune(first); };
    auto rune = Find(Game, first);
    for (bool success : {true, false, true}) {
        int32_t gold = Game.Player().Gold(), shards = Game.Player().GetRuneShardCount(RuneShardType::Rune);
        // Both prices are read before the attempt, since a success changes the level they belong
        // to.
        int32_t price = rune->UpgradeGoldRequirement(), shardPrice = rune->UpgradeShardRequirement();
        EXPECT_EQ(levelUp(Game), success);
        EXPECT_EQ(Game.Player().Gold(), gold - price);
        EXPECT_EQ(Game.Player().GetRuneShardCount(RuneShardType::Rune), shards - shardPrice);
        // The event comes out during Settle. Clearing first makes sure that the one read below
        // belongs to this round and not to an earlier one.
        Game.Events.clear();
        Game.Settle();
        EXPECT_EQ(Game.Last<UpgradeRuneEvent>()->ReasonId, success ? "Rune_Upgrade_Success" : "Rune_Upgrade_Failed");
        Repeat(levelUp);
    }
    // Two successes out of three lead from level 1 to 3, while the running id counts all three
    // attempts and goes from 1 to 4.
    EXPECT_EQ(rune->Level, 3);
    EXPECT_EQ(rune->RunningId(), 4);
}

TEST_F(RuneEngineTest, EverySecondLevelImprovesABonus) {
    struct Case {
        int32_t Level;
        size_t Bonuses;
        bool GotNew, Improved;
    };
    // Level is the one to be reached. Level 2 brings a first bonus to a rune that has none, level
    // 4 improves one of four, and levels 3 and 10 leave the bonuses alone, so the last step is an
    // exception to the even levels.
    for (auto [level, bonuses, gotNew, improved] :
         {Case{2, 0, true, false}, {3, 0, false, false}, {4, 4, false, true}, {10, 4, false, false}}) {
        SCOPED_TRACE(level);
        // At 100 percent no attempt can fail, which leaves the level alone to decide what happens.
        for (auto& [rarity, row] : Game.Config().runeRarityGlobals) row.UpgradeSuccessRates.assign(9, 100);
        auto rune = Find(Game, first);
        auto before = rune->SecondaryBonuses;
        // Cuts the list down to the number of bonuses the case asks for; with 0 the rune starts
        // bare.
        before.resize(bonuses);
        rune->SecondaryBonuses = before;
        rune->Level = level - 1;
        EXPECT_TRUE(Runes(Game).TryLevelUpRune(first));
        Game.Events.clear();
        Game.Settle();
        auto told = Game.Last<UpgradeRuneEvent>();
        EXPECT_EQ(told->GotNewSecondaryBonus, gotNew);
        // A negative index means that no bonus was improved.
        EXPECT_EQ(told->IncreasedSecondaryIndices.at(0) >= 0, improved);
        EXPECT_EQ(rune->SecondaryBonuses != before, gotNew || improved);
        // Puts the four bonuses back. Otherwise the resize in the next round would pad a shorter
        // list with empty bonuses.
        rune->SecondaryBonuses = {{RuneStat::Health, 10, 1}, {RuneStat::Attack, 2, 2}, {RuneStat::Piercing, 2, 1}, {RuneStat::Dodge, 2, 5}};
    }
}

TEST_F(RuneEngineTest, ABetterBonusTakesARune) {
    struct Case {
        int32_t Rank;
        Result Expected;
    };
    // From rank 1 the bonus rises to 2 and the call succeeds; from rank 2 it stays and the call
    // answers Fail. Either way the second rune is gone and the modification counts.
    for (auto [rank, expected] : {Case{1, Result::Success}, {2, Result::Fail}}) {
        // A new game for each case, because the second rune is used up by the call.
        TestGame game("veteran", [](auto& player) { player.Id = "p1"; });
        GiveRunes(game);
        auto rune = Find(game, first);
        rune->SecondaryBonuses[1].HiddenRank = rank;
        RewardData reward;
        EXPECT_EQ(Runes(game).TryUpgradeRuneBonus(first, second, 1, reward), expected);
        EXPECT_EQ(rune->SecondaryBonuses[1].HiddenRank, 2);
        EXPECT_EQ(rune->Modifications, 1);
        EXPECT_EQ(rune->RunningId(), 2);
        EXPECT_EQ(Find(game, second), nullptr);
        EXPECT_EQ(reward.RuneShards > 0, expected == Result::Fail); // then the other one was dismantled
        EXPECT_EQ(game.Requests.All.size(), 1u);
        ExpectRepeatable(game, [&](TestGame& server) {
            SetRuneRules(server);
            RewardData unseen;
            Runes(server).TryUpgradeRuneBonus(first, second, 1, unseen);
        });
    }
}

TEST_F(RuneEngineTest, BetterRunesImproveABonusMore) {
    auto& globals = *Game.Config().runeGlobals;
    // The list number is the difference plus 6: -5 leads to list 1, 0 to list 6 and 5 to list 11.
    // A difference of 6 has no list and falls back to the first.
    for (auto& [difference, list] : {std::pair(-5, &globals.BonusUpgradeChances1),
                                     {-4, &globals.BonusUpgradeChances2},
                                     {0, &globals.BonusUpgradeChances6},
                                     {5, &globals.BonusUpgradeChances11},
                                     {6, &globals.BonusUpgradeChances1}})
        EXPECT_EQ(&Runes(Game).GetRuneBonusUpgradeChances(difference), list) << difference;
}

TEST_F(RuneEngineTest, TuningChargesARuneUntilItSucceeds) {
    auto tune = [](TestGame& game) { return Runes(game).TryTuneRune(first, nullptr); };
    EXPECT_EQ(tune(Game), Result::Fail); // not in crafting
    EXPECT_THAT(Game.Requests.All, IsEmpty());
    Game.Player().AddRuneCraftingState(first);
    // The charge left after each attempt. It grows with every failure here and returns to 0 on
    // success, so the third and the fifth attempt succeed.
    for (int32_t charge : {10, 20, 0, 20, 0}) {
        EXPECT_EQ(tune(Game), charge == 0 ? Result::Success : Result::Fail);
        EXPECT_EQ(Game.Player().GetRuneCraftingState(first)->TuneCharge, charge);
        Repeat(tune);
    }
    // Two successes have taken the rune up from Normal.
    EXPECT_EQ(Find(Game, first)->Quality, RuneQuality::Superior);

    auto rank = [&] { return Find(Game, first)->SecondaryBonuses[3].HiddenRank; };
    // Unchanged since GiveRunes: bonus 3 started at rank 5, and the tunings have not pushed it
    // further.
    EXPECT_EQ(rank(), 5);
    Find(Game, first)->Quality = RuneQuality::Masterwork; // there is nothing better
    int32_t gems = Game.Player().Gems();
    EXPECT_EQ(tune(Game), Result::Fail);
    // Refused before payment, so the gems must be the same.
    EXPECT_EQ(Game.Player().Gems(), gems);
    Find(Game, first)->Quality = RuneQuality::Poor;
    Game.Player().UpdateRuneCraftingState(first, 10, 0);
    EXPECT_EQ(tune(Game), Result::Fail);

    Runes(Game).RuneFinish(first);
    EXPECT_EQ(Game.Player().GetRuneCraftingState(first), nullptr);
    Repeat([](TestGame& server) { Runes(server).RuneFinish(first); });
}

TEST_F(RuneEngineTest, TuningWaitsForGems) {
    auto& player = Game.Player();
    player.AddRuneCraftingState(first);
    // With no gems left the call answers Pending and not Fail: the callback stays silent and no
    // request goes out while a purchase might still settle the price.
    player.TryConsumeGems(player.Gems(), {});
    std::vector<Result> results;
    EXPECT_EQ(Runes(Game).TryTuneRune(first, [&](RuneId, Result result) { results.push_back(result); }), Result::Pending);
    EXPECT_THAT(results, IsEmpty());
    EXPECT_THAT(Game.Requests.All, IsEmpty());
    EXPECT_THAT(Game.Told(), ElementsAre("Shop.PurchaseFailed")); // this game has no store
}

TEST(RuneEngine, ExtraChanceOfACharge) {
    struct Case {
        int64_t Charge, Max;
        int32_t Chance;
    };
    // The chance is the charge in percent of the maximum, rounded down and capped: 50 of 300 is
    // 16.67 and gives 16, and 300 of 100 gives 100. A charge of 10'001 gives 0 and not the cap,
    // and a maximum of 0 gives 0 without dividing.
    for (auto [charge, max, chance] : {Case{0, 100, 0}, {50, 300, 16}, {300, 100, 100}, {10'001, 100, 0}, {5, 0, 0}, {5, 10'001, 0}})
        EXPECT_EQ(RuneEngine::RuneExtraChance(charge, max), chance) << charge << " of " << max;
}

TEST_F(RuneEngineTest, DismantlingGivesMaterials) {
    auto dismantle = [](TestGame& game, std::vector<RuneId> runes, RewardData& reward) {
        return Runes(game).TryDismantleRunes(runes, {.RequireConfirmation = false, .Reward = &reward});
    };
    RewardData reward;
    ASSERT_TRUE(dismantle(Game, {second}, reward));
    // The amounts are drawn: shards from 3 to 5. The symbols may come out as 0, as they do here.
    EXPECT_EQ(reward.RuneShards, 4);
    EXPECT_EQ(reward.RuneEssences.At(RuneEssence::Red), 2);
    EXPECT_EQ(reward.RuneEssences.At(RuneEssence::Blue), 2);
    EXPECT_EQ(reward.RuneSymbols.At(RuneSetStat::Attack), 0);
    EXPECT_EQ(Find(Game, second), nullptr);
    RewardData unseen;
    Repeat([&](TestGame& server) { dismantle(server, {second}, unseen); });
}

// One that is gone already costs nobody the others, and none is paid twice.
TEST_F(RuneEngineTest, SeveralRunesAreDismantledTogetherOrNotAtAll) {
    auto& runes = Runes(Game);
    EXPECT_FALSE(runes.TryDismantleRunes({first, RuneId("gone")}, {.RequireConfirmation = false}));
    EXPECT_NE(Find(Game, first), nullptr);
    EXPECT_THAT(Game.Requests.All, IsEmpty());
    // With the default options the call only asks. It returns true because the question was put,
    // and the runes stay until the player agrees.
    EXPECT_TRUE(runes.TryDismantleRunes({first, second, first}, {}));
    EXPECT_THAT(Game.Told(), ElementsAre("Rune.MultiDisenchant"));
    EXPECT_NE(Find(Game, first), nullptr);

    EXPECT_TRUE(runes.TryDismantleRunes({first, second, first}, {}));
    Game.Settle();
    Game.Last<InfoEvent>()->Calls.at(0)(); // the player agrees
    // The first rune was named twice but is sent once, so it can't be paid for twice.
    EXPECT_THAT(Game.Requests.Last<C2S_RuneDisenchant>().Runes, ElementsAre("rid0", "rid1"));
    Repeat([](TestGame& server) { Runes(server).TryDismantleRunes({first, second}, {.RequireConfirmation = false}); });
}

TEST_F(RuneEngineTest, AWornRuneIsTakenOffFirst) {
    ASSERT_TRUE(Game.Metagame().InventoryEngine->EquipRune(first, HeroId("h1")));
    Game.Told();
    RewardData reward;
    // A worn rune brings up the question even with RequireConfirmation off. The call still returns
    // true, so the reward's Valid tells whether anything has been given yet.
    EXPECT_TRUE(Runes(Game).TryDismantleRunes({first}, {.RequireConfirmation = false, .Reward = &reward}));
    EXPECT_FALSE(reward.Valid);
    EXPECT_NE(Find(Game, first), nullptr);
    Game.Settle();
    // Read just before the player agrees, so the rise below can come from the dismantling alone.
    int32_t gold = Game.Player().Gold();
    Game.Last<InfoEvent>()->Calls.at(0)();
    EXPECT_EQ(Find(Game, first), nullptr);
    EXPECT_GT(Game.Player().Gold(), gold);
}

TEST_F(RuneEngineTest, ResetsDrawBonusesAnew) {
    auto resetBonus = [](TestGame& game) { return Runes(game).TryResetRuneBonus(first, 1, nullptr); };
    auto reset = [](TestGame& game) { return Runes(game).TryResetRune(first, nullptr); };
    auto resetModifications = [](TestGame& game) { return Runes(game).TryResetRuneModifications(first, second); };
    auto rune = Find(Game, first);
    // A copy, since the rune's own list is changed in place by the resets.
    auto old = rune->SecondaryBonuses;
    EXPECT_EQ(resetBonus(Game), Result::Success);
    Repeat(resetBonus);
    EXPECT_NE(rune->SecondaryBonuses[1].Stat, old[1].Stat);
    EXPECT_EQ(rune->SecondaryBonuses[0], old[0]);
    EXPECT_EQ(rune->SecondaryBonuses[2], old[2]);
    EXPECT_EQ(rune->Modifications, 1);

    EXPECT_EQ(resetModifications(Game), Result::RequirementFail); // the other one isn't at its highest level
    // The rune that is given up must be at its highest level; that is all that stood in the way of
    // the call before.
    Find(Game, second)->Level = Rune::MaxLevel;
    int32_t runningId = rune->RunningId();
    EXPECT_EQ(resetModifications(Game), Result::Success);
    Repeat(resetModifications);
    EXPECT_EQ(rune->Modifications, 0);
    // Clearing the modifications leaves the running id as it is, unlike an upgrade of a bonus.
    EXPECT_EQ(rune->RunningId(), runningId);
    EXPECT_EQ(Find(Game, second), nullptr);

    EXPECT_EQ(reset(Game), Result::Success);
    Repeat(reset);
    // A full reset draws as many bonuses as a rune of this level should have, whatever number it
    // had before.
    EXPECT_EQ(int32_t(rune->SecondaryBonuses.size()), rune->SecondaryBonusCount(rune->Level));
}

TEST_F(RuneEngineTest, OnlyTheLastOfSeveralAnswersIsTold) {
    std::vector<int32_t> told;
    // The index is captured by value, because the loop variable is gone by the time an answer
    // arrives.
    for (int32_t i = 0; i < 2; i++) Runes(Game).TryResetRuneBonus(first, i, [&, i](Result) { told.push_back(i); });
    Game.Do(ResetRuneBonusResponse());
    // One answer is still open, so nobody is told yet. The second answer calls the later callback
    // alone, and the third finds nothing left to call.
    EXPECT_THAT(told, IsEmpty());
    Game.Do(ResetRuneBonusResponse());
    Game.Do(ResetRuneBonusResponse());
    EXPECT_THAT(told, ElementsAre(1));
}

TEST_F(RuneEngineTest, CraftedRunesWaitForTuning) {
    struct Case {
        RuneCraftType Type;
        int32_t Gold, Red, Green;
    };
    // Gold, red and green are what the craft should cost. Only Mid takes green essence, 5 of it,
    // and none of the three takes red.
    for (auto& [type, gold, red, green] :
         {Case{RuneCraftType::Low, 1000, 0, 0}, {RuneCraftType::Mid, 4000, 0, 5}, {RuneCraftType::High, 12'000, 0, 0}}) {
        SCOPED_TRACE(NameOf(type));
        auto& player = Game.Player();
        // Given anew in every round, since the High craft can't be paid without white essence, as
        // the refusal test shows.
        for (auto essence : {RuneEssence::White, RuneEssence::Black}) player.GiveRuneEssence(essence, 50, {});
        auto craft = [&](TestGame& game) { return Runes(game).TryCraftRune(type, RuneSetStat::Attack, nullptr); };
        int32_t goldBefore = player.Gold(), redBefore = player.RuneEssenceCount(RuneEssence::Red);
        int32_t greenBefore = player.RuneEssenceCount(RuneEssence::Green);
        EXPECT_TRUE(Runes(Game).CanCraftRune(type, RuneSetStat::Attack));
        EXPECT_TRUE(craft(Game));
        Repeat(craft);
        EXPECT_EQ(player.Gold(), goldBefore - gold);
        EXPECT_EQ(player.RuneEssenceCount(RuneEssence::Red), redBefore - red);
        EXPECT_EQ(player.RuneEssenceCount(RuneEssence::Green), greenBefore - green);
    }
    // The three crafts follow rid0 and rid1 and become rid2, rid3 and rid4, so this is the last of
    // them, waiting to be tuned.
    EXPECT_NE(Game.Player().GetRuneCraftingState(RuneId("rid4")), nullptr);

    std::vector<RuneId> told;
    Runes(Game).TryCraftRune(RuneCraftType::Low, RuneSetStat::Attack, [&](bool, RuneId rune) { told.push_back(rune); });
    CraftRuneResponse answer;
    answer.RuneId = RuneId("rid5");
    Game.Do(answer);
    // The same answer once more must not call the callback again; it was told of rid5 by the
    // first.
    Game.Do(answer);
    EXPECT_THAT(told, ElementsAre(answer.RuneId));
}

// Leaves exactly 7 gold, the second number in the NotEnoughGold messages below.
void SpendGold(TestGame& game) { game.Player().TryConsumeGold(game.Player().Gold() - 7, {}); }
// Ten modifications are the limit, so the next one has to be refused.
void Modified(TestGame& game) { GiveRunes(game), Find(game, first)->Modifications = 10; }
void InCrafting(TestGame& game) { GiveRunes(game), game.Player().AddRuneCraftingState(first); }
void Poor(TestGame& game) { GiveRunes(game), SpendGold(game); }

TEST(RuneEngine, SaysWhatIsMissing) {
    auto craft = [](RuneCraftType type, RuneSetStat set) {
        // Captured by value, because the returned function runs after craft and its parameters are
        // gone.
        return [=](TestGame& game) { EXPECT_FALSE(Runes(game).TryCraftRune(type, set, nullptr)); };
    };
    auto levelUp = [](TestGame& game) { EXPECT_FALSE(Runes(game).TryLevelUpRune(first)); };
    auto upgrade = [](TestGame& game) {
        RewardData reward;
        EXPECT_EQ(Runes(game).TryUpgradeRuneBonus(first, second, 0, reward), Result::RequirementFail);
    };
    auto resetBonus = [](TestGame& game) { EXPECT_EQ(Runes(game).TryResetRuneBonus(first, 0, nullptr), Result::RequirementFail); };
    auto reset = [](TestGame& game) { EXPECT_EQ(Runes(game).TryResetRune(first, nullptr), Result::RequirementFail); };
    auto resetModifications = [](TestGame& game) {
        EXPECT_EQ(Runes(game).TryResetRuneModifications(first, second), Result::RequirementFail);
    };
    auto withoutShards = [](TestGame& game) {
        GiveRunes(game);
        for (auto shard : {RuneShardType::Rune, RuneShardType::Soul})
            game.Player().TryConsumeShards(shard, game.Player().GetRuneShardCount(shard), {});
    };
    // The two stones pay for different things: Alchemical for redrawing one bonus, Spiritual for a
    // full reset.
    auto withoutStones = [](TestGame& game) {
        GiveRunes(game);
        for (auto stone : {RuneStone::Alchemical, RuneStone::Spiritual})
            game.Player().TryConsumeRuneStone(stone, game.Player().RuneStoneCount(stone), {});
    };
    // Each row has the messages expected, the preparation and the call. An empty list means that
    // the call is refused without a word, as for a rune in crafting, one at level 10, or two runes
    // of different rarity. In the last row GiveRunes alone is enough, because the second rune is
    // not at its highest level.
    ExpectRefused({
        {{"NotEnoughGold 1000 7"}, SpendGold, craft(RuneCraftType::Low, RuneSetStat::Attack)},
        {{"NotEnoughShards"}, withoutShards, craft(RuneCraftType::Low, RuneSetStat::Attack)},
        {{"NotEnoughRuneSymbols Leech"}, nullptr, craft(RuneCraftType::Low, RuneSetStat::Leech)},
        {{"NotEnoughRuneEssence White essence"}, nullptr, craft(RuneCraftType::High, RuneSetStat::Attack)},
        {{"NotEnoughGold 450 7"}, Poor, levelUp},
        {{"Rune_Upgrade_NotEnoughShards 6 Rune"}, withoutShards, levelUp},
        {{}, [](TestGame& game) { GiveRunes(game), Find(game, first)->Level = 10; }, levelUp},
        {{}, InCrafting, upgrade},
        {{"Rune.ModificationLimit"}, Modified, upgrade},
        {{"NotEnoughGold 3000 7"}, Poor, upgrade},
        {{}, [](TestGame& game) { GiveRunes(game), Find(game, second)->Rarity = RuneRarity::Epic; }, upgrade},
        {{}, InCrafting, resetBonus},
        {{"Rune.ModificationLimit"}, Modified, resetBonus},
        {{"NotEnoughGold 3000 7"}, Poor, resetBonus},
        {{"NotEnoughRuneStones Alchemical"}, withoutStones, resetBonus},
        {{}, InCrafting, reset},
        {{"NotEnoughGold 3000 7"}, Poor, reset},
        {{"NotEnoughRuneStones Spiritual"}, withoutStones, reset},
        {{}, InCrafting, resetModifications},
        {{"NotEnoughGold 3000 7"}, Poor, resetModifications},
        {{}, GiveRunes, resetModifications},
    });
}

}
