/*
 * Plays the inventory rules on a test game: items, crafting, runes and chests. Tests call the
 * engine directly, then check the player's state, the requests it queued and the events that come
 * out once the game settles. Many successful operations are also handed to ExpectRepeatable as a
 * lambda that performs the same call on a second game. Server answers are fed in through Game.Do,
 * so a test decides when, and for which chest, an answer arrives.
 */
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/records.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

// Inventory and Own are references into Game, so Game has to stay declared above them: members are
// initialised in that order. GoogleTest builds a new fixture for each test, so gold, items and
// chests don't carry over.
struct InventoryTest : testing::Test {
    TestGame Game;
    InventoryEngine& Inventory = *Game.Metagame().InventoryEngine;
    Player& Own = Game.Player();
    const ItemDataId potion{"HealLarge"}, draught{"HealSmall"}, flask{"EnergySmall"};

    // Gives the notification id of the last InfoEvent that comes out while settling, or an empty
    // string if there is none. Earlier events are thrown away first, so an old refusal can't pass
    // for a new one. A later Game.Last sees nothing from before this call.
    std::string Refusal() {
        Game.Events.clear();
        Game.Settle();
        auto info = Game.Last<InfoEvent>();
        return info ? info->NotificationId.StringValue() : "";
    }
    ChestId GiveTimerChest(const std::string& kind = "BattleCommon") {
        auto chest = Inventory.CreateChest(Own.IncrementAndGetRunningChestId(), ChestDataId(kind));
        Own.GiveTimerChest(chest, ChestSource::Dungeon, {});
        return chest;
    }
};

// --- items ---

TEST_F(InventoryTest, SlotsTakeAsManyAsAStackHolds) {
    EXPECT_TRUE(Inventory.EquipItem(flask, 0, 2));
    EXPECT_EQ(Own.EquippedItems()[2], flask);
    EXPECT_EQ(Own.GetEquippedItemCount(flask), 3);
    ExpectRepeatable(Game, [&](TestGame& server) { server.Metagame().InventoryEngine->EquipItem(flask, 0, 2); });
    EXPECT_FALSE(Inventory.EquipItem(flask, 1, 1));                         // the stack is full
    // The return value is the slot that was emptied, here 2, and -1 once the item is no longer
    // equipped.
    EXPECT_EQ(Inventory.UnequipItem(flask, 0), 2);
    EXPECT_EQ(Inventory.UnequipItem(flask, 0), -1);
    EXPECT_EQ(Own.GetEquippedItemCount(flask), 0);
}

TEST_F(InventoryTest, EmptySlotsAreFilledWithWhatThereIsMostOf) {
    Game.Metagame().DungeonEngine->InitProgression();
    Own.GiveItem(draught, 20, {});
    // These 99 outnumber the 20 draughts, yet they must not get a slot: an id the game has no data
    // for is passed over, however many there are.
    Own.GiveItem(ItemDataId("of a later game"), 99, {});
    Inventory.AutoEquipItems();
    EXPECT_THAT(Own.EquippedItems(), ElementsAre(potion, draught, flask));
    // Filling slots also reports the two newly placed items as viewed. The potion isn't among
    // them, and one item stays unviewed until MarkInventoryViewed.
    EXPECT_THAT(Game.Requests.Last<Pb::Messages::C2S_ItemsViewed>().ItemIds, ElementsAre("HealSmall", "EnergySmall"));
    EXPECT_EQ(Inventory.GetUnviewedItemCount(), 1);
    Inventory.MarkInventoryViewed();
    ExpectRepeatable(Game, [](TestGame& server) { server.Metagame().InventoryEngine->MarkInventoryViewed(); });
    EXPECT_EQ(Inventory.GetUnviewedItemCount(), 0);
}

