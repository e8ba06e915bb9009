#pragma once

#include <string>
#include <string_view>

namespace Qor::Engine::Str {

std::string PercentDecoded(std::string_view text);                          // "%21" is "!"; a percent sign without two digits stays as it is

}
