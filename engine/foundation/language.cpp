/*
 * Turns the language chosen in the settings, or else the device's, into a supported language and a
 * locale code, and lets ICU write day names and dates for a locale. The choice travels as an
 * English language name, so that settings and device take the same path. CountIn installs shared
 * state instead of returning something: TextLocale, DecimalSign and PluralForm stay in force until
 * its next call.
 */
#include "engine/foundation/language.h"

#include "engine/foundation/overrides.h"

#include <unicode/datefmt.h>
#include <unicode/dcfmtsym.h>
#include <unicode/dtfmtsym.h>
#include <unicode/locid.h>
#include <unicode/plurrule.h>

#include <limits>
#include <map>
#include <memory>

namespace Qor::Engine {

static std::string DeviceLanguageName() {
    icu::UnicodeString name;
    // Asked for in English because the result is compared with the enumerators' names: a device
    // set to Austrian German gives "German", without the region.
    icu::Locale::getDefault().getDisplayLanguage(icu::Locale::getEnglish(), name);
    std::string text;
    return name.toUTF8String(text);
}

static bool IsSpoken(std::string_view language) {
    return std::ranges::any_of(MembersOf<SystemLanguage>(), [&](auto& member) { return member.Name == language; });
}

std::string ActiveLanguageName(int32_t chosen) { return chosen >= 0 ? NameOf(SystemLanguage(chosen)) : DeviceLanguageName(); }

SystemLanguage GetActiveSystemLanguage(int32_t chosen) {
    auto name = ActiveLanguageName(chosen);
    // The name is parsed only once it is known to be a member's, as a device may well report a
    // language outside the enumeration.
    return IsSpoken(name) ? ParseMember<SystemLanguage>(name) : SystemLanguage::English;
}

std::string ShortDayName(int32_t day, const std::string& locale) {
    auto status = U_ZERO_ERROR;
    icu::DateFormatSymbols symbols(icu::Locale(locale.c_str()), status);
    int32_t count = 0;
    auto* names = symbols.getWeekdays(count, icu::DateFormatSymbols::STANDALONE, icu::DateFormatSymbols::ABBREVIATED);
    std::string name;
    // ICU leaves entry 0 of its weekdays empty and puts Sunday at 1, hence the shift. A day past 6
    // gives an empty text.
    return day + 1 < count ? names[day + 1].toUTF8String(name) : name;
}

std::string ShortDate(int64_t time, const std::string& locale) {
    auto status = U_ZERO_ERROR;
    std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createInstanceForSkeleton("MMMd", icu::Locale(locale.c_str()), status));
    std::string date;
    if (!format) return date;
    // ICU takes milliseconds since 1970. With the device's own time zone, time 0 would be Dec 31
    // in America instead of Jan 1.
    format->setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString text;
    return format->format(double(time), text).toUTF8String(date);
}

void CountIn(const std::string& locale) {
    // Static because PluralForm reads it long after this call has returned; a later call swaps the
    // rules beneath it.
    static std::unique_ptr<icu::PluralRules> rules;
    auto status = U_ZERO_ERROR;
    TextLocale = locale;
    icu::Locale language(locale.c_str());
    icu::DecimalFormatSymbols symbols(language, status);
    // toUTF8String appends, so a sign left from an earlier call would stay in front of the new
    // one.
    DecimalSign.clear();
    symbols.getConstSymbol(symbols.kDecimalSeparatorSymbol).toUTF8String(DecimalSign);
    rules.reset(icu::PluralRules::forLocale(language, status));
    if (!rules) return;
    PluralForm = [](int64_t number) -> size_t {                             // one, few, and the last for all others
        auto kind = rules->select(double(number));
        // In Russian, 1, 3 and 5 are "one", "few" and "many", which gives 0, 1 and the maximum.
        return kind == UNICODE_STRING_SIMPLE("one") ? 0 : kind == UNICODE_STRING_SIMPLE("few") ? 1 : std::numeric_limits<size_t>::max();
    };
}

std::string GetActiveLocale(int32_t chosen) {
    static const std::map<SystemLanguage, const char*> codes = {
        {SystemLanguage::French, "FR"},  {SystemLanguage::German, "DE"},  {SystemLanguage::Italian, "IT"}, {SystemLanguage::Portuguese, "PT"},
        {SystemLanguage::Russian, "RU"}, {SystemLanguage::Spanish, "ES"}, {SystemLanguage::Turkish, "TR"}};
    if (ConfigurationOverride::Instance().Localization == Locale::DEBUG) return "DEBUG";
    auto code = codes.find(GetActiveSystemLanguage(chosen));
    // English is not in the table and gets its code here.
    return code == codes.end() ? "EN" : code->second;
}

}
