/*
 * Pins the texts of hero sources: both summons read alike, even with a flag set on the rare one,
 * and quote their id, while a chest leaves it bare.
 */
#include "engine/rules/heroes/hero_source.h"

#include <gtest/gtest.h>

using namespace Qor::Engine;

TEST(HeroSourceInfoTest, Texts) {
    const HeroSourceInfo unknown{HeroSourceInfo::UnknownSummon{{SummonDataId("basic")}}};
    const HeroSourceInfo rare{HeroSourceInfo::RareSummon{{SummonDataId("basic")}, true}};
    const HeroSourceInfo chest{HeroSourceInfo::Chest{ChestDataId("gold")}};
    EXPECT_EQ(unknown.ToString(), "HeroSource(Summon){SummonId: \"basic\"}");
    EXPECT_EQ(rare.ToString(), unknown.ToString());
    EXPECT_EQ(chest.ToString(), "HeroSource(Chest){ChestId: gold}");
}
