/*
 * Builds the table of the game's texts and serves single texts from it. CreateLocalization turns
 * config rows into a table with lower-case keys and puts in the texts that others refer to.
 * GetLocalization lowers the key and reads the table; the country list and the random speeches go
 * through it.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/overrides.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "protocol/config.h"

namespace Qor::Engine {

// Texts put in are not searched again.
static std::string ResolveReferences(std::string text, const Metagame::Texts& texts) {
    // With gold standing for "12 coins", "Pay ${gold} now" has start 4 and end 10: the name is the
    // 4 characters from 6, 7 characters are replaced, and the search goes on at 4 + 8 = 12. An
    // unknown name stays as written. Because position moves on each time, a text that refers to
    // itself ends too.
    for (size_t position = 0;;) {
        size_t start = text.find("${", position), end = text.find('}', start);
        if (start == std::string::npos || end == std::string::npos) return text;
        auto found = texts.find(text.substr(start + 2, end - start - 2));
        if (found != texts.end()) text.replace(start, end + 1 - start, found->second);
        position = found != texts.end() ? start + found->second.size() : end + 1;
    }
}

Metagame::Texts Metagame::CreateLocalization(const Pb::Config::L10N& rows) {
    Texts texts;
    std::vector<std::string> keys;
    // The rows go in before references are resolved, so a reference to a later text finds it too,
    // but in its raw form: with a = "${b}", b = "${c}" and c = "x" in this order, a ends as "${c}"
    // and b as "x".
    for (auto& row : rows.Data) {
        auto key = Str::ToLowerInvariant(row->Key.Get());
        if (texts.emplace(key, row->Value.Get()).second) keys.push_back(std::move(key));
        else EngineLog.Error("The text '{0}' has come twice, the first one counts.", key);
    }
    for (auto& key : keys) {                                                // so a reference to an earlier text gets it resolved
        auto& text = texts.at(key);
        text = ResolveReferences(text, texts);
    }
    return texts;
}

bool Metagame::IsFeatureEnabled(std::string_view feature) const {
    return ConfigurationOverride::Instance().IsFeatureEnabled(feature, Conf.globals->FeatureFlags);
}

std::string Metagame::GetLocalization(std::string_view key) const {
    if (key.empty()) return "";
    // Comes before the look-up, so in this mode a missing key gives no warning.
    if (ConfigurationOverride::Instance().Localization == Locale::QMARKS) return "???";
    auto found = texts.find(Str::ToLowerInvariant(key));
    if (found != texts.end()) return found->second;
    EngineLog.Warning("No localization for key {0}.", Str::ToLowerInvariant(key));
    return std::string(key);
}

// clang-format off
static const char* const countries =
    "international europe asia northamerica southamerica "
    "AD AE AF AG AI AL AM AO AQ AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BV BW BY BZ CA CC CD CF CG CH "
    "CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES ET FI FJ FK FM FO FR GA GB GD GE GF GG GH GI GL GM GN "
    "GP GQ GR GS GT GU GW GY HK HM HN HR HT HU ID IE IL IM IN IO IQ IR IS IT JE JM JO JP KE KG KH KI KM KN KP KR KW KY KZ LA LB LC LI "
    "LK LR LS LT LU LV LY MA MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT MU MY MZ NA NC NE NF NG NI NL NO NP NR NU NZ OM PA PE PF "
    "PG PH PK PL PM PN PR PS PT PW PY QA RE RO RS RU RW SA SB SC SD SE SG SH SI SJ SK SL SM SN SO SR SS ST SV SX SY SZ TC TD TF TG TH "
    "TJ TK TL TM TN TO TR TT TV TW TZ UA UG US UY UZ VA VC VE VG VI VN VU WF WS YE YT ZA ZM ZW";
// clang-format on

const std::vector<std::string>& Metagame::GetCountryCodes() {
    if (countryCodes.empty()) {
        std::vector<std::pair<std::string, std::string>> named;
        for (auto& code : Split(countries, ' ')) named.emplace_back(GetLocalization(code), code);
        std::ranges::stable_sort(named, [](auto& a, auto& b) { return Str::Compare(a.first, b.first) < 0; });
        for (auto& [name, code] : named) countryCodes.push_back(code);
    }
    return countryCodes;
}

std::string Metagame::GetRandomTinkererSpeech(TinkererSpeechType type) {
    int32_t count = AtOr(Conf.globals->TinkererSpeechCounts, size_t(type), 0);
    return GetLocalization(Format("tinkerer.speech.{0}{1}", type, Random.Next().Between(1, count + 1)));
}

std::string Metagame::GetRandomMazeShopSpeech() {
    int32_t count = Conf.globals->MazeShopSpeechCount;
    // With a count of 3 Between gets 1 and 4; a count below 1 gives the dots without a look-up.
    return count < 1 ? "..." : GetLocalization(Format("mazeshop.speech.{0}", Random.Next().Between(1, count + 1)));
}

}
