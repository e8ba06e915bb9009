/*
 * Leads new players through everything they meet first: the story, the first battle, the choice of
 * a hero, the party, the name and the lessons between them. A test starts a player from a named
 * state such as "new" or "apprentice", often changed by a function to begin at a later tutorial
 * stage. It then taps through the screens and reads CurrentTutorialSlideId, where an empty id
 * means that no lesson is open. Lessons come in two kinds, and the helpers depend on the
 * difference: some close with an OK button, others stay until the player does what they ask.
 */
#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/screens/heroes/hero_find_client.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/snap_list.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/notification_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/ui/input_field.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace Qor::Platform;
using namespace testing;

namespace {

struct Newcomer : PlayedBattle {
    explicit Newcomer(const PlayerChange& change = {}) : PlayedBattle("new", change) {}
    // A screen counts as reached when the change to it has finished too, so that the next tap
    // doesn't fall into the transition.
    bool IsAt(ScreenType screen) const { return Hub->ScreenHandler->CurrentScreen() == screen && !Hub->ScreenHandler->ScreenChangeInProgress(); }
    // Waits up to 30 seconds and then one more, in which the screen can settle and its lesson can
    // open. On failure it names the screen where the player is stuck.
    void Reach(ScreenType screen) {
        ASSERT_TRUE(Stage.RunUntil([&] { return IsAt(screen); }, 30)) << Qor::NameOf(Hub->ScreenHandler->CurrentScreen()) << "; " << State();
        Stage.Run(1);
    }
    // Taps OK until no lesson is open or the open one has no such button. A lesson that waits for
    // an action is therefore still there afterwards, and Fight looks for it by its id.
    void Understand() {                                                     // whatever is explained
        while (!Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty() && CanTap("Tutorials/OKButton")) {
            Stage.Tap("Tutorials/OKButton");
            Stage.Run(0.6);
        }
    }
    // Taps the first cards that can still join, as many as asked. With 2, the count falls to 1 and
    // then to 0, and the remaining cards are passed over. A card without an InactiveOverlay, or
    // with an active one, is not counted. As the zero is tested first, the unsigned count can't
    // wrap around.
    void ChangeParty(size_t more) {                                         // takes some others along
        Stage.Tap("MainMenuNavigation/MainContent/PartyEditButton");
        Stage.Run(0.5);
        Understand();
        for (auto& card : Stage.At("MainMenuNavigation/HeroList/Content").Children()) {
            auto held = card->Search("InactiveOverlay");
            if (more == 0 || !held || held->Active()) continue;
            Stage.Tap(*card);
            more--;
        }
        Stage.Tap("ReadyBar/PartyReadyButton");
        Stage.Run(0.5);
    }
    // One round waits for a move, an OK button or the end, clears what is explained and then acts.
    // After 300 rounds it returns without a word; a battle that still runs is noticed by the Reach
    // that follows in the test.
    void Fight() {
        for (int moves = 0; moves < 300; moves++) {
            auto canTap = [&] { return CanMove() || CanTap("Tutorials/OKButton"); };
            ASSERT_TRUE(Stage.RunUntil([&] { return canTap() || IsOver(); }, 30)) << State();
            if (IsOver()) return;
            Understand();
            // No else follows here on purpose of the flow: when aiming has closed the lesson and a
            // move is possible, the same round goes on to TapMove below. UseSkill, on the other
            // hand, takes the place of the move.
            if (Meta().TutorialClient->CurrentTutorialSlideId() == TutorialSlideDataId("tutorial1Room2") && CanMove()) Aim();
            if (Meta().TutorialClient->CurrentTutorialSlideId() == TutorialSlideDataId("SkillReady") && CanMove()) UseSkill();
            else if (CanMove()) TapMove();
            Stage.Frame();
        }
    }
    void Aim() {                                                            // as he is told to
        auto& battle = *Hub->BattleClient;
        Stage.Run(0.5);
        Stage.Tap(battle.Monster(battle.Rules().LiveMonsters().back()).Owner());
        Stage.Run(0.5);
        // Not the tap itself counts but its effect: the lesson must have closed because the
        // monster was touched.
        HasAimed = Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty();
    }
    // Two taps are needed. The one on the leader closes the lesson, the one on
    // SpecialAbility/Active uses the skill. Before them the rules are asked whether he has the
    // tokens, since the lesson claims that he does.
    void UseSkill() {                                                       // as the leader asks him to
        auto& battle = *Hub->BattleClient;
        auto& leader = battle.Rules().Heroes().front();
        Stage.Run(1.5);
        EXPECT_TRUE(battle.Rules().GetHero(leader).HasEnoughTokens()) << "He says that his skill is ready.";
        Stage.Tap(battle.Hero(leader).Owner());
        Stage.Run(0.5);
        EXPECT_TRUE(Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty());
        Stage.Tap("SpecialAbility/Active");
        UsedSkill = true;
    }
    // Both stay false if a battle ends without its lesson, so the test notices when one was never
    // shown.
    bool HasAimed = false, UsedSkill = false;
};

}

