/*
 * Plays battles through the client, from entering a dungeon until nothing of the fight is left.
 * The PlayedBattle tests follow one fight by taps, and LastBlow begins at the moment when the
 * rules have already won but the screen has not caught up. The BattlesByChance tests run many
 * fights and check that no objects pile up and that a battle survives the loss of its parts. Most
 * waits are bounded and print State() when they fail.
 */
#include "tests/support/battles_by_chance.h"

#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/battle/field_rewards.h"
#include "client/battle/monster_field.h"
#include "engine/config/dungeon_data.h"

#include <gmock/gmock.h>

#include <map>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

TEST_F(PlayedBattle, AFightIsShownFromTheEntryToTheEnd) {
    Begin();
    Enter("dung1");
    // The limit of 300 moves ends a fight that makes no headway; the check after the loop then
    // reports it.
    for (int moves = 0; !IsOver() && moves < 300; moves++) {
        TapMove();
        ASSERT_TRUE(Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30)) << State();
    }
    EXPECT_TRUE(IsOver());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

// The co_return is never reached, but it makes this a coroutine: the exception passes through the
// Routine, like a bundle that fails while it loads. Without it the call to OpenBundle itself would
// throw.
static Routine BreakDown() {
    throw std::runtime_error("This is no content bundle.");
    co_return;
}

TEST_F(PlayedBattle, WithoutItsSceneADungeonIsOfPlainStone) {
    Begin();
    // Replaced after Begin, so the failure meets what is opened from here on.
    Hub->OpenBundle = [](std::string) { return BreakDown(); };
    Enter("dung1");
    // Exactly two entries, in this order: the failure of the bundle, then the scene that could not
    // be found. The fight is entered all the same.
    EXPECT_THAT(Stage.Log.Take(), ElementsAre(HasSubstr("no content bundle"), "There is no scene 'Dungeon/emberwood'"));
}

TEST_F(PlayedBattle, ARunIsGivenUpInThePause) {
    Begin();
    Enter("dung1");
    Stage.Tap("MenuButton/Button");
    Stage.Run(0.5);
    EXPECT_EQ(Stage.TextOf("DungeonName"), Game.Configs().dungeons.At(DungeonId("dung1")).Name());
    Stage.Tap("Settings/HomeButton");
    Stage.Run(0.5);
    // Giving up a running fight has to be confirmed, and it leads to the main menu, not to the
    // rewards.
    Stage.Tap("Notifications/YesButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 30)) << State();
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::MainMenuNavigation);
}

struct LastBlow : PlayedBattle {                                            // it is still to be seen
    // Plays until the final room has no living monsters. isWon asks the rules, not the screen, and
    // is also tested while waiting, so the test starts before the client has left the battle. A
    // failed ASSERT here keeps GoogleTest from running the test body.
    void SetUp() override {
        Begin();
        Enter("dung1");
        auto isWon = [&] { return Game.BattleEngine()->Room()->FinalRoom && Game.BattleEngine()->Room()->LiveMonsters().empty(); };
        while (!isWon()) {
            TapMove();
            ASSERT_TRUE(Stage.RunUntil([&] { return isWon() || CanMove(); }, 30)) << State();
        }
    }
};

// The pause is opened after the victory and nobody closes it: the end of the battle has to take
// the window away.
TEST_F(LastBlow, ThePauseClosesWithTheLastRoom) {
    Stage.PressBack();
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::Settings); }, 1));
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 30)) << State();
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Settings));
}

// The chest is dropped by hand, so the test does not depend on luck. Leaving a won battle needs no
// confirmation here, and it must lead to the reward screen with the chest unopened.
TEST_F(LastBlow, WhoLeavesWhileAChestWaitsTakesItAlong) {
    DungeonRewards rewards;
    rewards.AddChest(RewardChest());
    Hub->BattleClient->FieldRewards->Drop(rewards, {});
    ASSERT_TRUE(Stage.RunUntil([&] { return CanOpenChest(); }, 30)) << State();
    Stage.Tap("MenuButton/Button");
    Stage.Run(0.5);
    Stage.Tap("Settings/HomeButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 10)) << State();
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::DungeonReward);
}

