#pragma once

#include "core/enumeration.h"

#include <cstdint>
#include <string>

namespace Qor::Engine {

// The languages that the game speaks, numbered as the settings keep them.
ENUM(SystemLanguage, int32_t, English = 10, French = 14, German = 15, Italian = 21, Portuguese = 28, Russian = 30, Spanish = 34,
     Turkish = 37)

// All take what the player chose in the settings, -1 for nothing: then the device's language counts.
SystemLanguage GetActiveSystemLanguage(int32_t chosen);                     // English where the game does not speak it
std::string ActiveLanguageName(int32_t chosen);                             // in English, also of languages that the game does not speak
std::string GetActiveLocale(int32_t chosen);                                // as the server names it: EN, FR
std::string ShortDayName(int32_t day, const std::string& locale);              // "Mon"; the week begins with 0 for Sunday
std::string ShortDate(int64_t time, const std::string& locale);                // "Mar 5"
inline std::string TextLocale = "EN";                                       // as CountIn has got it; letters and their order follow it
void CountIn(const std::string& locale);                                    // "1 victory", "2 victories", "1.5": for all texts to come

}
