/*
 * Checks what a player receives when rewards are claimed: from a dungeon, a purchase, a chest, and
 * from heroes and timer chests handed over singly. The tests fill a reward object or a chest by
 * hand, pass it to a method of Own, and compare the lines gathered in Reports, whose order
 * matters, and the progress of the achievement families named with Follow. Reports.Take and
 * Progress hand over what has gathered since they were last read, so a step that is looked at
 * alone needs the older lines taken away first.
 */
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/log_lines.h"
#include "tests/support/player_fixture.h"

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Adds a hero kind with known stars and traits to the config and starts the player with empty
// balances, so that expected names and amounts do not depend on the fixture's data.
struct ClaimTest : PlayerFixture {
    const HeroDataId kind{"claimed"};
    HeroEngine& Heroes = *Game.Metagame().HeroEngine;

    ClaimTest() {
        // The right side of the assignment is evaluated first, so begin() still names a row that
        // was there before "claimed" is added. The copy keeps the fields that are not set below at
        // values the config already uses.
        auto& row = Config.heroes[kind] = Config.heroes.begin()->second;
        row.Id = kind;
        row.Stars = 5;
        row.Traits = Traits::Flying | Traits::Undead;
        row.IsSacrifice = false;
        auto& state = Own.MutableState();
        state.Gold = state.Honor = state.FreeGems = state.PaidGems = state.PvpPoints = state.MazePoints = state.LootTickets = 0;
        state.FreeSummons = state.FreeRareSummons = state.EvolveCurrency = state.PremiumEvolveCurrency = 0;
        state.Items.clear();
        state.RuneShards.clear();
        state.RuneEssences.clear();
        state.RuneSymbols.clear();
        state.HeroPieces.clear();
        state.PortalKeyStates.clear();
        state.SkillScrolls.clear();
    }
    std::shared_ptr<Rune> NewRune() {
        return std::make_shared<Rune>(Game.Metagame(), RuneRarity::Rare, RuneQuality::Good, RuneSetStat::Attack, RuneStat::Attack);
    }
    // Fills in hero, stars and element whatever the type is; the type decides which of them end up
    // in the report: "hero_pieces_claimed" for Hero, "hero_pieces_universal_5" for Universal,
    // "hero_pieces_random_5_light" for RandomElement. A static function cannot read kind, so the
    // id is written out and must stay the same as kind.
    static std::shared_ptr<const HeroPieceRewardData> Pieces(HeroPieceType type, int32_t count) {
        HeroPieceRewardData piece;
        piece.HeroDataId = HeroDataId("claimed");
        piece.Type = type;
        piece.Stars = 5;
        piece.Element = Elements::Light;
        piece.Count = count;
        return std::make_shared<HeroPieceRewardData>(piece);
    }
    // Lines about single heroes, runes and what they add up to say more than these tests look at.
    std::vector<std::string> Names() {
        // Keeps gains and losses and cuts off the new balance: "+6 hero_pieces = 6" becomes "+6
        // hero_pieces". A line without " = " stays whole, because find then returns npos.
        std::vector<std::string> names;
        for (auto& line : Reports.Take())
            if (line[0] == '+' || line[0] == '-') names.push_back(line.substr(0, line.find(" = ")));
        return names;
    }
};

