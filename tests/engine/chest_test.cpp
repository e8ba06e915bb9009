/*
 * Checks how a chest's unlock kind and time decide its first state, and how its content is counted
 * and written out as text. The first test builds chests directly on a test clock, while the second
 * works inside a whole test game.
 */
#include "engine/player/chest.h"

#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;

namespace {

TEST(Chest, LocksByItsKind) {
    struct Case {
        ChestUnlockType Type;
        int32_t UnlockTime;
        ChestStatus Status;
        bool HasTimer;
    };
    // A Timer chest is locked with a time of 60 but open at once with 0. A Free chest ignores its
    // 60, and an Extra chest is locked without having a timer.
    const Case cases[] = {
        {ChestUnlockType::Timer, 60, ChestStatus::Locked, true},    {ChestUnlockType::Timer, 0, ChestStatus::Unlocked, false},
        {ChestUnlockType::Free, 60, ChestStatus::Unlocked, false},  {ChestUnlockType::Key, 0, ChestStatus::Unlocked, false},
        {ChestUnlockType::Extra, 60, ChestStatus::Locked, false},
    };
    TestClock clock;
    for (auto& [type, unlockTime, status, hasTimer] : cases) {
        ChestData data;
        data.UnlockType = type;
        data.UnlockTime = unlockTime;
        Chest chest(3, data, {}, {}, clock);
        EXPECT_EQ(chest.Id(), ChestId("chest3"));
        EXPECT_EQ(chest.ChestStatus(), status) << Qor::NameOf(type);
        // ASSERT leaves the test if the timer is missing, because the lines below read through it.
        ASSERT_EQ(chest.Timer.has_value(), hasTimer) << Qor::NameOf(type);
        if (!hasTimer) continue;
        clock.Pass(1000);                                                   // waiting before the start does not count
        chest.BeginUnlock();
        EXPECT_EQ(chest.ChestStatus(), ChestStatus::Unlocking);
        EXPECT_EQ(chest.Timer->TimeUntilTarget(), 60);
    }
}

TEST(Chest, ContentIsCountedAndLogged) {
    TestGame game;
    auto& kind = game.Config().heroes.begin()->second;
    // The chest holds just the id, so the hero must be in the engine before ToString can print its
    // kind and name.
    game.Metagame().HeroEngine->Add(Hero(game.Config(), HeroId("h"), kind.Id, 1));
    ChestData data;
    data.Id = ChestDataId("wooden");
    Chest chest(1, data);
    chest.Gold = 50;
    chest.Items = {ItemDataId("potion"), ItemDataId("bomb")};
    chest.RuneShards = {{RuneShardType::Soul, 10}};
    chest.RareSummons = 3;
    // Gold counts once whatever its amount, and so does a stack of shards, while items and rare
    // summons count one by one: 1 + 2 + 1 + 3 = 7.
    EXPECT_EQ(chest.ContentCount(), 7);
    chest.Scrolls = {{ScrollType::Royal, Elements::Fire}};
    chest.Heroes = {HeroId("h")};
    EXPECT_EQ(chest.ToString(game.Metagame()),
              Qor::Format("<color=cyan>Chest</color> - wooden\nGold: 50\n<color=yellow>Items:</color>\npotion\nbomb\n"
                          "<color=blue>RunesShards:</color>\nSoulShard x10\n<color=green>Scrolls:</color>\nRoyal, Element: Fire\n"
                          "RareSummons: 3\n<color=blue>Heroes:</color>\n{0}, Name: {1}",
                          kind.Id, kind.Name()));
}

}
