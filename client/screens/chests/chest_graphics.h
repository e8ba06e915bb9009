#pragma once

#include "client/fwd.h"

#include <string_view>

namespace Qor::Client {

// shows this model if it is the one
void RefreshChestGraphics(Platform::Object& chest, std::string_view graphicsId, std::string_view iconId);

}
