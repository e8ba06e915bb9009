/*
 * Checks the rules of the map: how progress opens dungeons and areas, when star chests fall due,
 * and which chests, heroes and rare monsters a dungeon can yield. Random results come from a
 * QorNoise that is indexed by keys such as the run, so the same keys give the same draw and a test
 * can name the result or repeat the draw itself. The tests change the config of their own TestGame
 * in place and then ask the engine, so the order of the changes within a test matters.
 */
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/config/quest_data.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/dungeon_monsters.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

#include <set>

using namespace Qor;
using namespace Qor::Engine;
using enum DungeonDifficulty;
using testing::ElementsAre;

namespace {

TEST(Map, LeadsFromAreaToArea) {
    TestGame game;
    auto& map = *game.Metagame().DungeonEngine;
    AreaDataId first("area1"), second("area2");
    map.InitProgression();
    EXPECT_EQ(map.GetArea(first)->GetAreaState(), DungeonState::Open);
    EXPECT_EQ(map.GetCurrentAreaId(), first);
    EXPECT_EQ(map.GetCurrentDungeonId(), DungeonId("dung5"));
    EXPECT_EQ(map.CountDungeonsCompleted(Normal), 4);
    EXPECT_EQ(map.GetCompletedDungeonsCount(), 0); // the first one was won with continues
    map.SetDungeonState(DungeonId("dung1"), DungeonState::Completed);
    EXPECT_EQ(map.GetCompletedDungeonsCount(), 1);
    EXPECT_EQ(map.GetMapStarCount(), 0);

    map.SetDungeonState(DungeonId("dung5"), DungeonState::CompletedWGems);
    map.SetDungeonState(DungeonId("dung6"), DungeonState::Open);
    // Stored before InitProgression runs again below. The win in dung5 was one with gems, and the
    // area still counts as completed and brings its star.
    map.WriteDungeonProgression();
    game.Player().AddAchievement(AchievementDataId("Completearea1"), AchievementStage::InProgress, 0);
    game.Config().achievements.Add(AchievementDataId("Completearea1")).Type = AchievementType::Persistent;
    // Drops what was told so far, so that the check below sees nothing but the event from
    // InitProgression, which finds area1 done and moves its achievement.
    game.Told();
    map.InitProgression(); // the next login
    EXPECT_THAT(game.Told(), ElementsAre("AchievementProgressionEvent"));
    EXPECT_EQ(map.GetArea(first)->GetAreaState(), DungeonState::Completed);
    EXPECT_EQ(map.GetMapStarCount(), 1);
    EXPECT_EQ(map.GetArea(first)->GetAreaState(Nightmare), DungeonState::Open);
    EXPECT_EQ(map.GetArea(first)->GetAreaState(Hell), DungeonState::Locked);
    EXPECT_EQ(map.GetCurrentAreaId(), second);
    EXPECT_EQ(map.GetCurrentDungeonId(), DungeonId("dung6"));
    EXPECT_EQ(map.GetCurrentDungeonId(AreaDataId()), DungeonId());

    auto& way = game.Config().worlds.At(game.Config().globals->InitialWorldId).AreaIds;
    way.insert(way.begin() + 1, AreaDataId("of tomorrow"));
    EXPECT_EQ(map.GetCurrentAreaId(), second) << "the way leads past what nobody knows yet";
}

TEST(Map, StarChestsAskForMoreAndMore) {
    struct Case {
        int32_t Claimed, UsedUp, Required;
    };
    // The requirements are steps that add up, and the last step repeats once the list is at its
    // end: four chests have used 10 + 15 + 20 + 20 = 65 stars, and the fifth is due at 65 + 20 =
    // 85.
    for (auto [claimed, usedUp, required] : {Case{0, 0, 10}, {1, 10, 25}, {2, 25, 45}, {4, 65, 85}}) {
        TestGame game("veteran", [&](auto& state) { state.StarChestsClaimedCount = claimed; });
        game.Config().globals->StarChestRequirements = {10, 15, 20};
        EXPECT_EQ(game.Metagame().DungeonEngine->GetClaimedMapStarCount(), usedUp);
        EXPECT_EQ(game.Metagame().DungeonEngine->GetRequiredMapStarCount(), required);
    }
}

TEST(Map, TheNoiseOfARunDecidesItsChest) {
    TestGame game("veteran", [](auto& state) { state.Id = "p7"; });
    game.Config().globals->ChestRarityChances = {600, 300, 80, 15};
    auto& map = *game.Metagame().DungeonEngine;
    DungeonId dungeon("dung1");
    // Run numbers that fit this player, dungeon and list of chances. A change to one of these, or
    // to the way the noise is drawn, can move the chests to other runs.
    const std::pair<int32_t, const char*> cases[] = {
        {2, ""}, {7, "WayCommon"}, {18, "WayRare"}, {31, "WayEpic"}, {141, "WayLegendary"}};
    for (auto& [run, chest] : cases)
        EXPECT_EQ(map.GetDungeonChestDropId(*map.GetDungeon(dungeon)->Data, game.Metagame().NewPlayerNoise()[dungeon][run]),
                  ChestDataId(chest))
            << run;
}

// A hero of the group that was drawn, else one of the pools.
TEST(Map, HeroesOfADungeon) {
    TestGame game;
    auto& map = *game.Metagame().DungeonEngine;
    DungeonId dungeon("goldrush1"); // Light pools, a golem in its last room, a rare golem
    auto all = map.GetAllHeroDropsInDungeon(dungeon);
    ASSERT_FALSE(all.empty());
    auto& chances = game.Config().globals->VideoAdDungeonHeroChances;
    QorNoise noise("a run");
    // An empty list turns the draw off, while {0, 0} below draws no group and still ends at a hero
    // of the pools.
    chances.clear();
    EXPECT_FALSE(map.TryGetRandomHeroDropInDungeon(dungeon, noise));
    for (auto& group : {std::vector{1000, 0, 0}, {0, 1000, 0}, {0, 0, 1000}, {0, 0}}) {
        chances = group;
        auto hero = map.TryGetRandomHeroDropInDungeon(dungeon, noise);
        ASSERT_TRUE(hero);
        EXPECT_THAT(all, testing::Contains(*hero));
    }
    chances = {1000};
    EXPECT_FALSE(map.TryGetRandomHeroDropInDungeon(DungeonId("titan"), noise)); // has no pools
    // Each monster now leads to a hero the config does not have, so the list is empty and the draw
    // finds nobody, even with a chance of 1000.
    for (auto& [id, monster] : game.Config().monsters) monster->CaptureId = HeroDataId("later");
    EXPECT_THAT(map.GetAllHeroDropsInDungeon(dungeon), testing::IsEmpty()) << "nobody knows him";
    EXPECT_FALSE(map.TryGetRandomHeroDropInDungeon(dungeon, noise));
}

TEST(Map, RareMonstersMayBeThoseOfAPoolAndMayStayAway) {
    TestGame game;
    auto& conf = game.Config();
    auto& dungeon = conf.dungeons.At(DungeonId("goldrush1"));
    auto& pool = conf.monsterPools.begin()->second;
    // The pool is entered under its own id as if it were a monster, and GetMonstersInDungeon lists
    // the pool's members for it.
    dungeon.RareMonsters = {MonsterDataId(pool.Id.StringValue())};
    dungeon.ChanceToAppear = {100};
    EXPECT_EQ(GetMonstersInDungeon(conf, dungeon).back().Id, pool.MonsterIds.back());
    auto come = [&](int32_t run) {
        // The room brings no monsters of its own, so whoever comes is the rare one.
        return Room::CreateMonstersNormal(game.Metagame(), QorNoise("a run")[run], dungeon, RoomData(), false);
    };
    // {0, 1} puts its weight on a second place, but the dungeon has one rare monster so far, so
    // nobody comes for it either.
    for (auto& nobody : {std::vector{0}, {0, 1}}) {
        dungeon.RareChances = nobody;
        EXPECT_THAT(come(0), testing::IsEmpty());
    }
    // This second entry is also the pool's first member, so it adds no new id to the set that is
    // counted below.
    dungeon.RareMonsters.push_back(pool.MonsterIds[0]);
    dungeon.RareChances = {1, int32_t(pool.MonsterIds.size()) - 1};
    std::set<std::string> seen;
    for (int32_t run = 0; run < 200; run++) {
        auto monsters = come(run);
        ASSERT_EQ(monsters.size(), 1u);
        seen.insert(monsters[0].StringValue());
    }
    EXPECT_EQ(seen.size(), pool.MonsterIds.size()) << "each of the pool comes some time";

    dungeon.RareChances.clear();
    // Repeats the engine's draw on the two entries as they stand, with the pool not unfolded.
    // Where it hits the plain monster, the room must bring that one. Were the pool unfolded before
    // the draw, its members would take up places of their own and the two picks would come apart.
    for (int32_t run = 0; run < 20; run++)
        if (auto& drawn = QorNoise("a run")[run]["RareMonster"].PickOne(dungeon.RareMonsters); drawn == pool.MonsterIds[0])
            EXPECT_EQ(come(run), std::vector{drawn}) << "a pool takes no more places than a monster";
}

}
