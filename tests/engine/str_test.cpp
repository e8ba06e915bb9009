/*
 * Checks the text helpers: reading numbers, plurals and decimals, durations, shortened numbers,
 * letter case, sorting and the parameters of a link. Most tests are tables of input and expected
 * text. CountIn sets a language that outlasts the call, so a test that changes it has to leave
 * English behind for the tests after it. KeysAsTexts stands in for the translations and makes the
 * requested keys visible in the result.
 */
#include "core/format.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/language.h"
#include "engine/foundation/str.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Qor;
using namespace Qor::Engine;

namespace {

struct KeysAsTexts : ILocalization {                                               // every text is its key in brackets
    std::string GetLocalization(std::string_view key) const override {
        // For a key without a dot, find gives npos, and npos + 1 wraps round to 0, so the whole
        // key is the unit. An abbreviation is the unit's first letter, everything else the
        // bracketed key.
        auto unit = key.substr(key.find('.') + 1);
        return key.starts_with("abbreviation.") ? std::string(unit.substr(0, 1)) : Format("[{0}]", key);
    }
};

struct Language {                                                           // of the texts, for one test
    explicit Language(const char* locale) { CountIn(locale); }
    // Puts English back however the test ends, even when a failed ASSERT leaves it early.
    ~Language() { CountIn("EN"); }
};

TEST(Str, NumbersNameTheWrongText) {
    EXPECT_EQ(Str::ToInt(" -12"), -12);
    EXPECT_EQ(Str::ToLong("5000000000"), 5'000'000'000);
    EXPECT_EQ(Str::ToFloat("1.5"), 1.5f);
    EXPECT_TRUE(Str::ToBool(" tRUE "));
    EXPECT_FALSE(Str::ToBool("False"));
    EXPECT_THROW(Str::ToBool("1"), FormatError);
    // Five thousand million is a proper number but lies beyond the 2,147,483,647 of an int32_t, so
    // the error is an overflow and not a wrong format.
    EXPECT_THROW(Str::ToInt("5000000000"), std::overflow_error);
    try {
        Str::ToInt("12a");
        // Reached only if nothing was thrown; without it a ToInt that accepts "12a" would pass
        // unnoticed.
        FAIL();
    } catch (const FormatError& error) { EXPECT_STREQ(error.what(), "Input string was not in a correct format. s='12a'"); }
}

TEST(Str, WordsAndDecimalsGoWithTheirNumber) {
    struct Case { const char *Locale, *Half, *Text, *Numbers; };
    // The languages disagree on purpose: French counts 0 as singular, Russian has three forms and
    // uses the first again for 21, English has its singular for 1 alone. English stands last
    // because the loop leaves its last language set.
    for (auto& [locale, half, text, expected] : {Case{"FR", "x1,5", "{0} {0:jour|jours}", "0 jour, 1 jour, 2 jours, 5 jours, 21 jours"},
                                                 Case{"RU", "x1,5", "{0} {0:день|дня|дней}", "0 дней, 1 день, 2 дня, 5 дней, 21 день"},
                                                 Case{"EN", "x1.5", "{0} {0:day|days}", "0 days, 1 day, 2 days, 5 days, 21 days"}}) {
        CountIn(locale);
        EXPECT_EQ(Str::FormatDecimal(1.46f, "x{0:0.#}"), half);
        std::string counted;
        for (int number : {0, 1, 2, 5, 21}) counted += (counted.empty() ? "" : ", ") + Format(text, number);
        EXPECT_EQ(counted, expected);
    }
}

TEST(Str, Durations) {
    // Short leaves out a second unit that is zero, and seconds as soon as there are minutes;
    // TwoSignificant keeps two units even at zero; Full goes down to the seconds. 86700 is a day
    // and 300 seconds, so it reads "1d", "1d 0h" and "1d 0h 5m 0s".
    struct Case { int32_t Seconds; const char *Short, *TwoSignificant, *Full; };
    const Case cases[] = {
        {45, "45s", "45s", "45s"},          {-5, "-5s", "-5s", "-5s"},        {307, "5m", "5m 7s", "5m 7s"},
        {7200, "2h", "2h 0m", "2h 0m 0s"},  {3725, "1h 2m", "1h 2m", "1h 2m 5s"},
        {93784, "1d 2h", "1d 2h", "1d 2h 3m 4s"}, {86700, "1d", "1d 0h", "1d 0h 5m 0s"},
    };
    auto shown = [](int32_t seconds, bool showSeconds, bool longDescription, Str::TimeFormat format) {
        std::string text;
        return Str::AppendFormatToTime(text, KeysAsTexts(), seconds, showSeconds, longDescription, format);
    };
    for (auto& [seconds, brief, two, full] : cases) {
        EXPECT_EQ(shown(seconds, true, false, Str::TimeFormat::Short), brief);
        EXPECT_EQ(shown(seconds, true, false, Str::TimeFormat::TwoSignificant), two);
        EXPECT_EQ(shown(seconds, true, false, Str::TimeFormat::Full), full);
    }
    // With seconds hidden, 45 of them would leave nothing to show, so the text says less than a
    // minute. The space in front belongs to it.
    EXPECT_EQ(shown(45, false, false, Str::TimeFormat::Short), " < 1m");
    EXPECT_EQ(shown(45, false, true, Str::TimeFormat::Short), " < 1 [word.minutes]");
    EXPECT_EQ(shown(90000, true, true, Str::TimeFormat::Short), "1 [word.days] 1 [word.hours]");

    // Only the seconds get two digits unless Zeroes asks for all parts: 3725 is 1:2:05 or
    // 01:02:05. Full shows all four parts from the days down, otherwise leading parts that are
    // zero are left out.
    struct Clock { int32_t Seconds; bool Full, Zeroes; const char* Text; };
    const Clock clocks[] = {
        {3725, false, false, "1:2:05"}, {3725, false, true, "01:02:05"}, {45, false, false, "45"}, {90061, false, false, "1:1:1:01"},
        {59, true, false, "0:0:0:59"},  {59, true, true, "00:00:00:59"}, {3600, false, false, "1:0:00"},
    };
    for (auto& [seconds, full, zeroes, expected] : clocks) {
        std::string text;
        Str::FormatToClockTime(text, seconds, full, zeroes);
        EXPECT_EQ(text, expected);
    }

    // A space follows each unit except the seconds, so "1h " ends with one and the comparison
    // counts it. Seconds go missing beside hours, as in 3605, and when IncludeSeconds is false, as
    // in 125.
    struct English { int64_t Seconds; bool Long, IncludeSeconds; const char* Text; };
    const English english[] = {
        {0, true, true, ""}, {61, true, true, "1 minute 1 second"}, {3600, false, true, "1h "}, {90000, true, true, "1 day 1 hour "},
        {90000, false, true, "1d 1h "}, {3605, true, true, "1 hour "}, {125, true, false, "2 minutes "}, {5, false, true, "5s"},
        {65, true, true, "1 minute 5 seconds "},
    };
    for (auto& [seconds, longFormat, includeSeconds, text] : english)
        EXPECT_EQ(TimerFormat::Format(seconds, longFormat, includeSeconds), text);
}

TEST(Str, NumbersForPlayers) {
    struct Roman { int32_t Number; const char* Text; };
    for (auto [number, text] : {Roman{0, ""}, Roman{-3, ""}, Roman{40, "XL"}, Roman{1994, "MCMXCIV"}, Roman{4000, "MMMM"}})
        EXPECT_EQ(Str::ToRomanNumeral(number), text);
    // Padding by 2 means at least three digits, and by default at least two. Shortening starts at
    // 100,000 and cuts without rounding: 9,999,999 gives 9999t, and from 10,000,000 on millions
    // are used.
    struct Case { int32_t Number; const char *Padded, *Abbreviated; };
    const Case cases[] = {
        {0, "000", "0"}, {42, "042", "42"}, {1994, "1994", "1994"}, {-3, "-3", "-3"}, {99'999, "99999", "99999"},
        {100'000, "100000", "100t"}, {9'999'999, "9999999", "9999t"}, {10'000'000, "10000000", "10m"},
    };
    for (auto& [number, padded, abbreviated] : cases) {
        EXPECT_EQ(Str::ExtraZeroString(number, 2), padded);
        EXPECT_EQ(Str::FormatAbbreviateNumber(number, KeysAsTexts()), abbreviated);
    }
    EXPECT_EQ(Str::ExtraZeroString(7), "07");
    EXPECT_EQ(Str::ExtraZeroString(12), "12");
    std::string roman;
    Str::AppendFormatToRoman(roman, 12345);
    // MMCCCXLV is 2345: the ten thousands of 12345 are not written.
    EXPECT_EQ(roman, "MMCCCXLV");
    EXPECT_EQ(Str::FormatToMonth(KeysAsTexts(), 12, true), "[month.december]");
    EXPECT_EQ(Str::FormatToMonth(KeysAsTexts(), 13, true), "13");
}

TEST(Str, FollowsThePlayersLanguage) {
    // The letter after an apostrophe starts no new word, so the t in "don't" stays small.
    EXPECT_EQ(Str::ToTitleCase("rUNE of fire, don't"), "Rune Of Fire, Don't");
    EXPECT_EQ(Str::ToSentenceCase("éLAN Vital"), "Élan vital");
    EXPECT_EQ(Str::ReplaceKey("+X% of X", "X", 12.346f), "+12.35% of 12.35");
    std::vector<std::string> words = {"zebra", "Öl", "Apfel", "ofen"};
    auto order = [](auto& a, auto& b) { return Str::Compare(a, b) < 0; };
    std::sort(words.begin(), words.end(), order);
    // Ö sorts as a kind of o, and f comes before l. By bytes alone, Öl would land behind zebra.
    EXPECT_EQ(words, (std::vector<std::string>{"Apfel", "ofen", "Öl", "zebra"}));

    Language turkish("TR");
    EXPECT_EQ(Str::ToUpper("titan"), "TİTAN");
    // In Turkish Ç is a letter of its own after C, so Cibuti comes first although a precedes i.
    EXPECT_LT(Str::Compare("Cibuti", "Çad"), 0);
    EXPECT_EQ(NotificationDataId("Shop.TITAN").StringValueToLower(), "shop.titan");
    EXPECT_EQ(Str::ToLowerInvariant("ÉLAN I"), "élan i");
    EXPECT_EQ(Str::ReplaceKey("+X%", "X", 1.5f), "+1,5%");
    EXPECT_EQ(Str::ReplaceKey("+X%", "Y", 1.5f), "+X%");

    std::vector<HeroDataId> ids = {HeroDataId("hero10"), HeroDataId("hero9"), HeroDataId("hero2")};
    std::sort(ids.begin(), ids.end(), HeroDataIdComparer());
    // Digits in an id compare as a number; as plain text hero10 would come before hero2.
    EXPECT_EQ(ids, (std::vector<HeroDataId>{HeroDataId("hero2"), HeroDataId("hero9"), HeroDataId("hero10")}));
}

TEST(Str, Repairs) {
    std::string text = "ab \t ";
    EXPECT_EQ(Str::Trim(text), "ab");
    // No-break and ideographic spaces go as well, while the byte \xFF, which is no valid UTF-8, is
    // kept.
    EXPECT_EQ(Str::RemoveWhitespace(" a\u00A0b\u3000\tc\xFF "), "abc\xFF");

    struct Case { const char *Uri, *A, *B; };
    // Repeated names join their values with a comma, a bare name sets an empty one, and only the
    // first = divides. Reading stops at #, broken escapes such as %zz stay as they are, and + does
    // not become a space. A null A marks a link without parameters.
    const Case cases[] = {
        {"app://open?a=1&a=2&b", "1,2", ""}, {"app://open?a=1&a&&b=x=y#a=3", "", "x=y"},
        {"app://open?a=%41%2&b=1+%C3%A9%zz", "A%2", "1+é%zz"},
        {"app://open", nullptr, nullptr}, {"app://open#?a=1", nullptr, nullptr}, {"app://open?", nullptr, nullptr},
    };
    for (auto& [uri, a, b] : cases) {
        auto parameters = Str::DecodeQueryParameters(uri);
        EXPECT_EQ(parameters.Size(), a ? 2u : 0u) << uri;
        if (!a) continue;
        EXPECT_EQ(parameters.At("a"), a);
        EXPECT_EQ(parameters.At("b"), b);
    }
}

}