TEST_F(Newcomer, IsToldAStoryFightsAndChoosesAHeroAndAName) {
    ASSERT_TRUE(Stage.RunUntil([&] { Hub->ThrowFailure(); return IsAt(ScreenType::Intro); }, 20));
    for (int page = 0; page < 4; page++) {
        Stage.Run(1);
        Stage.Tap("ProceedButton");
    }
    ASSERT_TRUE(Stage.RunUntil([&] { return bool(Hub->BattleClient); }, 20));
    Stage.Run(3);
    Fight();
    EXPECT_TRUE(HasAimed);
    Reach(ScreenType::InitialHeroSelection);
    Understand();
    auto heroes = Stage.At("InitialHeroSelection/HeroList").Get<Qor::Client::SnapList>();
    auto& finger = Stage.World.The<Qor::Platform::Input>();
    // Pressed as a bare point on the screen, because what is tested is that a touch on the
    // neighbor brings it to the middle: the index goes from 0 to 1. The page counter then leads
    // back to 0.
    finger.Press({560, 500});                                               // the next one waits at the rim
    finger.Release({560, 500});
    Stage.Run(1);
    EXPECT_EQ(heroes->GetIndex(*heroes->NearestItem()), 1);
    Stage.Tap(*Stage.At("InitialHeroSelection/PageCounter").Children()[0]);
    Stage.Run(1);
    EXPECT_EQ(heroes->GetIndex(*heroes->NearestItem()), 0);
    // The index is 1 as soon as the finger lets go, though the list hasn't come to rest. The tap
    // on OK follows without a frame between, and the hero nearest to the middle has to be the one
    // chosen.
    Stage.Drag("InitialHeroSelection/HeroList", {{-260, 0}});
    EXPECT_EQ(heroes->GetIndex(*heroes->NearestItem()), 1);
    Stage.Tap("InitialHeroSelection/OKButton");                             // while the list still runs
    EXPECT_TRUE(Stage.At("InitialHeroSelection/Background").Find("Water")->Active()) << "who stands in the middle is meant";
    // Moving the list afterwards must not open the choice again.
    heroes->CenterToItem(0);
    EXPECT_FALSE(CanTap("InitialHeroSelection/OKButton"));                  // the choice is made
    Reach(ScreenType::MainMenuNavigation);                                  // the heroes page, with the way into the next battle
    Understand();
    ChangeParty(2);
    Understand();
    Stage.Tap("MainMenuNavigation/QuestButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return bool(Hub->BattleClient); }, 20));
    Fight();
    EXPECT_TRUE(UsedSkill);
    Reach(ScreenType::DungeonReward);
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("LevelUp/OkButton"); }));
    Stage.Run(0.5);
    Stage.Tap("LevelUp/OkButton");
    Stage.Run(0.5);

    Stage.Tap("DungeonReward/HomeButton");
    Reach(ScreenType::MainMenuNavigation);
    Understand();
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::PlayerCreation); }));
    Stage.Tap("PlayerNameInput");
    // Blanks alone are no name, so AcceptButton stays closed. With "Mira " it opens, and the name
    // that is kept below is "Mira" without the blanks typed around it.
    Stage.World.The<Input>().Type("  ");
    Stage.Run(0.5);
    EXPECT_FALSE(CanTap("AcceptButton"));
    Stage.World.The<Input>().Type("Mira ");
    Stage.Run(0.5);
    EXPECT_TRUE(CanTap("AcceptButton"));
    Stage.Tap("AcceptButton");                                              // it also ends the writing
    ASSERT_TRUE(Stage.RunUntil([&] { return !Hub->ScreenHandler->IsWindowOpen(ScreenType::PlayerCreation); }));
    EXPECT_EQ(Game.Player().Name(), "Mira");
    EXPECT_FALSE(Game.Player().TimerChests().front().IsEmpty());
    Stage.Run(1);
    // Takes what was logged on the whole way from the intro to here. A single message fails the
    // test.
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

