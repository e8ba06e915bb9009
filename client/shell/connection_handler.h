#pragma once

#include "engine/fwd.h"
#include "network/session/server_connection.h"
#include "platform/scene/world.h"
#include "platform/ui/open_url.h"

#include <functional>
#include <optional>
#include <string>

namespace Qor::Client {

// What the connection needs of the client's hub.
struct IConnectionHub {
    virtual ~IConnectionHub() = default;
    virtual void SendReconnectNotification(const std::string& title, const std::string& description, const std::string& button,
                                           std::function<void()> call) = 0;
    virtual void SendStopNotification(const std::string& title, const std::string& description, const std::string& button,
                                      std::function<void()> call) = 0;              // its texts may be keys
    virtual void ResetClient() = 0;                                         // a new login with everything new, from the next frame on
    virtual void UpdateLoadMessage(const std::string& message, float percentage) = 0;
};

// The client's end of the connection, for one login: runs it with the world's frames, hands the login to the game, and decides
// whether a lost connection comes back silently, with a dialog, or only with a new start.
class ConnectionHandler final : public Network::IConnectionHandler, public Platform::Living {
public:
    // The messages are those of the game itself.
    ConnectionHandler(Platform::World& world, Network::ServerConnection& connection, Engine::QorGame& game,
                      Network::IMessageReceiver& messages, IConnectionHub& hub);

    void StartConnecting() { connection.Connect(*this); }
    void RetryConnection() override { connection.Connect(*this); }
    void RestartGame(const Network::ConnectionNotice& notice) override;
    void StopGame(const Network::ConnectionNotice& notice, bool resetImmediately) override;

    void OnServerTime(int64_t time) override;
    void OnAuthenticated(std::shared_ptr<Pb::Messages::S2C_Authenticated> reply, std::shared_ptr<Pb::Config::GameConfig> config,
                         std::shared_ptr<Pb::Config::L10N> texts) override;
    void OnReconnected(std::shared_ptr<Pb::Messages::S2C_Reconnected> reply) override;
    bool OnMessage(uint32_t id, std::string_view body) override { return messages.OnMessage(id, body); }
    std::optional<Network::ConnectionNotice> TryGetNotice(const std::string& id) const override;

    std::function<void(const std::string&)> OpenUrl = Platform::OpenUrl;
private:
    void Update();
    void OnApplicationPause(bool paused);
    void OnApplicationFocus(bool focused);

    Network::ServerConnection& connection;
    Engine::QorGame& game;
    Network::IMessageReceiver& messages;
    IConnectionHub& hub;
    std::optional<int64_t> lastPauseTime;                                   // when the game last went out of focus or came back
    int64_t lastUpdateTime = 0;
};

}
