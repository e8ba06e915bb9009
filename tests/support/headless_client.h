#pragma once

#include "client/shell/engine_callbacks.h"
#include "tests/support/auto_player.h"

#include <functional>
#include <optional>

namespace Qor::Client {

// A client without a window, which plays by itself over a real connection. What the player would be asked about the connection is
// told, and ends the run.
class HeadlessClient final : IConnectionHub, Network::IStorageHub {
public:
    HeadlessClient(std::filesystem::path folder, std::function<void(const std::string&)> tell, PlayStyle style = {});

    // One frame. False once a dungeon has been finished and the server has acknowledged it, or nothing more can be done.
    bool Frame(double seconds);
    const std::optional<bool>& Won() const { return won; }                  // none without a finished dungeon
    bool ServerKnows() const { return won && !stopped; }                    // once there are no more frames
    ClientDevice Device;
    std::optional<EngineCallbacks> Callbacks;
    std::optional<ClientSession> Session;
private:
    void StartSession();
    void Handle(const Engine::GameEvent& event);
    void Stop(const std::string& why);

    void SendReconnectNotification(const std::string& title, const std::string& description, const std::string& button,
                                   std::function<void()> call) override;
    void SendStopNotification(const std::string& title, const std::string& description, const std::string& button,
                              std::function<void()> call) override;
    void SendPermissionNotification(const std::string& title, const std::string& description, const std::string& yes, const std::string& no,
                                    std::function<void()> onYes, std::function<void()> onNo) override;
    void StopGame(const std::string& title, const std::string& message, const std::string& button) override;
    void ResetClient() override { resets = true; }
    void UpdateLoadMessage(const std::string& message, float percentage) override;

    std::function<void(const std::string&)> tell;
    PlayStyle style;
    std::optional<AutoPlayer> player;
    std::optional<bool> won;
    int32_t quietFrames = 0;
    double waited = 0;                                                      // for the server's last acknowledgement
    bool resets = false, stopped = false;
};

}
