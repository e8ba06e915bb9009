#pragma once

#include "core/enumeration.h"
#include "platform/scene/signal.h"

#include <string>
#include <string_view>

namespace Qor::Platform { class World; }

namespace Qor::Client {

// How awake the device must be. The later names are reasons for one of these levels.
ENUM(WakeState, int32_t, Unknown, Paused, Passive, Active, Animating = 3, Scrolling = 3, Loading = 3, Touched = 3, Accelerated = 2)

// What widgets tell the rest of the client, and hear from it, without knowing who it is. One for each world.
class ClientSignals {
public:
    explicit ClientSignals(Platform::World&) {}
    Platform::Signal<std::string_view, WakeState> Ping;                     // who moves, and how much frame rate that needs
    Platform::Signal<> ProcessTouch;                                        // an open info pop-up closes, whoever waits for a touch goes on
    Platform::Signal<> CloseCurrentInfo;                                    // only the pop-up
    Platform::Signal<> RefreshTimers;                                       // once a second, not during a battle
    Platform::Signal<const std::string&, bool, bool> RoomFinished;          // of which dungeon, was it won, was it the last
};

}