TEST_F(ClaimTest, DungeonRewardsComeInTheirOrderAndSurviveALostHero) {
    for (auto* family : {"Collector", "CaptureTraitFlying", "CaptureTraitUndead", "CaptureTraitAll", "Capture5Star"}) Follow(family);
    auto captured = Heroes.CreateRewardHero(kind, 3);
    DungeonRewards rewards("dungeon");
    rewards.Gold = 10;
    rewards.PvPPoints = 1;
    rewards.MazePoints = 2;
    rewards.EvolveCurrency = 3;
    rewards.PremiumEvolveCurrency = 4;
    rewards.AddHero(Heroes.CreateHero(kind, 1), 0); // is no reward
    rewards.AddHero(captured, 1);
    rewards.AddItem(ItemDataId("potion"));
    rewards.AddItem(ItemDataId("potion"));
    rewards.AddRune(NewRune());
    rewards.AddHeroPieces(kind, 6);

    LogLines log;
    Own.ClaimDungeonRewards(rewards, econ);
    // The two evolve currencies report their gains as gems, hence "+3 gems" and "+4 gems". A hero,
    // a rune and hero pieces give two lines, one for the kind and one for the sum. The two potions
    // are not merged into one line.
    EXPECT_THAT(Names(), ElementsAre("+10 gold", "+1 pvp_points", "+2 maze_points", "+3 gems", "+4 gems", "+1 cards_claimed", "+1 cards",
                                     "+1 potions_potion", "+1 potions_potion", testing::StartsWith("+1 runes_attack_attack_"), "+1 runes",
                                     "+6 hero_pieces_claimed", "+6 hero_pieces"));
    // The hero flies and is undead, so both trait families move, but CaptureTraitAll counts the
    // hero once and not once per trait.
    EXPECT_THAT(Progress(),
                ElementsAre("Collector 2", "CaptureTraitFlying 1", "CaptureTraitUndead 1", "CaptureTraitAll 1", "Capture5Star 1"));
    EXPECT_EQ(Own.GetItemCount(ItemDataId("potion")), 2);
    // The hero that is no reward leaves an empty id in its place, so the list keeps its length and
    // the second hero its index. ASSERT stops here if the length is wrong, before the list is
    // indexed.
    ASSERT_EQ(rewards.Heroes().size(), 2u);
    EXPECT_TRUE(rewards.Heroes()[0].IsEmpty());
    EXPECT_TRUE(Own.HeroCollection().HasHero(rewards.Heroes()[1]));
}

TEST_F(ClaimTest, APurchaseGivesEverythingItNames) {
    ProductData product;
    product.Id = ProductId("bundle");
    product.PriceCredits = 1'000'000; // more than the player has: it is given all the same
    product.RewardCredits = 7;
    product.RewardEnergy = 500;
    product.RewardRareSummons = 1;
    // Only the last of the three can become a hero. The empty id and the unknown one are passed
    // over without a report and do not stop what follows.
    product.RewardHeroes = {HeroDataId(), HeroDataId("nobody"), kind};
    product.RewardScrolls.emplace_back("fire_1", 2);
    product.RewardRuneShards = 3;
    product.RewardSoulShards = 4;
    product.RewardRuneSymbols.emplace_back("symbol_attack", 5);
    product.RewardRuneEssences.emplace_back("essence_blue", 6);
    // Entries with a count of zero, here and among the items, must not show up in the reports.
    product.RewardPortalKeys = {{PortalKeyDataId("none"), 0}, {PortalKeyDataId("key"), 8}};
    product.RewardLootTickets = 9;
    product.RewardItems = {{ItemDataId("potion"), 10}, {ItemDataId("none"), 0}};
    product.RewardHeroPieces = {Pieces(HeroPieceType::Universal, 11)};
    // This is what doubles the gems of the first claim: 100 become 200, and the second claim gives
    // the plain 100. ClaimPurchase returns the gems it gave.
    product.HasOneTimeOffer = true;
    product.RewardGems = 100;
    product.Days = 30;

    EXPECT_EQ(Own.GetLastPurchaseAt(), -1);
    EXPECT_EQ(Own.ClaimPurchase("sku", product), 200) << "the first one counts double";
    EXPECT_THAT(Names(), ElementsAre("+7 gold", "+500 energy", "+1 free_rare_summons", "+1 cards_claimed", "+1 cards",
                                     "+2 scrolls_skill_fire", "+3 rune_shards_rune", "+4 rune_shards_soul", "+5 rune_symbols_attack",
                                     "+6 rune_essences_blue", "+8 portal_keys_key", "+9 loot_tickets", "+10 potions_potion",
                                     "+11 hero_pieces_universal_5", "+11 hero_pieces", "+200 gems (200 paid)"));
    // The reports carry the name under which the purchase was made, while the purchase count, the
    // last purchase and the subscription below go by the id of the product.
    EXPECT_EQ(Reports.LastEcon.Target, "sku");
    EXPECT_EQ(Own.ClaimPurchase("sku", product), 100);
    EXPECT_EQ(Own.GetPurchaseCount("bundle"), 2);
    EXPECT_EQ(Own.GetLastPurchase(), "bundle");
    EXPECT_EQ(Own.GetLastPurchaseAt(), Game.Clock.Now);
    EXPECT_TRUE(Own.HasActiveSubscription("bundle"));
}