// The screens are busy with the pause when the battle is over.
TEST(Newcomers, MayTouchThePauseWithTheLastBlow) {
    // Starts right in the first battle. The empty TestBody is there because googletest leaves it
    // abstract, and the test wants to create such a player itself, several in a row. The other
    // local players below do the same.
    struct Hasty : Newcomer {
        Hasty() : Newcomer([](auto& state) { state.TutorialStage = "TutorialDungeon"; }) {}
        void TestBody() override {}
        // No engine or no room counts as won as well, so the loop below also ends if the rules
        // have already put the battle away. Otherwise it takes the final room with no monster left
        // alive.
        bool IsWon() const {
            auto* room = Game.BattleEngine() ? Game.BattleEngine()->Room() : nullptr;
            return !room || (room->FinalRoom && room->LiveMonsters().empty());
        }
    };
    // Each round takes a new player and lets 0, 1 or 2 frames pass between the victory and the
    // first touch, so that press and release meet the end of the battle at different points.
    for (int moment = 0; moment < 3; moment++) {                            // a touch takes two frames
        Hasty player;
        ASSERT_TRUE(player.Stage.RunUntil([&] { return player.CanMove() || player.CanTap("Tutorials/OKButton"); }, 30));
        while (!player.IsWon()) {
            player.Understand();
            if (player.CanMove()) player.TapMove();
            player.Stage.Frame();
        }
        // Understand can't close the lesson about aiming, as it has no OK button. An ordinary move
        // has to do it, unlike in Aim, where the monster is touched.
        EXPECT_TRUE(player.Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty()) << "He has struck without aiming.";
        for (int frame = 0; frame < moment; frame++) player.Stage.Frame();
        // Goes on touching the menu button whenever it can be reached, until the client has let go
        // of the battle. The player must arrive at the choice of a hero all the same.
        while (player.Hub->BattleClient) {
            if (player.CanTap("MenuButton/Button")) player.Stage.Tap(player.Stage.At("MenuButton/Button"));
            player.Stage.Frame();
            player.Hub->ScreenHandler->DisableWindow();
        }
        player.Reach(ScreenType::InitialHeroSelection);
    }
}

TEST(Newcomers, FightTheFirstBattleAgainWhenTheyGiveItUp) {
    struct Loser : Newcomer {
        Loser() : Newcomer([](auto& state) { state.TutorialStage = "TutorialDungeon"; }) {}
        void TestBody() override {}
        // The order matters. Between two battles there is no BattleClient, and CanMove turns that
        // case away before it is used. CanAct comes last, since an open lesson may have to be
        // closed first.
        bool MayAct() {
            if (!CanMove()) return false;
            Understand();
            return Hub->BattleClient->BattleControls->CanAct();
        }
    } player;
    ASSERT_TRUE(player.Stage.RunUntil([&] { return player.MayAct(); }, 30));
    // Sent straight to the controls, without the menu and its confirmation.
    player.Hub->BattleClient->BattleControls->Send(std::make_shared<GiveUpDungeonAction>());
    ASSERT_TRUE(player.Stage.RunUntil([&] { return !player.Hub->BattleClient; }, 30));
    // Nothing is tapped here but OK in lessons, so the second battle has to begin by itself.
    EXPECT_TRUE(player.Stage.RunUntil([&] { return player.MayAct(); }, 30)) << player.State();
    EXPECT_EQ(player.Stage.World.The<Audio>().Playlist("PlaylistController2").Volume(), 1) << "its music is back, too";
}

