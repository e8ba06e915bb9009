/*
 * Plays on the world map: choosing areas and dungeons, leaving panels, paying for runs, following
 * links and opening new land. MapRun puts the engine into the wanted state directly and then works
 * the screens by touch, so a test can begin in the middle of the story. What counts is both what
 * the stage shows and what the dungeon client has selected. State is mostly set before the map
 * opens, while some tests change it afterwards to see whether the display follows.
 */
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/maze_bosses.h"
#include "client/screens/menu/client_link_handler.h"
#include "client/screens/options/tutorial_client.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/content/animator.h"
#include "platform/ui/graphic.h"
#include "protocol/game.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

namespace {

struct MapRun : ScreenRun {
    // Writes into the engine's own dungeon through a const_cast, without playing a battle. The
    // dungeon must exist, as the pointer is used unchecked.
    void SetState(const std::string& dungeon, DungeonState state) {
        const_cast<Dungeon*>(Game.Metagame().DungeonEngine->GetDungeon(DungeonId(dungeon)))->State = state;
    }
    // Leaves the player as after the last battle of the first area: five dungeons completed, the
    // sixth open, and the second area noted as waiting to be unlocked. It saves through Meta(), so
    // the tests call Begin first.
    void WinFirstArea() {
        for (auto* won : {"dung1", "dung2", "dung3", "dung4", "dung5"}) SetState(won, DungeonState::Completed);
        SetState("dung6", DungeonState::Open);
        Meta().SaveLocalString("area_pending_unlock", "area2");
    }
    void ChooseFirstDungeon() {
        Stage.Tap("area1");
        Stage.Run(0.5);
        Stage.TapTwice("Map/DungeonSelector/DungeonListItem");              // its row stays open
        Stage.Run(0.5);
    }
    void FillChestPlaces() {
        // Ends when no place is free, whatever number the player had before; each chest gets a
        // running id of its own.
        while (Game.Player().HasFreeTimerChestSlot()) {
            auto chest = Game.Metagame().InventoryEngine->CreateChest(Game.Player().IncrementAndGetRunningChestId(), ChestDataId("BattleCommon"));
            Game.Player().GiveTimerChest(chest, ChestSource::Dungeon, {});
        }
    }
    void ClosePanel() {
        // Presses back once. With no panel open the same key leaves the map.
        Stage.PressBack();
        Stage.Run(0.5);
    }
    void OpenMap() {
        Begin();
        Stage.Tap("StoryButton");
        // Waits until the change of screens is over and not only until the map is current, since
        // touches during the change could miss. A failed ASSERT here ends only this helper, not
        // the test that called it.
        ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::Map && !Hub->ScreenHandler->ScreenChangeInProgress(); }));
        Stage.Run(0.3);
    }
};

}

TEST_F(MapRun, ADungeonIsFoundOnTheMap) {
    OpenMap();
    EXPECT_FALSE(Stage.At("Map/DungeonSelector").Active()) << "first the whole world";
    ChooseFirstDungeon();
    auto& area = *Game.Metagame().DungeonEngine->GetArea(AreaDataId("area1"))->Data;
    EXPECT_EQ(Stage.TextOf("AreaName"), area.Name());
    // The first row of the list must stand for the first dungeon of the area.
    EXPECT_EQ(Meta().DungeonClient->SelectedDungeonId, area.DungeonIds.front());
    EXPECT_GT(Stage.At("Enemies").ChildCount(), 0u);

    Stage.PressBack();                                                      // first the panel, then the map
    Stage.Run(0.5);
    EXPECT_TRUE(Meta().DungeonClient->SelectedAreaId.IsEmpty());
    Stage.PressBack();
    EXPECT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::MainMenuNavigation; }));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(MapRun, MonstersThatChangeInAFightAreShownWithTheirFirstElement) {
    auto& monsters = Game.Configs().monsters;
    // All monsters get two elements, so whichever enemy stands first in the dungeon has to show
    // Water.
    for (auto& [id, monster] : monsters) monster->Elements = {Elements::Water, Elements::Fire};
    OpenMap();
    ChooseFirstDungeon();
    EXPECT_TRUE(Stage.At("Enemies").Child(0).Search("Water")->Active());
    // At 100 of 100 health the boss still has its first element; at 40 of 100 it has changed to
    // the second, and the card must show that one.
    for (auto [health, element] : {std::pair(100, "Water"), {40, "Fire"}}) {           // as the last battle has left it
        Qor::Pb::Game::MazeMonsterState boss{.DataId = monsters.begin()->first.StringValue(), .Health = health, .MaxHealth = 100};
        auto& card = Qor::Client::AddBossCard(Hub->DialogCanvas, boss, Game.Metagame());
        EXPECT_TRUE(card.Search(element)->Active());
        EXPECT_EQ(card.Search("ElementImage")->Get<Qor::Platform::Image>()->Sprite, element);
    }
}

