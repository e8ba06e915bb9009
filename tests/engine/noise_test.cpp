/*
 * Pins the seeded noise to exact numbers, for values, children, ranges, buckets, picks and orders.
 * A QorNoise keeps no position: asked again, the same one gives the same answer. RandomState is
 * what moves on, through children 0, 1, 2 and so on.
 */
#include "engine/foundation/noise.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

// The server draws the same numbers from the same seeds.
TEST(Noise, ValuesAndChildren) {
    QorNoise abc("abc");
    EXPECT_EQ(abc.Value(), 2845392438u);
    EXPECT_EQ(abc[0].Value(), 470458990u);
    EXPECT_EQ(abc["x"].Value(), 3882111452u);
    // A child's seed is its path as text, so typed ids and indices lead to the same noise as the
    // path written out.
    EXPECT_EQ(abc[HeroId("x")][-3].ToString(), QorNoise("abc.x[-3]").ToString());
    EXPECT_EQ(abc.ToString(), "QorNoise: seed=abc, value=2845392438]");
    RandomState random(abc);
    for (auto value : {470458990u, 1348028557u, 2982508546u}) EXPECT_EQ(random.Next().Value(), value);
}

TEST(Noise, DrawsBelow) {
    struct Case { const char* Seed; int32_t Max, Drawn; };
    const Case cases[] = {
        {"abc", 6, 0}, {"abc", 100, 38}, {"abc", 1, 0},
        {"b", 1500000000, 27479020}, {"b", 1073741824, 453737196}, {"p1", 1500000000, 448317997},      // first values rejected
    };
    for (auto& [seed, max, drawn] : cases) EXPECT_EQ(QorNoise(seed).Below(max), drawn) << seed << ' ' << max;

    QorNoise abc("abc");
    // 2845392438 leaves 8 when divided by 10, hence 10 + 8. The upper end is not drawn, yet equal
    // ends are allowed and give that number.
    EXPECT_EQ(abc.Between(10, 20), 18);
    EXPECT_EQ(abc.Between(7, 7), 7);
    // The draw below 100 is 38, which must be less than the percentage: 39 passes, 38 does not.
    EXPECT_TRUE(abc.WithPercentage(39));
    EXPECT_FALSE(abc.WithPercentage(38));
    EXPECT_TRUE(abc.WithChanceOf(1, 6));
    for (auto max : {0, -5}) EXPECT_THROW(abc.Below(max), std::logic_error);
    EXPECT_THROW(abc.Between(2, 1), std::logic_error);
}

TEST(Noise, Buckets) {
    const int32_t counts[] = {0, 38, 0, 1, 10};
    // The counts add up to 0, 38, 38, 39, 49, and 38 is first below the sum at index 3.
    EXPECT_EQ(QorNoise("abc").GetBucket(100, counts), 3);
    EXPECT_EQ(QorNoise("abc").GetBucket(100, std::span(counts, 2)), 2);      // beyond them all
}

TEST(Noise, PicksAndOrders) {
    const std::vector<char> letters = {'A', 'B', 'C', 'D', 'E'};
    EXPECT_THAT(QorNoise("abc").Permute(letters), ElementsAre('E', 'D', 'B', 'C', 'A'));
    EXPECT_THAT(QorNoise("xyz").Permute(letters), ElementsAre('B', 'D', 'C', 'A', 'E'));
    auto shuffled = letters;
    QorNoise("abc").Shuffle(shuffled);
    // This seed happens to leave the order as it was, though Permute changes it.
    EXPECT_EQ(shuffled, letters);
    QorNoise("xyz").Shuffle(shuffled);
    EXPECT_THAT(shuffled, ElementsAre('C', 'B', 'A', 'D', 'E'));

    // Comparing addresses shows that the element itself is handed out, not a copy.
    EXPECT_EQ(&QorNoise("abc").PickOne(letters), &letters[3]);
    EXPECT_EQ(QorNoise("abc").PickOne(std::vector<std::string>{"a", "b", "c", "d", "e"}), "d");
    EXPECT_THROW(QorNoise("abc").PickOne(std::vector<int>()), std::logic_error);
}

}