TEST(Newcomers, GoOnWhereTheyLeftTheGame) {
    // One stage at which the game was left, the screen that has to open on return and the lesson
    // that has to be shown there. Someone who left at FirstDungeon, for example, comes back to the
    // main menu and is told about "PartyEdit".
    struct Case { TutorialStage Stage; ScreenType Screen; const char* Slide; };
    Case cases[]{{TutorialStage::PlayerCreation, ScreenType::MainMenuNavigation, "Name"},
                 {TutorialStage::InitialHeroSelection, ScreenType::InitialHeroSelection, "storyslide3"},
                 {TutorialStage::TutorialDungeon, ScreenType::Battle, "tutorial1Room1"},
                 {TutorialStage::FirstDungeon, ScreenType::MainMenuNavigation, "PartyEdit"},
                 {TutorialStage::SecondDungeon, ScreenType::MainMenuNavigation, "Map1"}};
    for (auto& [stage, screen, slide] : cases) {
        SCOPED_TRACE(Qor::NameOf(stage));
        struct Return : Newcomer {
            // The state holds the stage as text, so the value is written by its name, just like
            // the plain strings in the other tests.
            explicit Return(TutorialStage stage) : Newcomer([stage](auto& state) { state.TutorialStage = Qor::NameOf(stage); }) {}
            void TestBody() override {}
        } player(stage);
        player.Reach(screen);
        EXPECT_TRUE(player.Stage.RunUntil([&] { return player.Meta().TutorialClient->CurrentTutorialSlideId() == TutorialSlideDataId(slide); }));
        EXPECT_THAT(player.Stage.Log.Take(), IsEmpty());
    }
}

TEST(Newcomers, MayWriteTheirNameWithoutAFinger) {
    struct Nameless : Newcomer {
        Nameless() : Newcomer([](auto& state) { state.TutorialStage = "PlayerCreation"; }) {}
        void TestBody() override {}
    } player;
    player.Reach(ScreenType::MainMenuNavigation);
    player.Understand();
    auto& input = player.Stage.World.The<Input>();
    // Enter on the empty field must leave the window open. If it were taken as an answer, "Mira"
    // would have nowhere to go and the name at the end would be wrong. The field is not tapped
    // first, so it has to take the keys by itself.
    for (auto* typed : {"", "Mira"}) {                                      // too early, and then his name
        input.Type(typed);
        player.Stage.Run(0.5);
        input.PressKey(Key::Enter);
        player.Stage.Run(1);
    }
    EXPECT_EQ(player.Game.Player().Name(), "Mira");
}

struct Apprentice : PlayedBattle {
    explicit Apprentice(const PlayerChange& change = {}) : PlayedBattle("apprentice", change) {}
    void TestBody() override {}
    // Closes the first lesson and opens the heroes page. The time decides what is met there: after
    // 1.5 seconds the leader's lesson is open, after 0.3 it is still to come, which leaves room
    // for something else to get in between.
    void GoToTheLeader(double time = 1.5) {                                 // who says that he can be trained
        Begin();
        Stage.Run(2);
        Stage.Tap("Tutorials/OKButton");
        Stage.Run(1);
        Stage.Tap("Navigation/Heroes");
        Stage.Run(time);
    }
};
TEST(Newcomers, GetTheGiftForTheirFirstTrainingOnce) {
    Apprentice first;
    // Read before Begin, as the gift arrives while the game starts.
    int32_t gold = first.Game.Player().Gold();
    first.Begin();
    first.Stage.Run(2);
    EXPECT_EQ(first.Game.Player().Gold(), gold + 5000);
    // The second player begins with what the server kept of the first, who has the gift but never
    // tapped OK. The gold must again be the old amount plus 5000, not plus 10,000.
    Apprentice again([&](auto& state) { state = Qor::Pb::Read<TestGame::PlayerState>(first.ServerState); });     // who was killed before he had read of it
    again.Begin();
    again.Stage.Run(2);
    EXPECT_EQ(again.Game.Player().Gold(), gold + 5000);
}
TEST(Newcomers, LearnHowToTrainFromTheirLeader) {
    Apprentice player;
    player.GoToTheLeader();
    // While the lesson is open, a card in the list can't be touched; the leader's slot can, and it
    // opens his page and ends the lesson.
    EXPECT_FALSE(player.Stage.IsWithinReach(*player.Stage.At("MainMenuNavigation/HeroList/Content").Children().front())) << "a spirit stands there";
    player.Stage.Tap("PartySlots/Slot1");
    player.Stage.Run(1);
    EXPECT_EQ(player.Meta().HeroInfo->CurrentHeroId(), player.Game.Metagame().PartyEngine->GetCurrentParty(PartyType::Normal).Leader());
    EXPECT_TRUE(player.Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty());
}

