/*
 * Plays the chest screens by touches and compares what they show with what the engine holds. A
 * test first calls Begin, directly or through OpenReadyOne, and then gets a chest open by a touch
 * in the menu or by an event of its own making in OpenWith. SeeAll taps through the finds to the
 * summary, from which the tests claim, sell or leave. Two tests look at the reward widgets alone,
 * without a chest. The waits between touches belong to what is checked, as many rules here are
 * about touches that come too early or twice.
 */
#include "client/screens/chests/chest_finds.h"
#include "client/screens/chests/chest_opening.h"
#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/map/dungeon_reward.h"
#include "client/screens/menu/menu_queue.h"
#include "client/shell/advert_service.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

namespace {

struct Chests : PlayedBattle {
    Chests() : PlayedBattle("champion") {}
    // testing::Test declares TestBody pure virtual, so the empty body lets the fixture be made by
    // itself as well. TEST_F overrides it again in the class of each test.
    void TestBody() override {}
    InventoryEngine& Rules() { return *Game.Metagame().InventoryEngine; }
    // Half a second lets the screen react before the next check. Tests that look at the very
    // moment of a touch call Stage.Tap instead.
    void Tap(const std::string& name) {
        Stage.Tap(name);
        Stage.Run(0.5);
    }
    // Opens a chest with just these heroes and runes and 120 gold. The event carries no more than
    // the chest's id, so the chest is filled in the engine first and the hub is told afterwards;
    // the other way round the screen would start with an empty one.
    void OpenWith(std::vector<HeroId> heroes, std::vector<std::shared_ptr<Rune>> runes) {
        auto event = std::make_shared<OpenRewardChestEvent>();
        event->Success = true;
        event->ChestId = Rules().CreateChest(900, ChestDataId("Free"));
        // This has to stay a reference: finds put into a copy would not be in the chest that the
        // event names.
        auto& chest = Rules().GetChest(event->ChestId);
        chest.Gold = 120;
        chest.Heroes = std::move(heroes);
        chest.Runes = std::move(runes);
        Hub->Handle(*event);
        Stage.Run(1);
    }
    // Returns while the offer is still on the screen, so the caller decides whether to take it. A
    // failed ASSERT leaves just this method and not the test, which is why callers wrap it in
    // ASSERT_NO_FATAL_FAILURE.
    void OpenReadyOne() {                                                   // until more of it is offered
        Begin();
        Stage.Run(0.5);
        auto chests = Game.Player().TimerChests();
        // Empty slots are sorted out before the engine is asked for their chest. The result is
        // dereferenced unchecked, so the "champion" state must hold an unlocked chest.
        auto ready = *std::ranges::find_if(chests, [&](auto& id) { return !id.IsEmpty() && Rules().GetChest(id).ChestStatus() == ChestStatus::Unlocked; });
        // The engine counts slots from 0 and the scene from 1: index 0 is TimerChestSlot01.
        Stage.Tap(Format("TimerChestSlot0{0}", Rules().GetTimerChestIndex(ready) + 1));
        ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("ChestOpening/EnchantButton"); }));
    }
    bool IsOpening() { return Hub->ScreenHandler->CurrentScreen() == ScreenType::ChestOpening; }
    void SeeAll() {                                                         // a touch for the chest, and one for each find
        // The first character of the label is a sign before the number and is cut off. The number
        // is read once, before the touches, because it falls with each find that comes out. With 4
        // finds the loop makes five touches.
        int finds = std::stoi(Stage.TextOf("ItemsLeft").substr(1));
        for (int touches = 0; touches <= finds; touches++) Tap("ChestOpening/Background");
        ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("Summary/ClaimButton"); }));
    }
};

}

