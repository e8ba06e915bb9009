/*
 * Holds the compiled part of the chest picture helpers declared in the header.
 */
#include "client/screens/chests/chest_graphics.h"

#include "client/missing.h"

namespace Qor::Client {

void RefreshChestGraphics(Platform::Object& chest, std::string_view graphicsId, std::string_view iconId) { Missing(); }

}
