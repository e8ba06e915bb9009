/*
 * Drives the heroes page by touch and compares what it shows with what the game's engines hold:
 * party editing, selling, buying room, badges, new heroes, and the parties for the maze and the
 * guild boss. Begin has to come first, and Open does it along with the way to the page. A touch is
 * followed by Stage.Run wherever its effect needs time to arrive. Some tests change the
 * configuration or the player directly, to reach a case that the prepared player doesn't offer.
 */
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/menu/navigation.h"
#include "client/ui/lists/wexl_scroll_rect.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/config/ability_data.h"
#include "engine/config/hero_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/ui/graphic.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

namespace {

struct HeroesPage : PlayedBattle {
    using PlayedBattle::PlayedBattle;
    // Contains Begin, so a test calls either this or Begin, not both. The last run is longer, to
    // let the page settle before it is touched.
    void Open() {
        Begin();
        Stage.Run(0.5);
        Stage.Tap("Navigation/Heroes");
        Stage.Run(2);
    }
    // Read from the engine, not from the screen, and returned as a copy, so an earlier result can
    // be compared with a later one. Places count from 0: Slot2 is Party()[1].
    std::vector<HeroId> Party() { return Game.Metagame().PartyEngine->GetCurrentParty(PartyType::Normal).Heroes(); }
};

struct GuildMembersParty : PlayedBattle {
    GuildMembersParty() : PlayedBattle("champion") {}
};

}