TEST_F(MapRun, AnAreaWithoutARecordIsStillToCome) {
    for (auto* open : {"dung6", "dung11"}) SetState(open, DungeonState::Open);
    OpenMap();
    // The area is renamed on the map and in the world's list, while the engine keeps no area
    // called "later". The map has to be open once before, so that there is an element to rename.
    Stage.At("area2").Name = "later";
    auto& conf = Game.Configs();
    conf.worlds.At(conf.globals->InitialWorldId).AreaIds[1] = AreaDataId("later");
    ClosePanel();
    OpenMap();
    EXPECT_TRUE(Stage.At("later/Lock").Active());
    // Neither opening the last selection nor a tap may select the area that has no record.
    Meta().DungeonClient->OpenLastSelected();
    Stage.Tap("later");
    EXPECT_TRUE(Meta().DungeonClient->SelectedAreaId.IsEmpty());
    Stage.Tap("area3");
    EXPECT_EQ(Meta().DungeonClient->SelectedAreaId, AreaDataId("area3")) << "those behind it are there";
}

TEST_F(MapRun, APanelIsLeftForTheWorldOrForHome) {
    OpenMap();
    EXPECT_TRUE(Stage.At("Area5/Lock").Active()) << "nobody can go there yet";
    Stage.Tap("area1");
    Stage.Run(0.5);
    // This button closes the panel but stays on the map, whereas the close button further down
    // leads home.
    Stage.Tap("DungeonSelector/WorldButton");
    Stage.Run(0.5);
    EXPECT_FALSE(Stage.At("Map/DungeonSelector").Active());
    Stage.Tap("area1");
    Stage.Run(0.5);
    std::string dots;                                                       // four finished dungeons, and the open one
    for (auto& dot : Stage.At("Illustrations-world1/area1/Progress").Children()) dots += dot->Name + " ";
    EXPECT_EQ(dots, "FinishedDungeon FinishedDungeon FinishedDungeon FinishedDungeon OpenDungeon ");
    Stage.Tap("DungeonSelector/CloseButton");
    EXPECT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::MainMenuNavigation; }));
}

TEST_F(MapRun, WhoHasNoRoomIsAskedBeforeTheRun) {
    OpenMap();
    auto& heroes = Game.Player().HeroCollection();
    // The limit is lowered to the number of heroes owned, so the collection is full without giving
    // any. The reset follows the change, so that the player's limit starts from the new value.
    const_cast<Globals&>(*Game.Configs().globals).CollectedHeroLimit = heroes.CollectedHeroCount();
    heroes.ResetCollectionLimit();
    // With the chest places full as well, two questions are asked one after the other: first about
    // heroes, then about chests.
    FillChestPlaces();
    int32_t gems = Game.Player().Gems();
    ChooseFirstDungeon();
    Stage.Tap("Map/DungeonSelector/GoButton");
    Stage.Run(0.5);
    Stage.TapTwice("Notifications/UseCurrencyButton", 0.6);                 // the next question comes below the same finger
    Stage.Run(1);
    EXPECT_EQ(heroes.CollectionLimit(), heroes.CollectedHeroCount() + heroes.GetCollectionLimitIncrease());
    // Two quick taps must buy one enlargement only: the gems fall by 30 once and the limit rises
    // by one step.
    EXPECT_EQ(Game.Player().Gems(), gems - 30);
    // Declining must not start the run or be remembered; the next try asks again, and only then
    // does yes lead on.
    for (auto* touch : {"Notifications/NoButton", "Map/DungeonSelector/GoButton", "Notifications/YesButton"}) {      // who declined is asked again
        Stage.Tap(touch);
        Stage.Run(0.5);
    }
    EXPECT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::Reinforcements; }));
}

TEST_F(MapRun, NobodyPaysATicketForAChestThatHasNoPlace) {
    OpenMap();
    FillChestPlaces();
    Game.Player().UnlockSimulation();
    // The simulated run needs a dungeon that has been won as well as the unlocked feature.
    SetState("dung1", DungeonState::Completed);
    int32_t tickets = Game.Player().LootTickets();
    ChooseFirstDungeon();
    Stage.Tap("Map/DungeonSelector/SimulateButton");
    Stage.Run(0.5);
    // The full chest places bring up a question first, and the ticket is taken only after the yes.
    EXPECT_EQ(Game.Player().LootTickets(), tickets);
    Stage.Tap("Notifications/YesButton");
    EXPECT_LT(Game.Player().LootTickets(), tickets);
}

TEST_F(MapRun, AnEventThatHalvesTheEnergyCanEndWhileThePriceIsRead) {
    // Sends the list of events as the server would. An empty list ends the event, so the same
    // message type switches the price both ways.
    auto halve = [&](bool isOn) {
        Qor::Pb::Messages::S2C_ConfigEvents news;
        Qor::Pb::Game::ConfigEvent half{.Id = "half", .StartTime = "2026-01-01", .EndTime = "2026-02-01", .HalfEnergyCost = true};
        if (isOn) news.Events.push_back(std::make_shared<Qor::Pb::Game::ConfigEvent>(half));
        Messages.OnMessage(news.MessageId, Qor::Pb::Write(news));
        Stage.Run(1.1);
    };
    OpenMap();
    ChooseFirstDungeon();
    for (auto* place : {"DungeonListItem/EnergyCost", "EnergyCost/Cost"}) {  // on the map, then below the party
        // The full price is read anew at each place, before the event begins, and must return
        // exactly when it ends.
        auto price = Stage.TextOf(place);
        halve(true);
        EXPECT_NE(Stage.TextOf(place), price) << place;
        halve(false);
        EXPECT_EQ(Stage.TextOf(place), price) << place;
        // The second place is on the reinforcements screen, where there is no further button to
        // follow.
        if (Hub->ScreenHandler->CurrentScreen() != ScreenType::Map) break;
        Stage.Tap("Map/DungeonSelector/GoButton");
        ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::Reinforcements; }));
        Stage.Run(0.5);
    }
}

