/*
 * Passes text to and from the system's clipboard through SDL.
 */
#include "platform/ui/clipboard.h"

#include <SDL2/SDL_clipboard.h>
#include <memory>

namespace Qor::Platform {

void CopyText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

std::string CopiedText() {
    // SDL allocates the text, so SDL_free has to release it.
    std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

}
