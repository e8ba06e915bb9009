#pragma once

#include "core/log.h"

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Records that the server pushes after the login. Their texts come with them, an entry for each language.
namespace Qor::Engine {

template<class Record>
std::string PushedId(const Record& record) {
    if constexpr (requires { record.PostId; })
        return record.PostId;
    else if constexpr (requires { record.Config; })
        return record.Config ? record.Config->Id.Get() : "";
    else
        return record.Id;
}

// Each record is built on its own: one that does not read is logged and left out.
template<class Data, class Record, class... Arguments>
std::vector<std::shared_ptr<Data>> BuildPushed(const std::vector<std::shared_ptr<Record>>& records, const Arguments&... arguments) {
    std::vector<std::shared_ptr<Data>> built;
    for (auto& record : records) try {
            built.push_back(std::make_shared<Data>(*record, arguments...));
        } catch (const std::exception& error) {
            EngineLog.Error("The record '{0}' from the server is left out: {1}", PushedId(*record), error.what());
        }
    return built;
}

// The first one of an id; null when there is none.
template<class Data, class Id>
std::shared_ptr<Data> FindById(const std::vector<std::shared_ptr<Data>>& records, const Id& id) {
    for (auto& record : records)
        if (record->Id == id) return record;
    return nullptr;
}

// A record within a record that the server must have sent.
template<class Record>
const Record& Required(const std::shared_ptr<Record>& record) {
    return record ? *record : throw std::invalid_argument("a part of the record is missing");
}

inline constexpr std::string_view English = "EN";
inline constexpr std::string_view NoLocalization = "Localization not found";

template<class Texts>
std::string_view LocaleOf(const Texts& texts) {
    if constexpr (requires { texts.Lang; })
        return texts.Lang.Get();
    else
        return texts.Locale.Get();
}

// The first entry of a language; null when there is none.
template<class Texts>
const Texts* FindLocalization(const std::vector<std::shared_ptr<Texts>>& localizations, std::string_view locale) {
    for (auto& texts : localizations)
        if (LocaleOf(*texts) == locale) return texts.get();
    return nullptr;
}

// One text in a language, else in English.
template<class Texts, class Text>
std::string FindText(const std::vector<std::shared_ptr<Texts>>& localizations, Text Texts::*text, std::string_view locale) {
    auto own = FindLocalization(localizations, locale), english = FindLocalization(localizations, English);
    if (own && (!(own->*text).Get().empty() || !english)) return (own->*text).Get();
    return english ? (english->*text).Get() : std::string(NoLocalization);
}

}