TEST_F(HeroesPage, AHeroLeavesThePartyAndReturns) {
    Open();
    auto before = Party();
    Stage.Tap("MainMenuNavigation/MainContent/PartyEditButton");
    Stage.Run(0.5);
    Stage.Tap("LockedPanel/PartySlots/Slot2");
    Stage.Run(0.5);
    // The place stays in the list with an empty id; the heroes behind it don't move up.
    EXPECT_TRUE(Party()[1].IsEmpty());
    Stage.Tap("LockedPanel/PartySlots/Slot2/BG");                                // the empty place brings the last one back
    Stage.Run(0.5);
    EXPECT_EQ(Party(), before);
    Stage.TapTwice("ReadyBar/PartyReadyButton");                                 // the second one leads nowhere
    Stage.Run(0.5);
    EXPECT_FALSE(Meta().PartyEditor->EditingParty());
    EXPECT_TRUE(Meta().Navigation->Shows(1));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(HeroesPage, WhoeverCostsTooMuchIsRefusedWithTheReason) {
    Open();
    // Looked up while the hero is still in the party, since Party()[1] is empty after the next
    // touches.
    auto& dear = Game.Metagame().HeroEngine->GetHero(Party()[1]);
    Stage.Tap("MainMenuNavigation/MainContent/PartyEditButton");
    Stage.Run(0.5);
    Stage.Tap("LockedPanel/PartySlots/Slot2");
    Stage.Run(0.5);
    // Measured while the place is empty, so others is the cost of the remaining heroes alone.
    int32_t others = Game.Metagame().PartyEngine->GetCurrentPartyCost(PartyType::Normal), most = Game.Player().MaxPartySize();
    // A hero who costs the whole allowance can't fit beside anybody: with others at 30 and most at
    // 50 the party would cost 80, and the message must name 80 and 50.
    Game.Configs().heroes.At(dear.HeroDataId).Cost = most;
    Stage.Tap("LockedPanel/PartySlots/Slot2/BG");
    Stage.Run(0.5);
    EXPECT_TRUE(Party()[1].IsEmpty());
    EXPECT_EQ(Stage.TextOf("Notifications/Description"), Qor::Format("This party would cost {0}, and you can lead {1}.", others + most, most));
}

TEST_F(HeroesPage, APartyIsMeasuredWithWhatThePlayerCanLeadNow) {
    Open();
    auto usual = Stage.TextOf("gain/PartySize");
    // With one day the size shown must differ from the usual one, and with none it must be the
    // same again. Nothing is touched in between, so the page has to notice by itself.
    for (int32_t days : {1, 0}) {                                           // a War Banner comes and goes
        Game.Player().UpdateSubscription(ProductId("partysize"), World.Clock.Now, days);
        Stage.Run(1.1);
        EXPECT_EQ(Stage.TextOf("gain/PartySize") == usual, days == 0);
    }
}

TEST_F(HeroesPage, WhoeverLeadsStandsOnTheHomePage) {
    Open();
    Stage.Tap("Parties/Party2");
    Stage.Run(0.5);
    Stage.Tap("Navigation/Main");
    Stage.Run(1);
    auto leader = Game.Metagame().HeroEngine->GetHero(Party().front()).HeroDataId;
    // The picture is named after the leader's kind: FireBrakka1 would stand there as
    // FireBrakka1_Figure.
    EXPECT_EQ(Stage.At("LeaderHero/LargePortrait").Get<Qor::Platform::Image>()->Sprite, leader.StringValue() + "_Figure");
}

// A hero can't go for his own next form.
TEST_F(HeroesPage, BadgesTellWhatCanBeDoneForAHero) {
    Open();
    auto& rules = *Game.Metagame().HeroEngine;
    auto badge = [&](const HeroId& id) { return Meta().HeroCollection->OwnCards()->MarkerCount(id); };
    auto heroes = Game.Player().HeroCollection().CollectedHeroes();
    for (auto& id : heroes) {
        auto& hero = rules.GetHero(id);
        auto& kind = Game.Configs().heroes.At(hero.HeroDataId);
        // Counts all heroes of this kind, the hero himself included.
        auto alike = std::ranges::count_if(heroes, [&](auto& other) { return rules.GetHero(other).HeroDataId == kind.Id; });
        // Heroes without a next form can't evolve, and those who serve as material or experience
        // are left out too.
        if (!hero.TryGetNextFormData() || kind.IsEvolveMaterial || kind.IsExpMonster) continue;
        // Set before the skills are counted and the badge is read, so both see the hero at his
        // highest level.
        hero.Level = hero.GetMaxLevel();
        // However many skills can be upgraded, they add one to the badge: three upgrades give 1,
        // none gives 0.
        int32_t skills = std::min(1, rules.GetHeroAvailableSkillUpgradeCount(id) + rules.GetHeroAvailableComboSkillUpgradeCount(id));
        // Asks for as many of his own kind as there are. Of two alike only one is left beside the
        // hero, so two can't be gathered and the badge must show the skills alone.
        kind.EvolveMaterials = {{.HeroDataId = kind.Id, .Count = int32_t(alike)}};
        EXPECT_EQ(badge(id), skills) << kind.Id.StringValue();
        // Without materials nothing of that kind is lacking, and the badge must grow by one
        // exactly where the rules let him evolve.
        kind.EvolveMaterials = {};
        bool mayEvolve = rules.HeroEvolveAvailable(id, [](auto&, auto) { return true; });
        EXPECT_EQ(badge(id), skills + mayEvolve) << kind.Id.StringValue();
    }
}

TEST_F(HeroesPage, WhoWasFoundIsNewAfterAnotherLookAtTheParty) {
    Begin();
    Stage.Run(0.5);
    Meta().Reinforcements->GoToReinforcements(DungeonId("dung1"));
    Stage.Run(1);
    Stage.Tap("Screens/Reinforcements/PartyEditButton");
    Stage.Run(1);
    Stage.PressBack();                                                      // and on into the battle
    Stage.Run(1);
    // The hero arrives after the page has already been open once, on the way to the battle. That
    // earlier look must not count as having seen him, neither in the engine nor on the page.
    auto found = Game.Metagame().HeroEngine->RewardHero(HeroDataId("FireBrakka1"), 1, HeroSource(), {});
    Hub->ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation);
    Stage.Run(1);
    EXPECT_TRUE(Game.Metagame().HeroEngine->GetHero(found).IsNew);
    Stage.Tap("Navigation/Heroes");
    Stage.Run(1);
    EXPECT_TRUE(Meta().HeroCollection->IsNew(found));
}

TEST_F(HeroesPage, WhoWasFoundIsNewAlsoWhenTheFightBeganOnThisPage) {      // as the first one does
    Open();
    Enter("dung1");
    // The heroes page was the one open when the battle began, so coming back from it must not use
    // up the mark before the player has looked.
    auto found = Game.Metagame().HeroEngine->RewardHero(HeroDataId("FireBrakka1"), 1, HeroSource(), {});
    Hub->ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation);
    Stage.Run(1);
    EXPECT_TRUE(Game.Metagame().HeroEngine->GetHero(found).IsNew);
}