// Covers both reasons for a touch without effect: there is no free chest, or there is one of a
// kind that can't be opened.
TEST_F(Chests, WithoutAFreeOneNothingOpens) {
    Begin();
    // Spends whatever the saved game has; the call returns false once nothing is left.
    while (Game.Player().TryConsumeFreeChest()) {}
    Tap("FreeChestArea");
    EXPECT_EQ(Hub->NotificationHandler->ActiveCount(), 0u);
    EXPECT_FALSE(IsOpening());

    Game.Player().GiveFreeChest(1);
    // One chest serves both passes. The touch under "of tomorrow" must not use it up, which the
    // count at the start of the second pass proves, and the touch under "Free" then opens it.
    for (auto* kind : {"of tomorrow", "Free"}) {
        // The kind is set for each level, so the test does not depend on the level of this player.
        for (auto& [level, data] : Game.Configs().playerLevelProgression) data.FreeChestId = ChestDataId(kind);
        EXPECT_EQ(Game.Player().FreeChestCount(), 1);
        Tap("FreeChestArea");
    }
    EXPECT_TRUE(Stage.RunUntil([&] { return IsOpening(); })) << "it has waited until somebody knew it";
}

// Follows a free chest from the menu and back, with a dialog sent in the middle that belongs to
// the menu. It must stay silent until the menu is shown again, and run then.
TEST_F(Chests, AFreeOneShowsItsFindsAndLeadsBack) {
    Begin();
    Stage.Run(0.5);
    Stage.Tap("FreeChestArea");
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOpening(); }));
    Stage.Run(1);
    NotificationData news{"News", "News", NotificationPosition::Middle, NotificationType::Ok, {}};
    news.ScreenType = ScreenType::MainMenuNavigation;
    // Together with the screen type this ties the dialog to one tab of the main menu, so it is not
    // due while the chest is open.
    news.ScreenTabs = {2};
    auto dialog = Hub->NotificationHandler->Send(std::move(news));
    auto inside = [this] { return std::stoi(Stage.TextOf("ItemsLeft").substr(1)); };
    int finds = inside();
    // The first pair of touches opens the chest and brings out one find, the second pair brings
    // two more. If 5 were inside, the label goes to 4 and then to 2.
    for (int seen : {1, 3}) {                                               // a double click on the chest, and then he is in a hurry
        Stage.TapTwice("ChestOpening/Background", 0.3);
        EXPECT_EQ(inside(), finds - seen);
        Stage.Run(0.3);
    }
    SeeAll();
    EXPECT_FALSE(dialog->IsRunning());
    Tap("Summary/ClaimButton");
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::MainMenuNavigation);
    EXPECT_TRUE(dialog->IsRunning());                                       // it has waited for the chest
    EXPECT_TRUE(Meta().ChestOpening->Begin());                              // nothing is left under way
    // Taking the log at the end makes the test fail on whatever was logged along the way.
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

// The flag is set at the routine's first step and not when it is made, so it tells when the menu's
// queue has reached the news. The routine keeps a reference, so the flag must outlive it.
static Routine Tell(bool& isTold) {
    isTold = true;
    co_yield Nothing;
}

// After a dungeon the won chest flies to its slot. Until it has landed, the slot takes no touch
// and the queued news has to wait.
TEST_F(Chests, AWonOneIsOutOfReachUntilItHasLanded) {
    Begin();
    bool isTold = false;
    auto run = std::make_shared<NormalDungeonFinishedEvent>();
    run->DungeonId = DungeonId("dung3");
    // The chest in front is the one in the first slot, and TimerChestSlot01 is what the touches
    // below rely on.
    run->RewardChest = Game.Player().TimerChests().front();
    run->DungeonRewards = std::make_shared<DungeonRewards>();
    Meta().DungeonReward->ShowDungeonRewards(run);
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }));
    Stage.Tap("DungeonReward/HomeButton");
    Meta().MenuQueue->Add(MainMenuPage::Any, "News", Tell(isTold));
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::MainMenuNavigation; }));
    // Half a second after the menu has come the chest is still in the air, and one second more is
    // enough for it to land. Both checks depend on this timing, so a longer flight needs longer
    // waits here.
    Stage.Run(0.5);
    EXPECT_FALSE(CanTap("TimerChestSlot01"));
    EXPECT_FALSE(isTold) << "it would fly over the news";
    Stage.Run(1);
    EXPECT_TRUE(isTold);
    Tap("TimerChestSlot01");
    EXPECT_TRUE(IsOpening());
}

