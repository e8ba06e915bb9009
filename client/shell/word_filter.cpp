/*
 * Joins the listed words into one regular expression when the filter is built, and then searches
 * or cleans texts with it. Without a usable pattern nothing matches and Filter returns its text
 * unchanged.
 */
#include "client/shell/word_filter.h"

#include "core/log.h"
#include "platform/storage/files.h"

#include <unicode/regex.h>

namespace Qor::Client {

using icu::UnicodeString;

struct WordFilter::Pattern {
    std::unique_ptr<icu::RegexPattern> Compiled;
    // The matcher refers to the text without copying it, so the text must outlive it. The callers
    // below pass a temporary and finish with the matcher within the same expression.
    std::unique_ptr<icu::RegexMatcher> On(const UnicodeString& text) const {
        UErrorCode error = U_ZERO_ERROR;
        return std::unique_ptr<icu::RegexMatcher>(Compiled->matcher(text, error));
    }
};

WordFilter::WordFilter(Platform::World&) : WordFilter(Platform::ReadFile("content/blacklist.txt").value_or("")) {}

WordFilter::WordFilter(std::string_view blacklist) {
    std::string words;
    // Blanks and line ends around a word are cut off, and empty pieces are skipped: " foo ,\n,
    // bar" becomes "foo|bar". An empty alternative would match at every word boundary.
    for (auto word : Split(blacklist, ','))
        if (auto start = word.find_first_not_of(" \n"); start != word.npos)
            words.append(words.empty() ? "" : "|").append(word.substr(start, word.find_last_not_of(" \n") + 1 - start));
    if (words.empty()) return;
    UErrorCode error = U_ZERO_ERROR;
    UParseError place;
    // The boundaries keep "bad" from matching within "badge". The optional blank goes with the
    // word, so "a bad day" becomes "a day" with one blank left.
    auto text = UnicodeString::fromUTF8(Format(R"(\s?\b({0})\b)", words));
    pattern = std::make_unique<Pattern>();
    pattern->Compiled.reset(icu::RegexPattern::compile(text, UREGEX_CASE_INSENSITIVE, place, error));
    if (U_SUCCESS(error)) return;
    ClientLog.Error("The list of forbidden words does not read: {0}", u_errorName(error));
    pattern.reset();
}

WordFilter::~WordFilter() = default;

bool WordFilter::IsMatch(const std::string& text) const {
    return pattern && pattern->On(UnicodeString::fromUTF8(text))->find();
}

std::string WordFilter::Filter(const std::string& text) const {
    if (!pattern) return text;
    UErrorCode error = U_ZERO_ERROR;
    std::string clean;
    pattern->On(UnicodeString::fromUTF8(text))->replaceAll({}, error).toUTF8String(clean);
    return clean;
}

}
