#pragma once

#include "client/shell/client_signals.h"
#include "client/shell/holds.h"
#include "platform/scene/world.h"

#include <array>

namespace Qor::Client {

// Keeps the display on as long as something happens, and the pace of the game's clock, world.The<PowerManager>(). Whoever moves
// says so with ClientSignals::Ping.
class PowerManager : public Platform::Living {
public:
    explicit PowerManager(Platform::World& world);

    Hold SustainState(WakeState least) { return sustained[size_t(least)].Take(); }
    void PingBgAnim() { isStatic = false; }                                 // a background moves: the display stays on a little longer
    bool WasSleeping() const { return isEnabled && framesSinceSleeping < 3; }
    void Toggle();                                                          // for developers; while it is off, the clock has its usual pace

    float TimeScale() const { return timeScale; }
    void SetTimeScale(float scale) { ApplyTimeScale(scale, timeScaleMult); }            // the speed of a battle, a fast-forward
    float TimeScaleMult() const { return timeScaleMult; }
    void SetTimeScaleMult(float factor) { ApplyTimeScale(timeScale, factor); }          // until the next frame

    WakeState CurrentPowerState = WakeState::Unknown;
    static constexpr int32_t FramesPerSecond = 60;                          // in every state
private:
    void Ping(WakeState least);                                             // counts for all lower levels, too
    void Update();
    WakeState Choose();
    void ApplyTimeScale(float scale, float factor);

    Platform::World& world;
    std::array<double, 4> triggers{};                                       // when each level was last asked for
    std::array<Holds, 4> sustained;
    bool isStatic = false, isEnabled = true;
    int32_t framesSinceSleeping = 0;
    float timeScale = 1, timeScaleMult = 1;
};

}