TEST_F(MapRun, ALockedAreaTellsWhatComesFirst) {
    OpenMap();
    Stage.Tap("area3");
    Stage.Run(0.3);
    EXPECT_THAT(Stage.TextOf("Description"), Not(IsEmpty()));
    // The tap explains the lock but must not select the area.
    EXPECT_TRUE(Meta().DungeonClient->SelectedAreaId.IsEmpty());
}

TEST_F(MapRun, AnAreaIsShownAsItIsNow) {
    SetState("dung2", DungeonState::Locked);
    OpenMap();
    Stage.Tap("area1");
    Stage.Run(0.5);
    // The reference is used again after the panel was closed and reopened, so the test relies on
    // the row being kept and only refreshed.
    auto& second = Stage.At("Map/DungeonSelector").Search("DungeonList/Content")->Child(1);
    EXPECT_TRUE(second.Search("Locked")->Active());
    ClosePanel();
    SetState("dung2", DungeonState::Open);                                  // the first one has been won meanwhile
    Stage.Tap("area1");
    Stage.Run(0.5);
    EXPECT_FALSE(second.Search("Locked")->Active());
    // Opening an area selects none of its dungeons, so no mark from before may remain.
    for (auto& row : second.Parent()->Children()) EXPECT_FALSE(row->Get<Qor::Platform::Animator>()->GetBool("Selected"));
}

TEST_F(MapRun, ALinkOpensItsDungeonAlsoOnTheMap) {
    OpenMap();
    // The id stands in brackets behind the kind of link, and the map is already open when it
    // arrives, so no change of screens can do the work.
    EXPECT_TRUE(Meta().ClientLinkHandler->TryHandle("story_dungeon(dung2)"));
    Stage.Run(0.5);
    EXPECT_EQ(Meta().DungeonClient->SelectedDungeonId, DungeonId("dung2"));
    EXPECT_TRUE(Stage.At("DungeonInfoPopup").Active());
}

TEST_F(MapRun, AnAreaThatOpensIsUnlockedOnceAndOutOfTheFog) {
    Begin();
    // Must come before the map opens, which is when the waiting area is looked for.
    WinFirstArea();
    OpenMap();
    EXPECT_FALSE(Stage.At("Map/DungeonSelector").Active()) << "the new land comes before its dungeons";
    // Gives the unlocking time to play to its end.
    Stage.Run(4);
    EXPECT_FALSE(Stage.At("area2/Lock").Active());
    // The cleared note keeps the area from being unlocked again, and the saved flag does the same
    // for its fog.
    EXPECT_EQ(Meta().LoadLocalString("area_pending_unlock"), "");
    EXPECT_TRUE(Meta().LoadLocalBool("DissolveTriggered_fog2"));
    Stage.Tap("area2");
    Stage.Run(0.5);
    EXPECT_EQ(Meta().DungeonClient->SelectedAreaId, AreaDataId("area2"));
}

TEST_F(MapRun, AnAreaOpensWhenTheTaleOfTheLastOneIsTold) {
    OpenMap();
    Stage.PressBack();                                                      // tales are told from the second visit on
    Stage.Run(1.5);
    WinFirstArea();
    Stage.Tap("StoryButton");
    Stage.Run(3);
    // While the tale is being told the lock stays, though the area has been waiting since before
    // the map opened.
    EXPECT_TRUE(Stage.At("area2/Lock").Active());
    Stage.Tap("Tutorials/OKButton");
    Stage.Run(1.5);
    EXPECT_TRUE(Stage.At("area1").Parent()->Get<Qor::Platform::Animator>()->Playing("move")) << "the world shows the way that lies ahead";
    // The second slide is the last one; only after it does the unlocking begin, and it gets its
    // four seconds.
    Stage.Tap("Tutorials/OKButton");
    Stage.Run(4);
    EXPECT_FALSE(Stage.At("area2/Lock").Active());
}

TEST_F(MapRun, ATaleIsToldWhenTheMapWasSeenOnAnotherEvening) {
    Begin();
    // Takes the place of an earlier visit: the mark is saved locally, so the first visit of this
    // run already counts as a later one and the tale is told.
    Meta().SaveLocalBool("map_was_left", true);
    WinFirstArea();
    OpenMap();
    EXPECT_TRUE(Stage.RunUntil([&] { return !Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty(); }));
}