// Puts one of nearly each kind of find into a chest and compares the whole order, with stars,
// names and counts.
TEST_F(Chests, ShowTheRarestLast) {
    Begin();
    Stage.Run(0.5);
    auto& metagame = Game.Metagame();
    auto& limits = Game.Configs().globals->RuneShardRarityLimits;
    Chest chest(901, Game.Configs().chests.At(ChestDataId("Free")));
    chest.Gold = 120, chest.Gems = 40, chest.LootTickets = 3, chest.HonorSummons = 2, chest.RareSummons = 1;
    // The better item is put in before the lesser one, and the runes below likewise, so the
    // expected order can't come from the order of insertion.
    chest.Items = {ItemDataId("HealLarge"), ItemDataId("HealSmall")};
    for (auto rarity : {RuneRarity::Deity, RuneRarity::Common})
        chest.Runes.push_back(std::make_shared<Rune>(metagame, rarity, RuneQuality::Normal, RuneSetStat::Health));
    chest.RuneShards = {{RuneShardType::Rune, limits.at(1)}};               // reaches two of them
    chest.Scrolls = {{ScrollType::Divine, Elements::Fire}, {ScrollType::Skill, Elements::Water}};
    chest.HeroPieces = ParseHeroPieceRewards({"random4_5"});
    chest.Heroes = {metagame.HeroEngine->CreateRewardHero(HeroDataId("FireTorvin1"), 1)};
    // Builds the reward of one event with an entry for each amount, so that the summing of several
    // entries can be seen.
    auto points = [](const char* event, std::vector<int64_t> amounts) {
        auto reward = std::make_shared<Pb::Game::DynamicEventPointsReward>();
        reward->EventId = std::string(event);
        // emplace_back returns the new element, so the amount is set through the pointer just
        // added.
        for (int64_t amount : amounts) reward->Points.emplace_back(std::make_shared<Pb::Game::QuestPoints>())->Amount = amount;
        return reward;
    };
    std::vector<std::string> shown;
    for (auto& find : FindsIn(metagame, chest, {points("nobody knows it", {1}), points("harvest", {5, 7})}))
        shown.push_back(Format("{0} {1} {2}", find.Stars, find.Name, find.Count));
    // Stars rise from 1 to 6, and event points come after everything else with 0 stars. The three
    // loot tickets are one find "x3", while the two honor summons are two finds "x1", to be shown
    // one by one. The text "random4_5" becomes five pieces of 4 stars. The points 5 and 7 of the
    // harvest add up to 12, and the event that nobody knows leaves no line.
    EXPECT_THAT(shown, ElementsAre("1 Gold +120", "1 Lesser Healing Draught x1", "1 Rune of the Bear x1", StartsWith("2 Rune shards"), "2 Honor summon x1",
                                   "2 Honor summon x1", "3 Greater Healing Draught x1", StartsWith("3 Skill"), "3 Loot tickets x3", "3 Gems +40",
                                   "3 Rare summon x1", StartsWith("3 Torvin"), "4 Epic hero pieces x5", StartsWith("5 Divine"), "6 Rune of the Bear x1",
                                   "0 Harvest x12"));
}

