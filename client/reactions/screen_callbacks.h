/*
 * Implements the engine's callback interface on top of the client's screens. Its own state is the
 * Hub pointer, which starts out null, and the Quits flag.
 */
#pragma once

#include "client/fwd.h"
#include "client/shell/engine_callbacks.h"

namespace Qor::Client {

// What the rules ask of the client's screens.
class ScreenCallbacks final : public EngineCallbacks {
public:
    using EngineCallbacks::EngineCallbacks;
    // Not owned. It is tested anew on each call, so it can be set at any time after construction.
    ClientHandler* Hub = nullptr;                                           // as soon as it is there

    bool IsRunning() const override;
    Engine::ScreenType CurrentScreen() const override;
    const Engine::DebugSettings& DebugSettings() const override;
    void QuitApplication() override { Quits = true; }
    void ShopClientEnableOverlay() override;
    void ShopClientDisableOverlay() override;
    void TriggerLevelUp(const Engine::Player& player, int32_t levels) override;
    std::string CleanName(const std::string& name) const override;
    bool IsBlockedWord(const std::string& text) const override;
    void SocialLocalUserAuthenticated(std::function<void(bool)> callback) override;
    void SocialReportProgress(const std::string& achievementId, int32_t progression, int32_t goal,
                              std::function<void(bool)> callback) override;
    // Set by QuitApplication and never cleared here. Nothing in this class ends the program, so
    // the flag has to be read from outside.
    bool Quits = false;
};

}
