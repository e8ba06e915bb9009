#include "client/shell/double_tap.h"

#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"

namespace Qor::Client {

static Routine Keep(Hold hold) {
    constexpr float doubleTap = 0.25f;                                      // seconds
    co_yield WaitSeconds(doubleTap);
}

void IgnoreSecondTap(ClientHandler& hub) { hub.Start("IgnoreSecondTap", Keep(hub.ActionBlocker->Block())); }

}
