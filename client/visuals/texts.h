#pragma once

#include "client/fwd.h"
#include "engine/foundation/str.h"

#include <string>
#include <string_view>

namespace Qor::Client {

// a duration in words
std::string FormatToTime(const Engine::ILocalization& texts, int32_t seconds, bool showSeconds, bool longDescription,
                         Engine::Str::TimeFormat format);
// what an ability does, with the numbers of that level
std::string FormatAbilityDescription(const Engine::Metagame& metagame, const Engine::AbilityData& ability, int32_t level,
                                     const std::string& cooldown = "");
std::string InAmountColor(bool isEnough, std::string_view text);            // as AmountColor has it, for a part of a text
std::string PriceText(int64_t price, int64_t owned);                        // red when it is too much
std::string ShownName(std::string_view written, bool isBetaPlayer);         // a player's or guild's, as written, whatever it holds

}
