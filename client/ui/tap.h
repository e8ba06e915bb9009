#pragma once

#include "client/fwd.h"

#include <string>

namespace Qor::Client {

// What a button does from now on, in place of what code has given it before. A tap also closes an open info.
void OnTap(Platform::Button& button, std::function<void()> call, const std::string& sound = "UITap");

}