TEST_F(ClaimTest, ChestContentComesInItsOrder) {
    Chest chest(77, Config.chests.At(KindOfChest(ChestUnlockType::Free)));
    chest.Gold = 1;
    chest.Honor = 2;
    chest.Gems = 3;
    chest.PvPPoints = 4;
    chest.LootTickets = 5;
    chest.HonorSummons = 6;
    chest.RareSummons = 7;
    chest.Items = {ItemDataId("potion")};
    chest.Runes = {NewRune()};
    chest.RuneShards = {{RuneShardType::Soul, 8}};
    chest.Essences = {{RuneEssence::Black, 9}};
    chest.Scrolls = {{ScrollType::Skill, Elements::Dark}};
    chest.HeroPieces = {Pieces(HeroPieceType::Hero, 10), Pieces(HeroPieceType::Random, 11), Pieces(HeroPieceType::RandomElement, 12)};
    chest.Heroes = {Heroes.CreateHero(kind, 1), Heroes.CreateRewardHero(kind, 1)}; // the first is no reward
    LogLines log;
    Own.ClaimChestRewards(chest, "open", "kind");
    // The order is that of the claim and not that of the assignments above: pvp points come before
    // gems, the summons after the scrolls, and loot tickets, set fifth, come last. Each entry of
    // HeroPieces has its own line, followed by one for the sum of pieces.
    EXPECT_THAT(Names(), ElementsAre("+1 gold", "+2 honor", "+4 pvp_points", "+3 gems", "+1 potions_potion",
                                     testing::StartsWith("+1 runes_attack"), "+1 runes", "+8 rune_shards_soul", "+9 rune_essences_black",
                                     "+1 scrolls_skill_dark", "+6 free_summons", "+7 free_rare_summons", "+10 hero_pieces_claimed",
                                     "+10 hero_pieces", "+11 hero_pieces_random_5", "+11 hero_pieces", "+12 hero_pieces_random_5_light",
                                     "+12 hero_pieces", "+1 cards_claimed", "+1 cards", "+5 loot_tickets"));
    EXPECT_EQ(Reports.LastEcon.Source, TrackingSource::hub);
}

TEST_F(ClaimTest, AHeroThatMayNotJoinStaysOutside) {
    auto hero = Heroes.CreateHero(kind, 1);
    Heroes.GetHero(hero).CanBeCollected = false;
    LogLines log;
    // The refusal has to come before anything is written: false is returned, one line is logged,
    // and neither the collection nor the reports change.
    EXPECT_FALSE(Own.CollectHero(Heroes.GetHero(hero), HeroSource::Shop, econ));
    EXPECT_THAT(log, ElementsAre(Format("Tried to collect hero which can't be collected {0}", hero)));
    EXPECT_FALSE(Own.HeroCollection().HasHero(hero));
    EXPECT_THAT(Reports.Take(), IsEmpty());
}

