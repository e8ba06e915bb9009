/*
 * Matches the start of the address against three lower-case schemes, and returns false without
 * reaching SDL if none fits.
 */
#include "platform/ui/open_url.h"

#include "core/log.h"

#include <SDL2/SDL_misc.h>

namespace Qor::Platform {

bool OpenUrl(const std::string& url) {
    bool isAllowed = false;
    for (auto scheme : {"https://", "http://", "market://"}) isAllowed |= url.starts_with(scheme);
    if (!isAllowed) ClientLog.Error("Refused to open an address: {0}", url);
    return isAllowed && SDL_OpenURL(url.c_str()) == 0;
}

}