TEST_F(HeroesPage, HeroesAreSoldWhenTheyAreChosen) {
    Open();
    int32_t heroes = Game.Player().HeroCollection().CollectedHeroCount(), gold = Game.Player().Gold();
    Stage.Tap("MainMenuNavigation/MainContent/SellButton");
    Stage.Run(0.5);
    // Back ends the selling but not the page: the cancel button goes at once and the same tab
    // stays open.
    Stage.PressBack();
    EXPECT_FALSE(Stage.At("MainMenuNavigation/MainContent/CancelSellButton").Active());
    EXPECT_TRUE(Meta().Navigation->Shows(1));
    Stage.Run(0.5);
    Stage.Tap("MainMenuNavigation/MainContent/SellButton");
    for (auto& hero : Game.Player().HeroCollection().CollectedHeroes()) {
        // A click on a chosen hero would take him back out of the sale, so those are passed over.
        if (Meta().HeroCollection->IsChosenForSale(hero)) continue;
        Meta().HeroCollection->HandleHeroClick(hero, false);                // those in parties stay
    }
    Stage.Run(0.5);
    Stage.Tap("MainMenuNavigation/MainContent/ConfirmSellButton");
    Stage.Run(0.5);
    Stage.Tap("Notifications/YesButton");                                   // some are of worth
    Stage.Run(2);
    EXPECT_LT(Game.Player().HeroCollection().CollectedHeroCount(), heroes);
    EXPECT_GT(Game.Player().Gold(), gold);
    EXPECT_FALSE(Meta().HeroCollection->SellingHeroes());
}

TEST(HeroesPages, LetNobodySellTheLastTwoHeroes) {
    // Another player than the fixture's is needed, a new one with few heroes whose tutorial is
    // over. TestBody is pure virtual in testing::Test and has to be defined before the test can
    // make such an object itself.
    struct SmallGroup : HeroesPage {
        SmallGroup() : HeroesPage("new", [](auto& state) { state.TutorialStage = "Finished"; }) {}
        void TestBody() override {}
    } player;
    auto& own = player.Game.Player().HeroCollection();
    auto touch = [&](const char* button) { player.Stage.Tap(button), player.Stage.Run(0.5); };
    player.Begin();
    player.Stage.Run(1);
    touch("Tutorials/OKButton");
    touch("Navigation/Heroes");
    touch("MainMenuNavigation/MainContent/PartyEditButton");
    // Leaves only the leader in the party, since heroes in a party can't be chosen for sale.
    for (auto* place : {"PartySlots/Slot2", "PartySlots/Slot3", "PartySlots/Slot4", "PartySlots/Slot5"}) touch(place);
    touch("ReadyBar/PartyReadyButton");
    touch("MainMenuNavigation/MainContent/SellButton");
    auto heroes = own.CollectedHeroes();
    // Everybody but the leader gets chosen, so one hero would remain and the sale must be barred.
    for (auto& hero : heroes) player.Meta().HeroCollection->HandleHeroClick(hero, false);
    EXPECT_FALSE(player.CanTap("ConfirmSellButton"));
    EXPECT_EQ(player.Stage.TextOf("SellTooMany"), "Two heroes have to stay");
    // Takes one hero back out of the sale, and never the leader, whose click would change nothing:
    // if he is first in the list, the last one is clicked instead. With five heroes four were
    // chosen, now three are, and two remain.
    player.Meta().HeroCollection->HandleHeroClick(heroes.front() == player.Party().front() ? heroes.back() : heroes.front(), false);
    touch("ConfirmSellButton");
    touch("Notifications/YesButton");                                       // some are of worth
    EXPECT_EQ(own.CollectedHeroCount(), 2);

    OpenRewardChestEvent chest;                                             // nor from where one of them was found
    chest.Success = true;
    auto& rules = *player.Game.Metagame().InventoryEngine;
    chest.ChestId = rules.CreateChest(900, ChestDataId("Free"));
    // The comparison serves as an index: if the leader comes first it is true and picks hero 1,
    // otherwise it picks hero 0. Either way the chest holds the one who isn't leading.
    rules.GetChest(chest.ChestId).Heroes = {own.CollectedHeroes()[own.CollectedHeroes()[0] == player.Party().front()]};
    // The answer is handed straight to the hub, as if the chest had just been opened.
    player.Hub->Handle(chest);
    player.Stage.Run(1);
    while (!player.Stage.At("ChestOpening/Summary").Active()) touch("ChestOpening/Background");
    player.Stage.Run(2);
    touch("Summary/SellButton");
    // Only two heroes are left, so the summary has to refuse as the page did.
    EXPECT_FALSE(player.CanTap("Summary/ConfirmSellButton"));
    EXPECT_EQ(player.Stage.TextOf("Summary/SellHeroCount"), "Two heroes have to stay");
}

