/*
 * Checks that a language chosen by number wins over the device's locale, that -1 leaves the choice
 * to the device, and that the seven short day names stay distinct.
 */
#include "engine/foundation/language.h"

#include <gtest/gtest.h>
#include <unicode/locid.h>

#include <set>

using namespace Qor::Engine;

namespace {

TEST(Language, IsThePlayersChoiceOrElseTheDevices) {
    struct Case { const char* Device; int32_t Chosen; const char *Name, *Locale; };
    // 14 gives French even on a German-speaking device. Dutch keeps its own name but gets the
    // locale EN.
    const Case cases[] = {
        {"fr_CA", -1, "French", "FR"}, {"de_AT", 14, "French", "FR"},  {"pt_BR", -1, "Portuguese", "PT"},
        {"nl_NL", -1, "Dutch", "EN"},  {"ja_JP", 37, "Turkish", "TR"}, {"en_US_POSIX", -1, "English", "EN"},
    };
    // The default locale belongs to the whole process, so it is put back at the end for other
    // tests.
    auto device = icu::Locale::getDefault();
    UErrorCode error = U_ZERO_ERROR;
    for (auto [language, chosen, name, locale] : cases) {
        icu::Locale::setDefault(icu::Locale(language), error);
        EXPECT_EQ(ActiveLanguageName(chosen), name) << language;
        EXPECT_EQ(GetActiveLocale(chosen), locale) << language;
    }
    icu::Locale::setDefault(device, error);
}

TEST(Language, HasAShortNameOfItsOwnForEachDay) {
    EXPECT_EQ(ShortDayName(1, "EN"), "Mon");
    std::set<std::string> days;
    for (int32_t day = 0; day < 7; day++) days.insert(ShortDayName(day, "TR"));
    EXPECT_EQ(days.size(), 7u);                                             // Pazar and Pazartesi begin alike
}

}