TEST(Newcomers, AreNotKeptOnTheWayToWhereTheyAre) {
    Apprentice player;
    player.Begin();
    player.Stage.Run(2);
    // The lesson still waits for its OK, which would send the player to the very page that is
    // opened here. Nothing is left to lead him to, so the lesson has to end instead of waiting for
    // a step already made.
    player.Meta().Navigation->OpenTab(Qor::Client::MainMenuPage::Heroes);   // a dialog may lead there, too soon
    player.Stage.Run(1);
    player.Stage.Tap("Tutorials/OKButton");
    player.Stage.Run(5);
    EXPECT_TRUE(player.Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty());
}

struct Named : Newcomer {                                                   // who has told his name, and is sent to the map
    Named() : Newcomer([](auto& state) { state.TutorialStage = "SecondDungeon"; }) {}
    void TestBody() override {}
};

// The way on is lit, and the rest waits.
TEST(Newcomers, FollowTheLitWayIntoTheirFirstDungeon) {
    Named player;
    player.Reach(ScreenType::MainMenuNavigation);
    player.Stage.Run(1);
    EXPECT_TRUE(player.Stage.IsWithinReach(player.Stage.At("StoryButton")));
    EXPECT_FALSE(player.Stage.IsWithinReach(player.Stage.At("SettingsButton")));
    player.Hub->NotificationHandler->Send(NotificationDataId("Events.Unlock"));            // it lies above
    // Goes back twice. The first time the notification is on top and is closed by it. The second
    // time just the lesson is left, and going back must not end it, nor must the tap in the corner
    // below.
    for (bool isAnswered : {false, true}) {
        EXPECT_EQ(player.Hub->NotificationHandler->IsAsking(), !isAnswered);
        player.Stage.Run(1);
        player.Stage.PressBack();
    }
    player.Stage.TapAt({8, 8});
    player.Stage.Run(5);
    // Still works after all this, so the lit way was neither lost nor blocked.
    player.Stage.Tap("StoryButton");
    player.Reach(ScreenType::Map);
    player.Stage.Run(5);
    EXPECT_EQ(player.Meta().TutorialClient->CurrentTutorialSlideId(), TutorialSlideDataId("Map3"));
    player.Stage.Tap("DungeonSelector/GoButton");
    player.Reach(ScreenType::Reinforcements);
    EXPECT_TRUE(player.Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty());
}

// A dialog may lead elsewhere, or a link.
TEST(Newcomers, AreLetGoWhenTheLitWayIsOutOfReach) {
    // Three ways out of the lesson: another screen, another tab of the main menu and the settings.
    // They are generic lambdas, given their player type by the function type of the array.
    std::function<void(Named&)> ways[] = {[](auto& player) { player.Hub->ScreenHandler->GoToScreen(ScreenType::Map); },
                                          [](auto& player) { player.Meta().Navigation->OpenTab(Qor::Client::MainMenuPage::Heroes); },
                                          [](auto& player) { player.Hub->ScreenHandler->GoToScreen(ScreenType::Settings); }};
    for (auto& leadElsewhere : ways) {
        Named player;
        player.Reach(ScreenType::MainMenuNavigation);
        player.Stage.Run(2);
        // Without an open lesson at this point, the empty id at the end would prove nothing.
        ASSERT_EQ(player.Meta().TutorialClient->CurrentTutorialSlideId(), TutorialSlideDataId("Map1"));
        leadElsewhere(player);
        player.Stage.Run(5);
        EXPECT_TRUE(player.Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty());
    }
}

// What was lit has moved, and something else lies in the frame that leads nowhere.
TEST(Newcomers, AreLetGoWhenAnythingElseComesIntoTheLight) {
    auto isTaught = [](auto& player) { return !player.Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty(); };
    // Tries both edges, since the frame may reach beyond its target above or below. Every try has
    // a new player, as the tap ends the lesson.
    for (bool isUpper : {false, true}) {
        Named player;
        player.Reach(ScreenType::MainMenuNavigation);
        player.Stage.Tap("StoryButton");
        player.Reach(ScreenType::Map);
        player.Stage.Run(1);
        ASSERT_TRUE(isTaught(player));
        auto& frame = player.Stage.At("Tutorials/HighlightArea1");
        auto rim = frame.Rect().Center();
        constexpr float border = 2;
        // Two units inside the edge. In a frame from 0 to 100 this is 98 for the upper rim and 2
        // for the lower one, so the point is within the light but far from the middle.
        rim.Y = isUpper ? frame.Rect().Max().Y - border : frame.Rect().Min.Y + border;
        // The rim is given in the frame's own coordinates. It goes to world coordinates first and
        // then through the frame's layer to pixels, which is what TapAt takes.
        player.Stage.TapAt(player.Stage.World.The<Qor::Platform::Screen>().PixelsOf(frame.Layer(), frame.ToWorld(rim)));
        player.Stage.Run(5);
        EXPECT_FALSE(isTaught(player)) << (isUpper ? "upper" : "lower") << " rim of the way into the dungeon";
        EXPECT_TRUE(player.IsAt(ScreenType::Map));
    }
}

