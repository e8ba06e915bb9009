#pragma once

#include <string>
#include <string_view>

// Arabic and Hebrew in a line that is drawn from left to right. Other texts stay as they are.
namespace Qor::Platform {

std::string JoinLetters(std::string_view text);                             // each in the form that its neighbours ask for
std::string InDrawingOrder(std::string_view line);

}
