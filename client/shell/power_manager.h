#pragma once

#include "client/shell/client_signals.h"
#include "client/shell/holds.h"
#include "platform/scene/world.h"

#include <array>

namespace Qor::Client {

// Keeps the display on as long as something happens, world.The<PowerManager>(). Whoever moves says so with ClientSignals::Ping.
class PowerManager : public Platform::Living {
public:
    explicit PowerManager(Platform::World& world);

    Hold SustainState(WakeState least) { return sustained[size_t(least)].Take(); }
    void PingBgAnim() { isStatic = false; }                                 // a background moves: the display stays on a little longer
    bool WasSleeping() const { return isEnabled && framesSinceSleeping < 3; }
    void Toggle();                                                          // for developers

    WakeState CurrentPowerState = WakeState::Unknown;
private:
    void Ping(WakeState least);                                             // counts for all lower levels, too
    void Update();
    WakeState Choose();

    Platform::World& world;
    std::array<double, 4> triggers{};                                       // when each level was last asked for
    std::array<Holds, 4> sustained;
    bool isStatic = false, isEnabled = true;
    int32_t framesSinceSleeping = 0;
};

}
