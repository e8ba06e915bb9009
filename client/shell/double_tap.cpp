/*
 * Blocks actions for a quarter of a second of real time, so that the second touch of a double tap
 * does nothing.
 */
#include "client/shell/double_tap.h"

#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "platform/ui/input.h"

namespace Qor::Client {

// The hold is a parameter, so it lives as long as the routine itself.
static Routine Keep(Hold hold, const Platform::World& world) {
    constexpr double doubleTap = 0.25;                                      // seconds, also while the game rests
    for (double end = world.Time.Real + doubleTap; world.Time.Real < end;) co_yield Nothing;
}

void IgnoreSecondTap(ClientHandler& hub) { hub.Start("IgnoreSecondTap", Keep(hub.ActionBlocker->Block(), hub.World)); }

void IgnoreSecondTapAfterTouch(ClientHandler& hub) {
    if (hub.World.The<Platform::Input>().IsTouched()) IgnoreSecondTap(hub);
}

}
