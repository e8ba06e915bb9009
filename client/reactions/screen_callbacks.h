#pragma once

#include "client/fwd.h"
#include "client/shell/engine_callbacks.h"

namespace Qor::Client {

// What the rules ask of the client's screens.
class ScreenCallbacks final : public EngineCallbacks {
public:
    using EngineCallbacks::EngineCallbacks;
    ClientHandler* Hub = nullptr;                                           // as soon as it is there

    bool IsRunning() const override;
    Engine::ScreenType CurrentScreen() const override;
    const Engine::DebugSettings& DebugSettings() const override;
    void QuitApplication() override { Quits = true; }
    bool Quits = false;
};

}