// Fills one row of three slots three times over, so that leftovers of the previous reward would
// show up in the next text.
TEST_F(Chests, RewardsFillTheSlotsThatThereAre) {
    Begin();
    auto& content = Stage.World.The<Platform::Content>();
    auto& row = Hub->DialogCanvas.AddChild("Rewards");
    for (int i = 0; i < 3; i++) content.Make("Menu/RewardSlot", row);
    // Reads the row as a player sees it: slots that are switched off are left out, and an icon
    // without a sprite leaves its name empty.
    auto shown = [&row] {
        std::string texts;
        for (auto& slot : row.Children())
            if (slot->ActiveSelf())
                texts += slot->Search("Icon")->Get<Platform::Image>()->Sprite + " " +
                         slot->Search("Amount")->Get<Platform::Text>()->GetText() + ", ";
        return texts;
    };
    RewardData reward;
    // Four kinds meet three slots. Energy finds no place, the others appear in the row's own order
    // and not in that of these assignments, and the log names the given id and the number 4.
    reward.Gold = 150'000, reward.Gems = 10, reward.Honor = 20, reward.Energy = 5;
    Meta().Rewards->RefreshRewardItems(row, reward, {.Id = "Test"});
    EXPECT_EQ(shown(), "Gems 10, Gold 150k, Honor 20, ");
    EXPECT_THAT(Stage.Log.Take(), ElementsAre(HasSubstr("Test has too many total rewards(4)")));

    RewardData scrolls;                                                     // a material moves the elements on, and shows the first itself
    scrolls.Star4ExpMaterials = 3;
    scrolls.ScrollCounts = {1, 1}, scrolls.ScrollTypes = {ScrollType::Royal};           // the second is what is given, too
    Meta().Rewards->RefreshRewardItems(row, scrolls, {.Elements = {Elements::Fire, Elements::Water}, .PrioritizeHeroes = true});
    // The elements go round. The material takes Fire, the royal scroll gets Water, and the next
    // one starts again at Fire. ScrollTypes has one entry for two counts, and the scroll without a
    // type of its own appears as a skill scroll.
    EXPECT_EQ(shown(), " x3, Scroll_Royal_Water x1, Scroll_Skill_Fire x1, ");

    RewardData gems;
    gems.Gems = 5, gems.RuneCounts = {1}, gems.Items = {ItemDataId("of tomorrow")};
    Meta().Rewards->RefreshRewardItems(row, gems);
    // An item that the configuration does not know keeps its place and shows its id in place of a
    // picture name.
    EXPECT_EQ(shown(), "Gems 5,  x1, of tomorrow 1, ");
    Stage.Tap(*row.Children().front());
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);  // the hero who stood there is forgotten
}

// Two rewards are given at once and must share the same two slots. The second reward's turn comes
// when the first has been shown to its end.
TEST_F(Chests, RewardsFlyInOneAfterTheOther) {
    Begin();
    RewardData first, second;
    first.Gold = 50, first.Items = {ItemDataId("HealLarge"), ItemDataId("HealLarge"), ItemDataId("of tomorrow")};
    second.RuneStones[RuneStone::Alchemical] = 1;
    Meta().RewardIconSelect->Instantiate(first);
    Meta().RewardIconSelect->Instantiate(second);
    // A find comes every 0.8 seconds. Starting at 0.4 puts the looks at 0.4, 1.2, 2.0, 2.8 and
    // 3.6, halfway between two changes, where a small shift in timing does no harm.
    Stage.Run(0.4);
    std::string shown;
    // Finds take the two slots in turn, so the third is read from Slot1 again. Equal items are not
    // merged: the two HealLarge come one after the other.
    for (auto* turn : {"Slot1", "Slot2", "Slot1", "Slot2", "Slot1"}) {
        auto slot = Hub->DialogCanvas.Search(turn);
        shown += slot->Search("Icon")->Get<Platform::Image>()->Sprite + " ";
        shown += slot->Search("Amount")->Get<Platform::Text>()->GetText() + ", ";
        Stage.Run(0.8);
    }
    EXPECT_EQ(shown, "HealLarge , HealLarge , of tomorrow , Gold 50, RuneStone_Alchemical 1, ");
    Stage.Run(2);
    EXPECT_FALSE(Hub->DialogCanvas.Search("Slot1"));
}

