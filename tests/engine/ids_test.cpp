/*
 * Pins down id values: equality and hash follow the case-sensitive text, not the id type, a null
 * pointer throws, and builders put their prefix in front.
 */
#include "engine/foundation/ids.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;

namespace {

TEST(Ids, CompareByTheirTextAlone) {
    HeroId hero("a");
    EXPECT_EQ(hero, DungeonId("a"));
    EXPECT_NE(hero, HeroId("A"));
    EXPECT_EQ(std::hash<HeroId>()(hero), std::hash<DungeonId>()(DungeonId("a")));
    EXPECT_TRUE(HeroId("").IsEmpty());
    EXPECT_EQ(HeroId(), DungeonId());
    const char* absent = nullptr;
    EXPECT_THROW(HeroId{absent}, std::invalid_argument);
}

TEST(Ids, Builders) {
    EXPECT_EQ(ChestId::CreateFromInt(-2), ChestId("chest-2"));
    auto first = HeroId::CreateUnique("pvp_hero"), second = HeroId::CreateUnique("pvp_hero");
    EXPECT_NE(first, second);
    // A version 4 UUID follows the prefix, hence the fixed 4 and the [89ab].
    EXPECT_THAT(first.StringValue(), testing::MatchesRegex("pvp_hero-[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
}

}
