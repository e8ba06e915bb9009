/*
 * Chooses the power state once per poll from the time of the last ping at each level, and keeps
 * the display on while that state is active. Pings from signals, touches, keys and held states all
 * write to the same table of times, which Choose then reads. The object also holds two factors
 * whose product is the scale of the world's clock.
 */
#include "client/shell/power_manager.h"

#include "core/log.h"
#include "platform/draw/window.h"
#include "platform/ui/input.h"

namespace Qor::Client {

static constexpr double PassiveTime = 2, StaticTime = 0.5, PauseTime = 20;  // seconds of rest

PowerManager::PowerManager(Platform::World& world) : world(world) {
    world.The<ClientSignals>().Ping.Add(*this, [this](std::string_view, WakeState least) { Ping(least); });
    world.Poll.Add<&PowerManager::Update>(*this);
}

void PowerManager::Ping(WakeState least) {
    for (size_t level = 0; level <= size_t(least); level++) triggers[level] = world.Time.Real;
}

void PowerManager::Update() {
    if (!isEnabled) return;
    auto& input = world.The<Platform::Input>();
    if (input.IsTouched() || input.AnyKey()) Ping(WakeState::Touched);
    for (size_t level = 0; level < sustained.size(); level++)
        if (sustained[level].Any()) Ping(WakeState(level));
    auto before = std::exchange(CurrentPowerState, Choose());
    if (CurrentPowerState != before) {
        // Indexed by the state's number, so the order must follow WakeState.
        const char* names[] = {"", "paused", isStatic ? "passive(static)" : "passive", "active"};
        ClientLog.Debug("entering powerstate: {0}", names[size_t(CurrentPowerState)]);
        Platform::Window::KeepOn(CurrentPowerState == WakeState::Active);
    }
    SetTimeScaleMult(1);
    isStatic = true;                                                        // until a background says otherwise
}

WakeState PowerManager::Choose() {
    double now = world.Time.Real;
    bool isPaused = now > triggers[size_t(WakeState::Passive)] + PauseTime;
    // After an active ping at 100 s the state stays active until 102 s if a background moved since
    // the last update, otherwise until 100.5 s.
    bool isActive = !isPaused && now <= triggers[size_t(WakeState::Active)] + (isStatic ? StaticTime : PassiveTime);
    // Passive with a moving background still counts frames, so WasSleeping turns false at the
    // third one.
    framesSinceSleeping = isPaused || (!isActive && isStatic) ? 0 : framesSinceSleeping + 1;
    return isPaused ? WakeState::Paused : isActive ? WakeState::Active : WakeState::Passive;
}

void PowerManager::ApplyTimeScale(float scale, float factor) {
    timeScale = scale;
    timeScaleMult = factor;
    world.Time.Scale = scale * factor;
}

void PowerManager::Toggle() {
    isEnabled = !isEnabled;
    if (!isEnabled) world.Time.Scale = 1;
    WriteLog(LogLevel::Debug, "Client",
             Format("PowerManager enabled: {0} FPS: {1} Timescale: {2}", isEnabled, FramesPerSecond, world.Time.Scale));
}

}
