#pragma once

#include <string>

namespace Qor::Platform {

void CopyText(const std::string& text);                                     // for other programs; without a window it goes nowhere
std::string CopiedText();                                                   // of any program

}