// Sells from the summary of a chest. The summary suggests the hero and the rune that can be
// spared; gold and a favourite are no part of the suggestion. Nothing may leave the player before
// he has answered the question.
TEST_F(Chests, TakeBackWhatThePlayerCanDoWithout) {
    Begin();
    HeroId spare("h21"), dear("h22");
    Game.Metagame().HeroEngine->SetHeroFavorite(dear);
    // An equipped rune is in use and would not do here. The player must own one that is free, as
    // the result is dereferenced unchecked.
    auto rune = *std::ranges::find_if(Game.Player().Runes(), [](auto& own) { return !own->IsEquipped(); });
    auto id = rune->Id();
    Game.Metagame().HeroEngine->GetHero(spare).Level = 20;                  // both are of some worth
    rune->Rarity = RuneRarity::Epic;
    OpenWith({spare, dear}, {rune});
    SeeAll();
    int32_t gold = Game.Player().Gold();
    Stage.TapTwice("Summary/SellButton", 1);                                // what sells lies elsewhere
    EXPECT_FALSE(Hub->NotificationHandler->IsAsking());
    Stage.Run(0.5);
    Tap("Summary/SellButton");
    EXPECT_EQ(Stage.TextOf("SellHeroCount"), "Sell 1 hero, 1 rune");
    // A touched card replaces the suggestion, so the label says "1 chosen" and not 3. The second
    // touch takes the choice back, and the suggestion holds again: the question below names both
    // the hero and the rune.
    for (size_t other : {1, 3}) {                                           // the other two: gold and the favourite
        auto& card = *Stage.At("Summary/Items").Children()[other];
        Stage.Tap(card);
        EXPECT_EQ(Stage.TextOf("SellHeroCount"), "1 chosen");
        Stage.Tap(card);
    }
    auto gain = Stage.TextOf("Summary/SellGain");
    Tap("Summary/ConfirmSellButton");
    EXPECT_THAT(Stage.TextOf("Notifications/Description"), AllOf(HasSubstr(Game.Metagame().HeroEngine->GetHero(spare).Name()), HasSubstr("Rune of")));
    // The question alone changes nothing; the hero goes with the answer.
    EXPECT_TRUE(Game.Player().HeroCollection().HasHero(spare));
    Tap("Notifications/YesButton");                                         // one question for both
    EXPECT_FALSE(Game.Player().HeroCollection().HasHero(spare));
    EXPECT_TRUE(Game.Player().HeroCollection().HasHero(dear));
    // Looks for the id and not for the object, because this test still holds the rune itself
    // through its pointer.
    EXPECT_TRUE(std::ranges::none_of(Game.Player().Runes(), [&](auto& own) { return own->Id() == id; }));
    // The gold was noted after the chest had been opened, so the difference is the sale alone. It
    // must be the very sum that the button promised.
    EXPECT_EQ(Qor::Format("{0}", Game.Player().Gold() - gold), gain);
    Tap("OkButton");                                                        // what it brought
    Tap("Summary/ClaimButton");
    Stage.Run(1);
    EXPECT_FALSE(IsOpening());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

// Leaves the summary by a side door: from the found hero to the list of places where he is found,
// and on to one of them. The opening must end there too, or the next chest could not begin.
TEST_F(Chests, EndWhereverAFoundHeroLeads) {
    Begin();
    OpenWith({HeroId("h21")}, {});
    SeeAll();
    // The chest holds gold and this one hero, and his card is the last.
    Stage.Tap(*Stage.At("Summary/Items").Children().back());
    Stage.Run(1);
    Tap("HeroInfo/FindHeroButton");
    Tap("SourcesList/GoButton");
    Stage.Run(1);
    EXPECT_FALSE(IsOpening());
    EXPECT_TRUE(Meta().ChestOpening->Begin()) << "the next one can't be opened";
}

// Whoever watches the film gets more out of the chest. The additions come with the result of the
// film and not with the touch that starts it.
TEST_F(Chests, HoldMoreForAFilm) {
    std::function<void(AdvertResult)> answer;
    // Keeps the callback in place of showing a film, so the test decides when the film is over and
    // how it ended.
    Stage.World.The<AdvertService>().Show = [&](auto&, auto&, auto call) { answer = call; };
    ASSERT_NO_FATAL_FAILURE(OpenReadyOne());
    Stage.Run(0.5);
    Tap("GoldReward/Text");                                                 // only beside the offer a touch declines it
    EXPECT_EQ(Stage.At("GoldReward/Text").Get<Platform::Text>()->GetText(), "x1.5");
    auto inside = Stage.TextOf("ItemsLeft");
    Tap("ChestOpening/EnchantButton");
    // The film is still running here, so the number of finds must not have changed yet.
    EXPECT_EQ(Stage.TextOf("ItemsLeft"), inside);
    answer(AdvertResult::Finished);
    Stage.Run(1);
    EXPECT_NE(Stage.TextOf("ItemsLeft"), inside);
    Tap("ChestOpening/Background");
    EXPECT_TRUE(Stage.At("ChestOpening/ExtraOverlay").Active());            // the additions come first
}

// The offer can be declined by a touch beside it, though not right away. OpenReadyOne returns as
// soon as the button can be tapped, so the first touch falls into the offer's first moment and is
// ignored. The second comes half a second later and counts.
TEST_F(Chests, OpenForWhoeverWantsNoFilm) {
    // No answer ever comes from this service, so the chest has to open without one.
    Stage.World.The<AdvertService>().Show = [](auto&, auto&, auto) {};
    ASSERT_NO_FATAL_FAILURE(OpenReadyOne());
    Tap("Enchant/Beside");                                                  // the offer has not been read yet
    EXPECT_TRUE(CanTap("ChestOpening/EnchantButton"));
    Tap("Enchant/Beside");
    EXPECT_FALSE(CanTap("ChestOpening/EnchantButton"));
    Tap("ChestOpening/Background");
    EXPECT_TRUE(Stage.At("ChestOpening/Item").Active());
}

// While one chest is being unlocked, the window of another offers just the opening for gems. A
// touch repeated out of habit must not spend them.
TEST_F(Chests, UnlockOneAtATime) {
    Begin();
    Stage.Run(0.5);
    auto chests = Game.Player().TimerChests();
    // The saved game must hold a locked chest beside a free slot for the one that is given below.
    auto locked = *std::ranges::find_if(chests, [&](auto& id) { return !id.IsEmpty() && Rules().GetChest(id).ChestStatus() == ChestStatus::Locked; });
    auto other = Rules().CreateChest(901, ChestDataId("BattleCommon"));
    Game.Player().GiveTimerChest(other, ChestSource::Dungeon, {});
    auto slotOf = [&](auto& chest) { return Format("TimerChestSlot0{0}", Rules().GetTimerChestIndex(chest) + 1); };
    auto slot = slotOf(locked);
    Tap(slot);
    // The place is worked out while the first window is open, because the same spot is touched
    // again when the second window has another button there.
    auto place = Platform::Onlooker(Stage.World).MiddleOf(Stage.At("ChestInfo/UnlockButton")) + Platform::Vec2(100, 0);       // by a right thumb
    Tap("ChestInfo/UnlockButton");
    EXPECT_EQ(Rules().GetChest(locked).ChestStatus(), ChestStatus::Unlocking);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
    Tap(slotOf(other));
    Stage.TapAt(place);
    Stage.Run(0.5);
    EXPECT_TRUE(CanTap("ChestInfo/OpenNowButton")) << "Whoever goes on as before pays nothing.";
    Stage.PressBack();
    Stage.Run(0.5);
    Tap(slot);                                                              // now gems open it at once
    // Price and gems are read right before the touch, so that the comparison below sees this
    // purchase and nothing else.
    int32_t gems = Game.Player().Gems(), cost = Rules().GetChestOpenCost(locked);
    Stage.Tap("ChestInfo/OpenNowButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOpening(); }));
    EXPECT_EQ(Game.Player().Gems(), gems - cost);
}

// The window of a chest that is being unlocked closes by itself when the time is up. After that a
// touch on the slot opens the chest directly.
TEST_F(Chests, CloseTheirWindowWhenTheyAreReady) {
    Begin();
    Stage.Run(0.5);
    Tap("TimerChestSlot02");
    Tap("ChestInfo/UnlockButton");
    Tap("TimerChestSlot02");
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::ChestInfo);
    // The clock counts milliseconds, so this is 32,400,000 of them, long enough for the chest in
    // this slot. The window learns of it in the frames that follow.
    World.Clock.Now += 9 * 3600 * 1000;
    Stage.Run(3);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
    Stage.Tap("TimerChestSlot02");
    EXPECT_TRUE(Stage.RunUntil([&] { return IsOpening(); }));
}
