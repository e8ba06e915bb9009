#pragma once

#include "client/fwd.h"
#include "client/shell/client_session.h"

namespace Qor::Client {

// The whole game on its device: what is shown in a window, or played by a test. Each login has everything new.
class GameClient final : IConnectionHub, Network::IStorageHub {
public:
    explicit GameClient(std::filesystem::path folder);
    ~GameClient() override;

    void Frame(double seconds);
    const std::string& Failure() const { return failure; }                  // what the game cannot go on with; the player has been told
    void Close();                                                           // the player closes the window; he may be asked first
    void Leave();                                                           // the player has gone; frames go on until the server knows it all
    void MeasureDisplay(const std::vector<std::string>& graphics);          // by the name of its chip, which stands first
    bool Quits() const;                                                     // the game asks to be closed
    bool ServerKnows() const;                                               // all that has happened so far
    ClientHandler& Hub() const;                                             // of the present login
    ClientDevice Device;
private:
    struct Login;
    using Call = std::function<void()>;
    void SendReconnectNotification(const std::string& title, const std::string& description, const std::string& button, Call call) override;
    void SendStopNotification(const std::string& title, const std::string& description, const std::string& button, Call call) override;
    void SendPermissionNotification(const std::string& title, const std::string& description, const std::string& yes, const std::string& no,
                                    Call onYes, Call onNo) override;
    void StopGame(const std::string& title, const std::string& message, const std::string& button) override;
    void ResetClient() override { resets = true; }
    void UpdateLoadMessage(const std::string& message, float percentage) override;

    void TellFailure();
    Platform::Ref<Notification> SendUrgent(Engine::NotificationData data);

    std::unique_ptr<Login> login;
    bool resets = true;
    std::string failure;
};

}