// Nothing is spent by a refused operation, and nothing sent.
TEST_F(InventoryTest, CraftingSaysWhatIsMissing) {
    // Takes all gold away, so that a refusal afterwards is down to gold and not to materials.
    auto poor = [&] { Own.TryConsumeGold(Own.Gold(), {}); };
    Game.Config().scrolls.Erase(ScrollType::Skill);
    // Both calls run, since || goes on to the right side after a false. A missing recipe is
    // refused silently, unlike missing materials or gold.
    EXPECT_FALSE(Inventory.TryCraftItem(draught) || Inventory.TryCraftScroll(ScrollType::Skill, Elements::Fire));           // no recipe
    EXPECT_EQ(Refusal(), "");
    EXPECT_FALSE(Inventory.TryCraftItem(potion));
    EXPECT_EQ(Refusal(), "Tinkerer.Items.NotEnoughMaterials");
    // Materials come before gold in this test: with gold but too few draughts the materials are
    // named, and with the draughts there and the gold gone, the gold is.
    Own.GiveItem(draught, 4, {});
    int32_t gold = Own.Gold();
    poor();
    EXPECT_FALSE(Inventory.TryCraftItem(potion));
    EXPECT_EQ(Refusal(), "NotEnoughGold");
    EXPECT_FALSE(Inventory.TryCraftScroll(ScrollType::Royal, Elements::Fire));
    EXPECT_EQ(Refusal(), "NotEnoughGold");
    // Covers the five refused attempts above, so it has to stand before the first craft that
    // succeeds.
    EXPECT_TRUE(Game.Requests.All.empty());

    Own.GiveGold(gold, {});
    EXPECT_TRUE(Inventory.TryCraftItem(potion));
    // Shows as well that the refusals took no draughts: had one of them done so, fewer than this 1
    // would be left.
    EXPECT_EQ(Own.GetItemCount(draught), 1);
    EXPECT_EQ(Own.GetItemCount(potion), 11);
    ExpectRepeatable(Game, [&](TestGame& server) { server.Metagame().InventoryEngine->TryCraftItem(potion); });
    EXPECT_TRUE(Inventory.TryCraftScroll(ScrollType::Royal, Elements::Dark));
    auto request = Game.Requests.Last<Pb::Messages::C2S_CraftScroll>();
    EXPECT_EQ(request.Type, Pb::Messages::C2S_CraftScroll::ScrollType::Royal);
    EXPECT_EQ(request.ElementIndex, 4);
    ExpectRepeatable(Game, [](TestGame& server) { server.Metagame().InventoryEngine->TryCraftScroll(ScrollType::Royal, Elements::Dark); });
}

// --- runes ---

TEST_F(InventoryTest, ARuneInTheWayIsTakenOutFirst) {
    HeroId hero("h1");
    // Both runes are put into slot 2 by hand, so that they are bound to collide on the same hero.
    auto add = [&](int32_t slot) {
        auto rune = std::make_shared<Rune>(Game.Metagame(), RuneRarity::Common, RuneQuality::Normal, RuneSetStat::Health);
        Own.GiveRune(rune, {});
        rune->Slot = slot;
        return rune;
    };
    auto first = add(2), second = add(2);
    EXPECT_TRUE(Inventory.EquipRune(first->Id(), hero));
    ExpectRepeatable(Game, [&](TestGame& server) { server.Metagame().InventoryEngine->EquipRune(first->Id(), hero); });
    // A rune that one hero wears can't be put on another. Ids that no longer exist, of a rune or a
    // hero, give false and don't throw.
    EXPECT_FALSE(Inventory.EquipRune(first->Id(), HeroId("h2")));
    EXPECT_FALSE(Inventory.EquipRune(RuneId("sold meanwhile"), hero));
    EXPECT_FALSE(Inventory.UnequipRune(RuneId("sold meanwhile"), hero, true, false));
    EXPECT_FALSE(Inventory.EquipRune(second->Id(), HeroId("sold meanwhile")));
    EXPECT_FALSE(Inventory.EquipRune(second->Id(), hero));
    EXPECT_EQ(Refusal(), "Rune_ReplaceExistingWarning");

    int32_t gold = Own.Gold();
    // Refusal has just settled the warning, so it is the last InfoEvent. Its first call carries
    // out the swap: the old rune comes out, gold is paid and the second one goes in.
    Game.Last<InfoEvent>()->Calls.at(0)();                                  // the player agrees
    EXPECT_EQ(Game.Metagame().HeroEngine->GetHero(hero).GetRuneInSlot(2), second);
    EXPECT_FALSE(first->IsEquipped());
    EXPECT_LT(Own.Gold(), gold);
    Own.TryConsumeGold(Own.Gold(), {});
    EXPECT_FALSE(Inventory.UnequipRune(second->Id(), hero, true, false));
    EXPECT_EQ(Refusal(), "NotEnoughGold");
    // With false as third argument the same removal succeeds without any gold, where true was
    // refused a moment ago.
    EXPECT_TRUE(Inventory.UnequipRune(second->Id(), hero, false, false));
}

// --- chests ---