TEST_F(HeroesPage, MoreRoomIsBoughtAtTheEndOfTheList) {
    Open();
    auto& heroes = Game.Player().HeroCollection();
    int32_t limit = heroes.CollectionLimit(), gems = Game.Player().Gems();
    // Places and price are read before the purchase, as the next offer may differ.
    auto room = Meta().HeroCollection->RoomToBuy();
    // The button stands below the last hero, so the list is dragged repeatedly to reach its end.
    for (int i = 0; i < 6; i++) Stage.Drag("MainMenuNavigation/HeroList", {{0, 400}});
    Stage.Run(1);
    Stage.Tap("HeroList/IncreaseLimit");
    Stage.Run(0.5);
    Stage.Tap("Notifications/YesButton");
    Stage.Run(1);
    EXPECT_EQ(heroes.CollectionLimit(), limit + room.Places);
    EXPECT_EQ(Game.Player().Gems(), gems - room.Gems);
    // The label must follow as well: a limit of 50 with 5 places bought has to show 55.
    EXPECT_THAT(Stage.TextOf("HeroCount"), HasSubstr(std::to_string(limit + room.Places)));
}

TEST_F(HeroesPage, BeginsAtItsTopWhenItIsOpened) {
    Open();
    auto& list = *Stage.At("MainMenuNavigation/HeroList").Get<WexlScrollRect>();
    Stage.Drag("MainMenuNavigation/HeroList", {{0, 400}});
    Stage.Run(1);
    float place = list.NormalizedPosition();
    // 1 is the top of the list. The test stops here if the drag didn't move it, because a kept
    // place and a reset one would then look alike.
    ASSERT_LT(place, 0.9f);
    Meta().HeroCollection->RefreshHeroCollection();                         // a hero came or went
    Stage.Run(0.5);
    // A refresh keeps the place where the player was; only opening the page anew, as below,
    // returns to the top.
    EXPECT_NEAR(list.NormalizedPosition(), place, 0.05f);
    Stage.Tap("Navigation/Main");
    Stage.Run(1);
    Stage.Tap("Navigation/Heroes");
    Stage.Run(1);
    EXPECT_NEAR(list.NormalizedPosition(), 1, 0.01f);
}

// Before a battle the party is changed on the heroes page, and nobody else's is touched.
TEST_F(HeroesPage, APartyForTheMazeIsMadeOnTheWay) {
    Begin();
    Stage.Run(0.5);
    auto before = Party();
    auto& rules = Game.Metagame();
    Meta().Reinforcements->GoToReinforcements(rules.MazeEngine->CurrentMazeDungeonId());
    Stage.Run(1);
    Stage.Tap("Screens/Reinforcements/PartyEditButton");
    Stage.Run(1);
    auto heroes = Game.Player().HeroCollection().CollectedHeroes();
    // Clicks go to whichever party is being edited, here that of the maze.
    for (size_t i : {5, 6}) Meta().HeroCollection->HandleHeroClick(heroes[i], false);
    Stage.Run(0.5);
    // The first step back leads to the reinforcements with the new maze party, the second one
    // leaves them and must hand the editor back to the normal party.
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Reinforcements);
    EXPECT_THAT(rules.MazeEngine->CurrentParty().Heroes(), Contains(heroes[5]));
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_EQ(Meta().PartyEditor->Type(), PartyType::Normal);
    EXPECT_EQ(Party(), before);
    // Two heroes were clicked, yet the server is told once, with the finished party.
    EXPECT_THAT(World.Requests.Of<Qor::Pb::Messages::C2S_ConfirmMazeParty>(), SizeIs(1));
}