struct BattlesThatLeaveNothing : BattlesByChance, testing::WithParamInterface<size_t> {
    // Share 1 of 3 plays the dungeons 1, 4, 7 and so on; together the shares cover the list
    // without overlap.
    static constexpr size_t Shares = 3;                                     // played side by side
    using Objects = std::map<std::string, int>;
    // Maps a path to the number of objects that have it, since siblings of the same name share one
    // path. A skipped child is left out with all that is below it.
    Objects Count() const {                                                 // outside of pools, notes and the last result
        Objects all;
        // A lambda cannot name itself, so it is handed to itself as an argument.
        auto count = [&](auto& self, const Platform::Object& object) -> void {
            all[object.Path()]++;
            for (auto& child : object.Children())
                if (!child->Name.starts_with("Pool ") && child->Name != "DungeonReward" && child->Name != "Notifications") self(self, *child);
        };
        count(count, Stage.World.Root);
        return all;
    }
    // Reports growth only: a path that goes from 2 to 3 is listed, one that goes from 3 to 2 is
    // not.
    static std::vector<std::string> Added(const Objects& before, const Objects& now) {
        std::vector<std::string> added;
        for (auto& [path, count] : now)
            if (auto old = before.find(path); old == before.end() || old->second < count) added.push_back(path);
        return added;
    }
};

TEST_P(BattlesThatLeaveNothing, InEveryDungeon) {
    Begin();
    Objects before;
    auto dungeons = Dungeons();
    for (size_t i = GetParam(); i < dungeons.size(); i += Shares) {
        auto& dungeon = dungeons[i];
        SCOPED_TRACE(dungeon);
        // A dungeon that cannot be entered is passed over, provided that no battle was left
        // running.
        if (!EnterAny(dungeon)) {
            ASSERT_TRUE(IsOver()) << dungeon << ": " << State();
            continue;
        }
        ASSERT_TRUE(PlayOn()) << dungeon << ": " << State();
        Stage.Run(0.5);
        for (; CanTap("Tutorials/OKButton"); Stage.Run(0.5)) Stage.Tap("Tutorials/OKButton");           // what is said at the end
        // The measure is taken after the first battle, so what the client builds once and keeps is
        // not held against the later ones.
        if (before.empty()) before = Count();
        EXPECT_THAT(Added(before, Count()), IsEmpty()) << dungeon;
        ASSERT_THAT(Stage.Log.Take(), IsEmpty()) << dungeon;
    }
    // Keeps the test from passing when nearly everything was skipped: at a Slowness of 1 a share
    // has to enter 20.
    EXPECT_GE(Entered, 60 / Slowness / int(Shares));
}
INSTANTIATE_TEST_SUITE_P(OfTheGame, BattlesThatLeaveNothing, testing::Range(size_t(0), BattlesThatLeaveNothing::Shares));

// Whatever is destroyed or hidden while others wait for it, the battle goes on.
TEST_F(BattlesByChance, SurviveWhatVanishes) {
    Begin();
    for (int battles = 0; battles < 32 / Slowness; battles++) {
        ASSERT_TRUE(EnterAny("dung1")) << State();
        // Handed to PlayOn, to do harm while the fight goes on. The table is set anew on each
        // call, so a hidden one can come back. An object is destroyed only if it really carries
        // the id that was asked for.
        auto vanish = [&] {
            if (!Hub->BattleClient) return;
            auto& battle = *Hub->BattleClient;
            auto& table = *Stage.World.Root.Search("BattleScreen")->Parent();
            table.SetActive(!Chance(5));
            for (auto& id : battle.Rules().Heroes())
                if (auto& hero = battle.Hero(id); Chance(1) && hero.Id() == id) hero.Owner().Destroy();
            // Walks over a copy, because destroying monsters may change the list of ids.
            for (auto& id : std::vector(battle.MonsterField->Ids()))
                if (auto& monster = battle.Monster(id); Chance(1) && monster.Id() == id) monster.Owner().Destroy();
        };
        ASSERT_TRUE(PlayOn(vanish)) << battles << ": " << State();
    }
}

TEST_F(BattlesByChance, EndWithTheirComponentAtAnyMoment) {
    Begin();
    for (int battles = 0; battles < 24 / Slowness; battles++) {
        ASSERT_TRUE(EnterAny("dung1")) << State();
        // Between 0 and 59 frames, so the component may go right after the entry or in the middle
        // of a move.
        for (int frames = int(Random() % 60); frames > 0 && !IsOver(); frames--) Step();
        if (Hub->BattleClient) Hub->BattleClient->Owner().Destroy();
        // The rules outlive the component on the screen. With no client to play on, the battle is
        // given up directly, and the engine must then disappear.
        if (auto& battle = Game.BattleEngine()) {
            auto giveUp = std::make_shared<GiveUpDungeonAction>();
            giveUp->RoomIndex = battle->CurrentRoomIndex;
            battle->SendAction(std::move(giveUp));
        }
        ASSERT_TRUE(Stage.RunUntil([&] { return !Game.BattleEngine(); }, 30)) << battles;
        Stage.Run(0.5);
    }
}

}
}
