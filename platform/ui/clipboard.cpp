#include "platform/ui/clipboard.h"

#include <SDL2/SDL_clipboard.h>

namespace Qor::Platform {

void CopyText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

}