TEST_F(HeroesPage, ShowsTheNormalPartyAfterABattleThatWasNotFought) {
    Begin();
    Stage.Run(0.5);
    Meta().Reinforcements->GoToReinforcements(Game.Metagame().MazeEngine->CurrentMazeDungeonId());
    Stage.Run(1);
    // Leaves the preparation by a way other than back or battle, so the editor must not stay with
    // the maze party.
    Meta().Navigation->OpenTab(0);                                          // the shop, for energy
    Hub->ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation);
    Stage.Run(1);
    Stage.Tap("Navigation/Heroes");
    Stage.Run(1);
    EXPECT_EQ(Meta().PartyEditor->Type(), PartyType::Normal);
}

TEST_F(GuildMembersParty, SeesWhoIsHealed) {
    Begin();
    Stage.Run(0.5);
    auto& maze = *Game.Metagame().MazeEngine;
    Meta().Reinforcements->GoToReinforcements(maze.CurrentMazeDungeonId());
    Stage.Run(1);
    Stage.Tap("Screens/Reinforcements/PartyEditButton");
    Stage.Run(1);
    // The maze state is begun for the current maze first, and then a hero is marked dead in it.
    Game.Player().SetNewMazeState(maze.GetCurrentMazeId());
    Game.Player().SetMazeHeroesDead({Meta().HeroCollection->ShownHeroes().front()});
    // The player was changed behind the page's back, so it has to be told before it can offer the
    // healing.
    Meta().HeroesChanged();
    Stage.Run(0.5);
    for (auto* touch : {"MainMenuNavigation/HeroList/MazeButton", "YesButton", "OkButton"}) {  // somebody in the guild helps at once
        Stage.Tap(touch);
        Stage.Run(1);
    }
    EXPECT_EQ(Stage.TextOf("MainMenuNavigation/HeroList/MazeText"), "Healed");
}

TEST_F(GuildMembersParty, GrowsStrongerWithABorrowedHero) {
    Begin();
    Stage.Run(0.5);
    Meta().Reinforcements->GoToReinforcements(DungeonId("titan"));
    Stage.Run(1);
    // Read before anybody is borrowed; it is the measure for both later comparisons.
    int power = std::stoi(Stage.TextOf("PartyPower"));
    Stage.Tap("Screens/Reinforcements/Friends/PlayerName");
    Stage.Run(1);
    EXPECT_GT(std::stoi(Stage.TextOf("PartyPower")), power);
    Qor::Pb::Messages::S2C_GuildKickedFrom farewell;
    // Goes in as bytes through the message handler, the way a server's message would, while the
    // borrowed hero is still chosen.
    Messages.OnMessage(farewell.MessageId, Qor::Pb::Write(farewell));
    Stage.Run(1.5);
    EXPECT_EQ(std::stoi(Stage.TextOf("PartyPower")), power) << "no helper without a guild";
    EXPECT_TRUE(CanTap("Screens/Reinforcements/JoinGuildButton"));
    Stage.PressBack();
    Stage.Run(1);
    // Every ability now asks for a partner nobody owns, so no lender's combo can be complete. It
    // has to be done before the screen is opened, which then shows the lenders under this rule.
    for (auto& [id, ability] : Game.Configs().abilities) ability.ComboHeroes2 = {HeroDataId("somebody of tomorrow")};
    Meta().Reinforcements->GoToReinforcements(DungeonId("dung3"));
    Stage.Run(1);
    EXPECT_FALSE(Game.Metagame().PartyEngine->PartyFriendHero.IsEmpty()) << "friends help without one";
    // An icon that isn't gray means that the lender's partners are there. The parameter is
    // generic, hence the word template before Get.
    auto hasPartners = [](auto& lender) { return !lender->Search("ComboSkillIcon")->template Get<Qor::Platform::VisibilityGroup>()->Gray; };
    EXPECT_TRUE(std::ranges::none_of(Stage.At("Screens/Reinforcements/Friends/Content").Children(), hasPartners)) << "a place is free";
}
