/*
 * Pins the core's value helpers to exact results: enum names and sets of flags, formatting and
 * reading of numbers, inflating of compressed bytes, and a map that keeps insertion order. The
 * sample enums declared first serve both enumeration tests and one formatting case. The tests
 * share no objects, but the formatting test sets the locale of the whole process and leaves it
 * set.
 */
#include "core/enumeration.h"
#include "core/ordered_map.h"
#include "core/zlib_helper.h"

#include <gtest/gtest.h>

#include <clocale>
#include <limits>

using namespace Qor;

namespace {

// Names without a value count on from the one before, so None is 0 here and in Wide, and Stat,
// which starts at -1, has Unknown at 0 and Health at 1.
FLAGS(Colours, int32_t, None, Red = 1, Green = 2, Blue = 4, All = 7)
ENUM(Stat, int32_t, All = -1, Unknown, Health, Attack = 0x10)
FLAGS(Wide, uint64_t, None, Low = 1, High = 0x8000000000000000)

TEST(Enumeration, NamesAndTexts) {
    EXPECT_EQ(NameOf(Stat::Health), "Health");
    EXPECT_EQ(NameOf(Stat(99)), "99");
    EXPECT_EQ(NameOf(Colours::Blue | Colours::Red), "Red, Blue");
    EXPECT_EQ(NameOf(Colours::None), "None");
    // 9 is Red plus a bit 8 that has no name, so the whole value is printed as a number rather
    // than as a partial list.
    EXPECT_EQ(NameOf(Colours(9)), "9");
    EXPECT_EQ(NameOf(Wide::High | Wide::Low), "Low, High");
    EXPECT_EQ(ParseEnum<Stat>("All"), Stat::All);
    EXPECT_EQ(ParseEnum<Stat>(" Attack "), Stat(16));
    EXPECT_EQ(ParseEnum<Stat>(""), Stat::Unknown);
    EXPECT_EQ(ParseEnum<Stat>("99"), Stat(99));
    EXPECT_EQ(ParseEnum<Colours>("Red,Green"), Colours(3));
    EXPECT_EQ(ParseFlags<Colours>(std::vector<std::string>{"Red", "Blue"}), Colours(5));
    // Sharing one bit is enough for GetFlags: All (7) is listed for 5 although Green is missing.
    // Enumerate, tested below, gives single bits only.
    EXPECT_EQ(GetFlags(Colours::Red | Colours::Blue), (std::vector{Colours::Red, Colours::Blue, Colours::All}));
    EXPECT_TRUE(GetFlags(Colours::None).empty());
    EXPECT_EQ(CombineFlags(std::vector{Colours::Red, Colours::Blue}), Colours(5));
    // 4294967297 is 2^32 + 1 and would turn into Red if it were cut to 32 bits. A lone blank is
    // refused, although the empty text gives the zero value.
    for (auto wrong : {"red", "Red, Pink", " ", "Red,", "4294967297"}) EXPECT_THROW(ParseEnum<Colours>(wrong), std::invalid_argument) << wrong;
}

TEST(Enumeration, SetsOfFlags) {
    constexpr Colours none = Colours::None, blue = Colours::Blue, redBlue = Colours(5), all = Colours::All;
    EXPECT_TRUE(HasAll(redBlue, none) && HasAll(redBlue, blue) && !HasAll(redBlue, all));
    EXPECT_TRUE(!LacksAny(redBlue, none) && LacksAny(redBlue, all));
    EXPECT_TRUE(LacksAll(redBlue, none) && LacksAll(redBlue, Colours::Green) && !LacksAll(redBlue, all));
    EXPECT_TRUE(HasOne(Wide::High) && !HasOne(redBlue) && !HasOne(none));
    EXPECT_EQ(Enumerate(redBlue), (std::vector{Colours::Red, Colours::Blue}));
    EXPECT_EQ(Enumerate(Wide::High | Wide::Low), (std::vector{Wide::Low, Wide::High}));
    EXPECT_EQ(First(redBlue), Colours::Red);
    EXPECT_EQ(First(none), none);
}

TEST(Formatting, IsTheSameEverywhere) {
    // German writes a decimal comma, so any step that followed the C locale would show up as
    // "1,5".
    std::setlocale(LC_ALL, "de_DE.UTF-8");
    struct Case { const char* Format; Value Argument; const char* Text; };
    // Halves round away from zero (12.5 % becomes 13 %), and a negative value that rounds to zero
    // loses its sign. A format that can't be read comes back unchanged, including a width of
    // -2147483648, whose positive counterpart doesn't fit an int32_t.
    const Case cases[] = {
        {"{0}-{0}", 3, "3-3"}, {"{0}", 1.5f, "1.5"}, {"{0}", 0.1f, "0.1"}, {"{0}", 1e10, "10000000000"}, {"{0}", 1e10f, "1E+10"},
        {"{{{0}}}", true, "{True}"}, {"{0,5}|", 42, "   42|"}, {"{0,-5}|", "ab", "ab   |"}, {"{0}", Colours(3), "Red, Green"},
        {"{0:P0}", 0.45f, "45 %"}, {"{0:P0}", 0.125, "13 %"}, {"{0:P2}", 12.5, "1,250.00 %"}, {"{0:X2}", 10, "0A"}, {"{0:X2}", 255, "FF"},
        {"{0:0}", 2.5f, "3"}, {"{0:0}", -0.4f, "0"}, {"{0:0.0}", 2, "2.0"}, {"{0:0.00}", 1.005, "1.01"}, {"{0:0.#}", 0.96f, "1"},
        {"{0:0.##}", 12.3456f, "12.35"}, {"{0:0.###}", 0.0004, "0"}, {"{0:0.#}", -9.96, "-10"}, {"{0}", Value(), ""},
        {"{0} {0:day|days}", 1, "1 day"}, {"{0} {0:day|days}", 2, "2 days"}, {"{0:day|days}", 1.5f, "days"}, {"{0:day|days}", "1", "day"},
        {"{0:day|days}", "1e300", "days"}, {"{0,-2147483648}", 1, "{0,-2147483648}"},
        {"{0", 1, "{0"}, {"{1}", 1, "{1}"}, {"}", 1, "}"}, {"{0,99999}", 1, "{0,99999}"}, {"{x}", 1, "{x}"}, {"{0:Q}", 1, "{0:Q}"},
    };
    for (auto& [format, argument, text] : cases) EXPECT_EQ(Format(format, argument), text) << format;
}

TEST(Numbers, AreReadStrictly) {
    EXPECT_EQ(ParseNumber<int32_t>(" -12 "), -12);
    EXPECT_EQ(ParseNumber<int32_t>("+7"), 7);
    EXPECT_EQ(ParseNumber<float>("1.25"), 1.25f);
    for (auto wrong : {"", "12a", "1,5", "+-3", "0x1"}) EXPECT_THROW(ParseNumber<int32_t>(wrong), FormatError) << wrong;
    EXPECT_THROW(ParseNumber<int32_t>("2147483648"), std::overflow_error);
    EXPECT_EQ(TryParseNumber<int64_t>("x"), std::nullopt);
}

TEST(CompressedBytes, DoNotFillTheMemory) {
    std::string record(4 << 20, 'r');
    EXPECT_EQ(InflateWhole(ZlibHelper().Deflate(record)), record);
    // The limit of InflateWhole lies somewhere between the 4 MiB accepted above and these 200 MiB,
    // which deflate to a tiny input because they repeat one letter.
    EXPECT_THROW(InflateWhole(ZlibHelper().Deflate(std::string(200 << 20, 'r'))), std::runtime_error);
}

TEST(OrderedMapTest, KeepsItsOrderAndItsElements) {
    OrderedMap<std::string, int> map;
    int& first = map.Add("z", 1);
    // `first` must still refer to the element of "z" after a hundred insertions, an erasure and a
    // Set, so elements may not move when the map grows.
    for (int i = 0; i < 100; i++) map.Add(std::to_string(i), i);
    map.Erase("0");
    map.Set("z", 5);
    EXPECT_EQ(first, 5);
    EXPECT_EQ(map.begin()->first, "z");
    EXPECT_EQ(std::next(map.begin())->first, "1");
    EXPECT_THROW(map.Add("z", 2), std::invalid_argument);
    try {
        map.At("absent");
        FAIL();
    } catch (const std::out_of_range& error) {
        EXPECT_NE(std::string(error.what()).find("absent"), std::string::npos);
    }
    auto copy = map;
    copy.Erase("z");
    EXPECT_TRUE(map.Contains("z"));
    // 101 were added; "0" is gone from both maps and "z" from the copy alone.
    EXPECT_EQ(copy.Size(), 99u);
}

}