// Runs as soon as the inventory rules can fill a chest (InventoryEngine::GenerateChestContent).
TEST_F(ClaimTest, EachKindOfChestIsPaidInItsWay) {
    auto& state = Own.MutableState();
    auto& inventory = *Game.Metagame().InventoryEngine;
    // Creates a chest of the given kind, opens it and returns the lines of the opening alone. A
    // timer chest has to lie in a slot first, which makes a report of its own; the Take before
    // OpenChest drops it, so that index 0 is the first line of the opening.
    auto open = [&](ChestUnlockType type, bool expedited) {
        auto chest = inventory.CreateChest(Own.IncrementAndGetRunningChestId(), KindOfChest(type));
        if (type == ChestUnlockType::Timer) Own.GiveTimerChest(chest, ChestSource::Dungeon, econ);
        Reports.Take();
        Own.OpenChest(inventory.GetChest(chest), expedited);
        return Reports.Take();
    };
    // Empty slots hold an empty ChestId, so this counts the slots in use before any chest is
    // opened. With one chest held, giving another makes two and opening it leaves one, which is
    // the "-1 chests = 1" expected below.
    int32_t keys = Config.globals->GrandChestKeyRequirement,
            held = Own.TimerChests().size() - std::ranges::count(Own.TimerChests(), ChestId());
    // With full slots the timer chest would be lost on the way and there would be nothing to take
    // out again.
    ASSERT_TRUE(Own.HasFreeTimerChestSlot());
    state.GrandChestKeyCount = keys;
    state.StarChestsClaimedCount = 1;
    Follow("OpenChest");
    // The player has just as many keys as one grand chest costs, so the balance in the report is
    // 0.
    EXPECT_EQ(open(ChestUnlockType::Key, false)[0], Format("-{0} grand_chest_keys = 0", keys));
    EXPECT_EQ(Reports.LastEcon.Action, "chest_open");
    EXPECT_EQ(open(ChestUnlockType::Timer, true)[0], Format("-1 chests = {0}", held));
    EXPECT_EQ(Reports.LastEcon.Action, "chest_open_now");
    EXPECT_EQ(open(ChestUnlockType::Star, false)[0], "open_gacha chest_star");
    EXPECT_EQ(state.StarChestsClaimedCount, 2);
    EXPECT_THAT(Progress(), ElementsAre("OpenChest 1", "OpenChest 1", "OpenChest 1"));
}

TEST_F(ClaimTest, TimerChestsFillTheirSlotsAndUnlockOneByOne) {
    Follow("GainChest");
    Follow("GainChestPvP");
    auto& inventory = *Game.Metagame().InventoryEngine;
    // The list has one place per slot, used or not, so its size is the number of slots and also
    // the balance reported once they are full.
    int32_t slots = int32_t(Own.TimerChests().size());
    std::vector<ChestId> chests;
    while (Own.HasFreeTimerChestSlot()) {
        chests.push_back(inventory.CreateChest(Own.IncrementAndGetRunningChestId(), KindOfChest(ChestUnlockType::Timer)));
        Own.GiveTimerChest(chests.back(), ChestSource::PvP, econ);
    }
    ASSERT_GE(chests.size(), 2u);
    EXPECT_EQ(Reports.Take().back(), Format("+1 chests = {0}", slots));
    // A chest won in PvP counts for GainChest and for GainChestPvP, which makes two entries per
    // chest.
    EXPECT_EQ(Progress().size(), 2 * chests.size());
    // With no free slot the gain is still reported, with the balance unchanged at the number of
    // slots, but no achievement moves.
    Own.GiveTimerChest(ChestId("chest999"), ChestSource::PvP, econ); // lost
    EXPECT_THAT(Reports.Take(), ElementsAre(Format("+1 chests = {0}", slots)));
    EXPECT_THAT(Progress(), IsEmpty());

    auto product = std::make_shared<ProductData>();
    product->Id = ProductId("timer");
    product->RewardChestTimer = true;
    // UpdateSubscription gets only the id, so the extra unlock can be found only if the config
    // knows the product.
    Config.AddProduct(product);
    inventory.GetChest(chests[0]).BeginUnlock();
    // IsChestUnlocking tells whether the limit of MaxChestUnlocks is reached, not whether some
    // chest is running: the same chest gives true with a limit of 1 and false once the
    // subscription raises it to 2.
    EXPECT_TRUE(Own.IsChestUnlocking());
    Own.UpdateSubscription(product->Id, Game.Clock.Now, 2);
    EXPECT_FALSE(Own.IsChestUnlocking()) << "a second one may start";
    // Pass takes seconds. Two days are 172'800 of them: the second unlock is still there after
    // 172'799 and gone with the next one.
    Game.Clock.Pass(2 * 86'400 - 1);
    EXPECT_EQ(Own.MaxChestUnlocks(), 2);
    Game.Clock.Pass(1);
    EXPECT_EQ(Own.MaxChestUnlocks(), 1);
}

}