// The light stays on the leader's card, and that is all that can be touched.
TEST(Newcomers, AreTaughtInAWindowOfAnySize) {
    Apprentice player;
    auto& window = player.Stage.World.The<Qor::Platform::Screen>();
    window.Resize({540, 960});
    player.GoToTheLeader();
    // Found once and kept, so the same card is asked after each change of the window.
    auto& card = *player.Hub->ScreenHandler->Screen(ScreenType::HeroCollection).Owner().Search("PartySlots/Slot1");
    // Somewhat wider, then broader than high, then back to the size at the start. The light has to
    // follow each time, because a card outside it can't be reached.
    for (auto size : std::vector<Vec2>{{600, 960}, {820, 520}, {540, 960}}) {
        window.Resize(size);
        player.Stage.Run(5);
        EXPECT_FALSE(player.Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty());
        EXPECT_TRUE(player.Stage.IsWithinReach(card)) << size.X;
    }
    player.Stage.Tap("PartySlots/Slot1");
    player.Stage.Run(1);
    EXPECT_TRUE(player.Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
}

TEST(Newcomers, SeeTheLightWhereItBelongsAfterADialog) {
    Apprentice player;
    auto& window = player.Stage.World.The<Qor::Platform::Screen>();
    window.Resize({540, 960});
    player.GoToTheLeader(0.3);                                              // he hasn't spoken yet
    // The dialog comes before the lesson. The window grows from 540 to 600 while the dialog lies
    // above, and only then is it closed. The tap on the slot gets through if the light fits the
    // new width.
    player.Hub->NotificationHandler->Send(NotificationDataId("Events.Unlock"));
    player.Stage.Run(1);
    window.Resize({600, 960});
    player.Stage.Run(1);
    player.Stage.PressBack();
    player.Stage.Run(1);
    ASSERT_FALSE(player.Hub->NotificationHandler->IsAsking());
    player.Stage.Tap("PartySlots/Slot1");
    player.Stage.Run(1);
    EXPECT_TRUE(player.Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
}

TEST(Newcomers, AreTaughtBesideANoteThatStays) {
    Apprentice player;
    player.GoToTheLeader(0.3);                                              // he hasn't spoken yet
    // Made on the spot and sent as data, not by an id. Unlike the dialog in the test before, it is
    // never answered, so the lesson has to work while the note is still there.
    Qor::Engine::NotificationData note;
    note.NotificationType = Qor::Engine::NotificationType::RequireConfirmation;
    player.Hub->NotificationHandler->Send(note);
    player.Stage.Run(1.5);
    player.Stage.Tap("PartySlots/Slot1");
    player.Stage.Run(1);
    EXPECT_TRUE(player.Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
}

// What is said after the first chest has its place in the main menu, though a link in the chest led elsewhere.
TEST(Newcomers, AreShownTheWayOnWhereItIs) {
    struct Return : Newcomer {
        Return() : Newcomer([](auto& state) {
            state.TutorialStage = "SecondDungeon";
            // The chest is already unlocked and takes the place of whatever the state held, so
            // TimerChestSlot01 opens it with one tap.
            auto chest = std::make_shared<Qor::Pb::Game::ChestState>();
            chest->ChestId = 1, chest->DataId = "Tutorial", chest->State = Qor::Pb::Game::ChestState::Status::Unlocked;
            state.TimerChests = {chest};
        }) {}
        void TestBody() override {}
    } player;
    player.Reach(ScreenType::MainMenuNavigation);
    player.Stage.Tap("TimerChestSlot01");
    player.Reach(ScreenType::ChestOpening);
    // Stands for the link in the chest: it leads from the opening straight to the place where the
    // hero can be found, past the main menu.
    player.Meta().HeroFindClient->OpenHeroFind(HeroDataId("FireBrakka1"));
    player.Stage.Run(1);
    player.Stage.Tap("FindHeroListItem/GoButton");
    player.Stage.Run(3);
    auto& tutorial = *player.Meta().TutorialClient;
    EXPECT_TRUE(tutorial.CurrentTutorialSlideId().IsEmpty()) << "it would frame what can be bought here";
    player.Stage.Tap("Navigation/Main");
    EXPECT_TRUE(player.Stage.RunUntil([&] { return tutorial.CurrentTutorialSlideId() == TutorialSlideDataId("Map1"); }));
}

TEST(Newcomers, AreSentToTheMapFromHomeOnly) {
    struct Trained : PlayedBattle {
        // With "storyslide6" taken from the list of lessons already shown, the veteran is due to
        // see it once more.
        Trained() : PlayedBattle("veteran", [](auto& state) { std::erase(state.TutorialsTriggered, "storyslide6"); }) {}
        void TestBody() override {}
    } player;
    // OpenTab needs the MetaClient, and it has to come before Begin so that the first page the
    // player sees is the heroes page and not home.
    player.Stage.RunUntil([&] { return player.Hub->MetaClient != nullptr; });
    player.Meta().Navigation->OpenTab(Qor::Client::MainMenuPage::Heroes);
    player.Begin();
    player.Stage.Run(1);
    auto& tutorial = *player.Meta().TutorialClient;
    EXPECT_TRUE(tutorial.CurrentTutorialSlideId().IsEmpty());
    player.Stage.Tap("Navigation/Main");
    EXPECT_TRUE(player.Stage.RunUntil([&] { return tutorial.CurrentTutorialSlideId() == TutorialSlideDataId("storyslide6"); }));
}

TEST_F(PlayedBattle, ALessonWaitsForItsActionWhateverElseIsDone) {
    Begin();
    Enter("dung1");
    ASSERT_TRUE(Meta().TutorialClient->OpenSlide(TutorialSlideDataId("SkillReady")));
    Stage.Run(2);
    // Height in the world of a point on the object: share 0 is its lower edge, 1 its upper one.
    // With Min.Y at -20 and a height of 40, they lie at -20 and 20 before ToWorld. World heights
    // can be compared between objects with different parents.
    auto yOf = [&](const char* name, float share) {
        auto& object = Stage.At(name);
        return object.ToWorld({0, object.Rect().Min.Y + share * object.Rect().Size.Y, 0}).Y;
    };
    EXPECT_GT(yOf("Tutorials/Description", 0), yOf("Total", 1)) << "It hides the cards.";
    EXPECT_GT(yOf("Tutorials/Hand/image", 0), yOf("Health Progress Bar", 1)) << "Its finger hides the party's health.";
    // An ordinary move is not what the lesson asks for, so it has to stay open. It closes when the
    // leader is touched, after his energy has been filled.
    TapMove();
    Stage.Run(2);
    EXPECT_EQ(Meta().TutorialClient->CurrentTutorialSlideId(), TutorialSlideDataId("SkillReady"));
    Hub->BattleClient->Rules().FillSkillEnergy();
    ASSERT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 20));
    Stage.Tap(Hub->BattleClient->Hero(Hub->BattleClient->Rules().Heroes().front()).Owner());
    Stage.Run(0.5);
    EXPECT_TRUE(Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty());
}

TEST_F(PlayedBattle, ALessonEndsWithItsBattle) {
    Begin();
    Enter("dung1");
    for (auto* step : {"TopMenu/MenuButton", "Settings/HomeButton"}) {
        Stage.Run(1);
        Stage.Tap(step);
    }
    Stage.Run(1);
    // Opened while the player is already being asked whether to leave. Its action can't be done
    // any more once the battle is over, so the lesson has to go with it.
    ASSERT_TRUE(Meta().TutorialClient->OpenSlide(TutorialSlideDataId("SkillReady")));      // with the last touch
    Stage.Tap("Notifications/YesButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 20));
    Stage.Run(5);
    EXPECT_TRUE(Meta().TutorialClient->CurrentTutorialSlideId().IsEmpty());
}

// The login itself may open something new. What the main menu says at its first look must not take its place.
TEST(Slides, OfTheLoginWaitForTheMenus) {
    struct Traveller : PlayedBattle {
        Traveller() : PlayedBattle("champion", [](auto& state) {
            // With the portal events still locked and all dungeons completed, the login has
            // something new to open. As "storyslide6" is due too, two lessons want to be shown at
            // once.
            state.PortalEventsUnlocked = false;
            std::erase(state.TutorialsTriggered, "storyslide6");
            for (auto& dungeon : state.DungeonProgression) dungeon->DungeonState = Qor::Pb::Game::DungeonProgressionState::ProgressionState::Completed;
        }) {}
        void TestBody() override {}
    } player;
    player.Begin();
    auto& tutorial = *player.Meta().TutorialClient;
    // The order is the point: first what the main menu says, then the news from the login. Closing
    // the first must bring up the second, not lose it.
    for (auto* slide : {"storyslide6", "PortalEvents1"}) {
        EXPECT_TRUE(player.Stage.RunUntil([&] { return tutorial.CurrentTutorialSlideId() == TutorialSlideDataId(slide); })) << slide;
        player.Stage.Run(1);
        player.Stage.Tap("Tutorials/OKButton");
    }
}

TEST_F(PlayedBattle, ASpeechBubbleStandsAboveTheHeroWhoSpeaks) {
    Begin();
    Enter("dung1");
    ASSERT_TRUE(Meta().TutorialClient->OpenSlide(TutorialSlideDataId("RuneUI")));
    Stage.Run(0.5);
    auto& hero = Hub->BattleClient->Hero(Hub->BattleClient->Rules().Heroes().front()).Owner();
    auto &bubble = Stage.At("Tutorials/SpeechBubble"), &area = Stage.At("Tutorials/HighlightArea1"), &tip = Stage.At("Tutorials/Tip");
    // The center in world coordinates, as hero and lesson don't share a parent. The frame has to
    // meet the hero within 1 unit, while the tip of the bubble may be up to 30 off to the side.
    auto middle = [](Object& object) { return object.ToWorld({object.Rect().Center().X, object.Rect().Center().Y, 0}); };
    EXPECT_NEAR(middle(area).X, middle(hero).X, 1);
    EXPECT_NEAR(middle(area).Y, middle(hero).Y, 1);
    EXPECT_NEAR(middle(tip).X, middle(hero).X, 30);
    EXPECT_GT(bubble.ToWorld({0, bubble.Rect().Min.Y, 0}).Y, hero.ToWorld({0, hero.Rect().Max().Y, 0}).Y);
}

TEST_F(PlayedBattle, ASlideFramesWhomItSpeaksOfAndNotTheSpeaker) {
    Begin();
    // Changes the slide in the configs themselves, before it is opened. The speaker becomes the
    // third hero while both frames point at the leader, so a mix-up of the two shows in the
    // positions.
    auto& slide = const_cast<TutorialSlideData&>(Game.Configs().tutorialSlideDatas.At(TutorialSlideDataId("RuneUI")));
    slide.SpeechBubbleAnchor = SpeechBubbleAnchor::BattleHero3;
    slide.HighlightAreas = {HighlightAreaAnchor::LeaderHero, HighlightAreaAnchor::LeaderHero};
    slide.SpeechBubbleTemplate = "Bold.1";                                  // it has a bubble of its own
    // The template "Bold.1" is looked for as SpeechBubbleBold1, without the dot. This entry
    // provides it as a copy of the ordinary bubble.
    Stage.World.The<Content>().AddFile("bold.xml", R"(<content><use id="Tutorial/SpeechBubbleBold1" from="Tutorial/SpeechBubble"/></content>)");
    Enter("dung1");
    ASSERT_TRUE(Meta().TutorialClient->OpenSlide(slide.Id));
    Stage.Run(0.5);
    auto middle = [](Object& object) { return object.ToWorld({object.Rect().Center().X, object.Rect().Center().Y, 0}).X; };
    auto hero = [&](size_t index) { return middle(Hub->BattleClient->Hero(Hub->BattleClient->Rules().Heroes()[index]).Owner()); };
    for (auto* area : {"Tutorials/HighlightArea1", "Tutorials/HighlightArea2"}) {
        EXPECT_TRUE(Stage.At(area).Active());
        EXPECT_NEAR(middle(Stage.At(area)), hero(0), 1);
    }
    // BattleHero3 counts from one, the list of heroes from zero, hence index 2. The leader is at
    // 0.
    EXPECT_NEAR(middle(Stage.At("SpeechBubbleBold1/Tip")), hero(2), 30);
}