// Worked out apart from the program.
TEST_F(InventoryTest, AChestHoldsWhatItsNumberSays) {
    // Player id, chest number 12 and the tables below are all fixed, because the expected contents
    // are exact figures. A change to these inputs or to the way contents are drawn can call for
    // working them out again.
    TestGame other("veteran", [](auto& state) { state.Id = "p1"; });
    ChestPoolData items, shards;
    items.Id = ChestPoolDataId("items");
    items.ItemChance = 100;
    items.Items = {potion};
    shards.Id = ChestPoolDataId("shards");
    shards.ItemChance = 50;
    shards.Items = {potion};
    shards.RuneShardChance = 40;
    shards.RuneShardRange = {5, 10};
    other.Config().chestPools.Set(items.Id, items);
    other.Config().chestPools.Set(shards.Id, shards);
    ChestData kind;
    kind.Id = ChestDataId("kind");
    kind.CommonChances = {80, 50};
    kind.CommonPoolChances = {60, 30};
    kind.CommonPools = {items.Id, shards.Id};
    kind.GoldChance = 100;
    kind.GoldMin = 100;
    kind.GoldMax = 200;
    Chest chest(12, kind, {}, {}, other.Clock);
    other.Metagame().InventoryEngine->GenerateChestContent(chest);
    // The 7 lies within the shard range of 5 to 10, and the 177 below between GoldMin 100 and
    // GoldMax 200.
    EXPECT_THAT(chest.RuneShards, ElementsAre(std::pair(RuneShardType::Rune, 7)));
    EXPECT_EQ(chest.Gold, 177);
    EXPECT_TRUE(chest.Items.empty());
}

TEST_F(InventoryTest, ATimerChestUnlocksOpensAndShowsWhenTheServerAnswers) {
    auto chest = GiveTimerChest(), second = GiveTimerChest();
    int32_t returned = 0;
    // Counts the callbacks, which shows when an opening is over: at once if it only starts the
    // unlocking, but after the matching answer if the chest is paid for with gems.
    auto open = [&](const ChestId& id) { Inventory.OpenTimerChest(id, ScreenType::MainMenuNavigation, 2, [&] { returned++; }); };
    open(chest);
    EXPECT_EQ(Inventory.GetChest(chest).ChestStatus(), ChestStatus::Unlocking);
    EXPECT_EQ(returned, 1);
    EXPECT_EQ(Inventory.GetChestOpenCost(second), 1);                       // a part of an hour

    int32_t gems = Own.Gems();
    open(second);                                                           // one after the other, or for gems
    EXPECT_EQ(Own.Gems(), gems - 1);
    // The repeat passes another screen, another number and no callback, as these belong to the
    // display and not to the purchase.
    ExpectRepeatable(Game, [&](TestGame& server) { server.Metagame().InventoryEngine->OpenTimerChest(second, ScreenType::None, 0, {}); });
    EXPECT_EQ(returned, 1);                                                 // not before the answer
    Game.Settle();
    // Clears what has come out so far, so that the OpenTimerChestEvent found at the end stems from
    // the answer.
    Game.Events.clear();

    Inventory.OpenFreeChest({});                                            // does not take the other's place
    Inventory.OpenTimerChest(chest, ScreenType::MainMenuNavigation, 2, {});                  // would: it has to wait
    EXPECT_EQ(Own.Gems(), gems - 1);
    OpenTimerChestResponse answer;
    answer.ChestId = chest;                                                 // for another chest: nobody waits for it
    Game.Do(answer);
    EXPECT_EQ(returned, 1);
    answer.ChestId = second;
    Game.Do(answer);
    EXPECT_EQ(returned, 2);
    EXPECT_EQ(Game.Last<OpenTimerChestEvent>()->ChestId, second);

    // The clock has to move before the routine runs. Afterwards the chest costs nothing to open.
    Game.Clock.Pass(3600);
    Game.Run(Inventory.UnlockChestRoutine(chest));
    ExpectRepeatable(Game, [&](TestGame& server) { server.Run(server.Metagame().InventoryEngine->UnlockChestRoutine(chest)); });
    EXPECT_EQ(Inventory.GetChestOpenCost(chest), 0);
}

