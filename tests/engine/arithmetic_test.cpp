/*
 * Pins the number rules of combat and growth to single results, mainly where rounding, limits or
 * empty tables decide. The functions are pure: the tests call them with plain numbers and small
 * tables built on the spot.
 */
#include "engine/foundation/arithmetic.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

struct RecoveryRow { int32_t Rec, HealPct, HealPctBetweenRooms; };
struct DefenceRow { int32_t Defence; float DamageTaken; };

TEST(Arithmetic, Quotients) {
    struct Case { int32_t A, B, Up, Down; };
    // C++ division cuts towards zero, so negative values need care in one direction: -7 / 2 is -3
    // up but -4 down. With 2147483647, adding 99 before dividing would overflow.
    for (auto [a, b, up, down] : {Case{7, 2, 4, 3}, Case{-7, 2, -3, -4}, Case{250, 100, 3, 2}, Case{-250, 100, -2, -3}, Case{0, 100, 0, 0},
                                  Case{200, 100, 2, 2}, Case{2147483647, 100, 21474837, 21474836}}) {
        EXPECT_EQ(CeilDivide(a, b), up) << a;
        EXPECT_EQ(FloorDivide(a, b), down) << a;
    }
    EXPECT_EQ(CeilPercentage(2'000'000'000, 50), 1'000'000'000);
}

TEST(Arithmetic, LeveledValuesRoundInSinglePrecision) {
    struct Case { int32_t Max, Min, Level, MaxLevel, Value; };
    // The first case is 99 * 5 / 9, exactly 55; single precision lands just above it and rounding
    // up gives 56. Levels outside the range are clamped, and a maximum level of 1 gives the full
    // value instead of dividing by zero.
    for (auto [max, min, level, maxLevel, value] : {Case{99, 0, 6, 10, 56}, Case{99, 5, 1, 10, 5}, Case{99, 5, 0, 10, 5},
                                                    Case{99, 5, 12, 10, 99}, Case{99, 5, 1, 1, 99}})
        EXPECT_EQ(CalculateLeveledValue(max, min, level, maxLevel), value) << level;
}

TEST(Arithmetic, Damage) {
    struct Case { int32_t Strength; AttackEffectiveness Effectiveness; int32_t Damage; };
    // The rows fit factors of 1.35 and 0.65 with halves going to the even number: 13.5 gives 14,
    // 40.5 gives 40, 6.5 gives 6 and 19.5 gives 20.
    const Case cases[] = {
        {10, AttackEffectiveness::Good, 14}, {30, AttackEffectiveness::Good, 40},   {101, AttackEffectiveness::Good, 136},
        {10, AttackEffectiveness::Bad, 6},   {30, AttackEffectiveness::Bad, 20},    {30, AttackEffectiveness::Neutral, 30},
    };
    for (auto& [strength, effectiveness, damage] : cases) EXPECT_EQ(GetDamage(strength, effectiveness), damage) << strength;
    EXPECT_THROW(GetDamage(1, AttackEffectiveness(3)), std::invalid_argument);
    EXPECT_EQ(ApplyMonsterDefence(100, 40, 0), 60);
    // The 30 takes 30 % off the defence: 40 becomes 28, and 72 gets through. Damage never falls
    // below 1.
    EXPECT_EQ(ApplyMonsterDefence(100, 40, 30), 72);
    EXPECT_EQ(ApplyMonsterDefence(10, 40, 0), 1);
}

TEST(Arithmetic, MonsterShields) {
    struct Case { int32_t Damage, Shield; bool Overflow; int32_t Passed, Left; };
    // Without overflow a breaking shield swallows the rest, but a shield of 0 stops nothing.
    for (auto [damage, shield, overflow, passed, left] : {Case{30, 50, true, 0, 20}, Case{80, 50, true, 30, 0}, Case{80, 50, false, 0, 0},
                                                          Case{-5, 50, true, 0, 50}, Case{30, 0, false, 30, 0}}) {
        auto result = ApplyMonsterShield(damage, shield, overflow);
        EXPECT_EQ(result.Damage, passed) << damage;
        EXPECT_EQ(result.NewShield, left) << damage;
    }
}

TEST(Arithmetic, Recovery) {
    std::vector<RecoveryRow> table = {{0, 50, 10}, {100, 100, 20}, {200, 120, 30}};
    struct Case { int32_t Rec, Healed; };
    // 150 lies halfway between 100 % and 120 %: 33 * 1.1 = 36.3, rounded up to 37. Above the table
    // the last slope goes on (300 gives 140 %), below it the first row holds.
    for (auto [rec, healed] : {Case{150, 37}, Case{300, 47}, Case{-10, 17}, Case{100, 33}})
        EXPECT_EQ(ApplyRec(rec, 33, table), healed) << rec;
    EXPECT_EQ(ApplyRecBetweenBattles(150, 100, table), 25);
    table.resize(1);
    EXPECT_EQ(ApplyRec(500, 33, table), 17);
    table.clear();
    EXPECT_EQ(ApplyRec(500, 33, table), 33);
}

TEST(Arithmetic, HeroDefence) {
    OrderedMap<int32_t, DefenceRow> table;
    EXPECT_EQ(CalculateDefencePercentage(50, table), 100);
    // Added out of order on purpose: the map keeps that order, so the lookup can't rely on sorted
    // rows. Unlike recovery, values above the table stay at its last row.
    for (auto row : {DefenceRow{200, 70}, DefenceRow{0, 100}, DefenceRow{100, 80}}) table.Add(row.Defence, row);
    struct Case { int32_t Defence; float Percentage; };
    for (auto [defence, percentage] : {Case{-5, 100}, Case{0, 100}, Case{50, 90}, Case{100, 80}, Case{150, 75}, Case{250, 70}})
        EXPECT_EQ(CalculateDefencePercentage(defence, table), percentage) << defence;
    // Defence 100 takes off 20 %, of which 30 % is ignored, leaving 14 %: 200 becomes 172.
    EXPECT_EQ(ApplyPlayerDefence(200, 100, table, 30), 172);
    EXPECT_EQ(ApplyPlayerDefence(-200, 100, table, 30), 0);
}

}