TEST_F(InventoryTest, EveryKindOpensWithWhateverIsInIt) {
    for (auto& [kind, data] : Game.Config().chests)
        for (int number = 0; number < 200; number++) {
            // Each chest takes a new running number, so the 200 rounds per kind try different
            // contents and not the same chest again.
            auto& chest = Inventory.GetChest(Inventory.CreateChest(Own.IncrementAndGetRunningChestId(), kind));
            Inventory.GenerateChestContent(chest);
            ASSERT_NO_THROW(Own.ClaimChestRewards(chest, "", "")) << kind.StringValue();
            for (auto& piece : chest.HeroPieces) ASSERT_NE(piece->Type, HeroPieceType::Hero) << piece->HeroDataId.StringValue();
        }
}

TEST_F(InventoryTest, AChestOfAnUnknownKindWaitsForItsGame) {
    // Four chests of a known kind fill the slots, and a fifth has a kind the game doesn't know. It
    // can't be shown, but it must still be in the state that is sent back, or the player would
    // lose it.
    TestGame game("veteran", [](auto& state) {
        for (int32_t id : {901, 902, 903, 904})                             // no slot is free
            AddRecord(state.TimerChests, &Pb::Game::ChestState::DataId, std::string("BattleCommon")).ChestId = id;
        AddRecord(state.TimerChests, &Pb::Game::ChestState::DataId, std::string("from tomorrow"));
    });
    game.Player().StateBefore();
    // Serves only to get a request out; the state it carries is what the test reads.
    game.Metagame().InventoryEngine->MarkInventoryViewed();
    auto chests = Pb::Read<Pb::Game::PlayerState>(game.Requests.All.at(0).StateAfter.Get()).TimerChests;
    ASSERT_FALSE(chests.empty());
    EXPECT_EQ(chests.back()->DataId, "from tomorrow");
}

TEST_F(InventoryTest, OtherChestsOpenForWhatTheyCost) {
    // Runs the operation on this game first and then passes the same one on to be repeated, so it
    // must work on the game it is given and not on the fixture.
    auto repeat = [&](auto operation) {
        operation(Game);
        ExpectRepeatable(Game, operation);
    };
    Own.GiveFreeChest(1);
    repeat([](TestGame& game) { game.Metagame().InventoryEngine->OpenFreeChest({}); });
    repeat([](TestGame& game) { game.Metagame().InventoryEngine->OpenGrandChest({}); });
    EXPECT_EQ(Own.GrandChestKeyCount(), 2);
    // The 2 keys left are too few for another chest. Notification and OpenGrandChestEvent both
    // come out in the one settle inside Refusal, which is why the event can still be read after
    // it.
    Inventory.OpenGrandChest({});
    EXPECT_EQ(Refusal(), "Chest.NotEnoughKeys");
    EXPECT_EQ(Game.Last<OpenGrandChestEvent>()->ReasonId, "Chest.NotEnoughKeys");

    // Points grand and star chests at an unknown kind while keys and stars suffice: the keys equal
    // the requirement and the stars needed are 0. Only the kind stands in the way, and no key may
    // be spent on it.
    for (auto& [level, data] : Game.Config().playerLevelProgression) data.GrandChestId = ChestDataId("of tomorrow");
    Game.Config().globals->StarChestIds = {ChestDataId("of tomorrow")};
    Game.Config().globals->StarChestRequirements = {0};
    int32_t keys = Own.MutableState().GrandChestKeyCount = Game.Config().globals->GrandChestKeyRequirement;
    EXPECT_NO_THROW(Inventory.OpenGrandChest({}));
    EXPECT_EQ(Own.GrandChestKeyCount(), keys);
    EXPECT_FALSE(Inventory.TryOpenStarChest());
    EXPECT_EQ(Refusal(), "") << "neither keys nor stars are missing";
}

TEST_F(InventoryTest, AnAdvertAddsToAChest) {
    auto& chest = Inventory.GetChest(GiveTimerChest());
    Own.OpenChest(chest, false);
    // Read after the chest is opened, so the difference below is the extra gold alone. BoostChest
    // pays it out itself; no separate claim follows.
    int32_t gold = Own.Gold();
    auto extra = Inventory.BoostChest(chest);
    EXPECT_EQ(extra->Gold, chest.Gold / 2);
    EXPECT_EQ(Own.Gold(), gold + extra->Gold);
    EXPECT_EQ(extra->ContentCount(), 2);                                    // gold and a card
}

// No grand chest is being opened here, so the answer finds nobody waiting. It has to be ignored
// and must not make the game quit.
TEST_F(InventoryTest, AnAnswerThatComesTwiceEndsNothing) {
    Game.Do(OpenGrandChestResponse());
    EXPECT_EQ(Game.Callbacks.Quits, 0);
}
