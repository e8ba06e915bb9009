#pragma once

#include "core/zlib_helper.h"
#include "engine/foundation/overrides.h"
#include "engine/foundation/services.h"
#include "network/session/authentication_api.h"
#include "network/session/device_information.h"
#include "network/session/game_config_storage.h"
#include "network/wire/packing.h"
#include "network/wire/routing.h"
#include "platform/net/web_socket.h"

#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>

namespace Qor::Network {

inline constexpr const char *ClientVersion = "2.6.2", *ClientPlatform = "android";
inline constexpr auto ServerEnv = Engine::ServerEnv::Prod;

struct ServerSettings {
    std::string AuthApiUrl, SecurityToken;
    static ServerSettings FromEnvironment();                                // QOR_AUTH_API_URL and QOR_SECURITY_TOKEN
};

ENUM(ConnectionState, int32_t, Closed, ApiRequest, WaitForAssetBundles, Connecting, Open, Ready)

int64_t MillisecondsSinceBoot();                                            // with those that the machine slept

struct ConnectionNeeds {
    ServerSettings Settings;
    Platform::NetworkAccess& Network;
    Platform::Preferences& Preferences;
    std::filesystem::path DataFolder;                                       // keeps what need not be received at every login
    const Engine::IClock& Clock;                                            // the game's
    Engine::IAssetBundleDownloader& Downloader;
    std::function<bool()> PurchaseDialogOpen = [] { return false; };         // the platform's own lies over the game, which hears nothing
    std::function<int64_t()> Milliseconds = MillisecondsSinceBoot;           // what the server's silence is measured with
};

// Whom the connection tells what becomes of it. It also takes the messages of the game itself.
struct IConnectionHandler : IMessageReceiver {
    virtual void OnServerTime(int64_t time) = 0;
    virtual void OnAuthenticated(std::shared_ptr<Pb::Messages::S2C_Authenticated> reply, std::shared_ptr<Pb::Config::GameConfig> config,
                                 std::shared_ptr<Pb::Config::L10N> texts) = 0;
    virtual void OnReconnected(std::shared_ptr<Pb::Messages::S2C_Reconnected> reply) = 0;
    virtual void RestartGame(const ConnectionNotice& notice) = 0;           // the connection is lost, and the session goes on with the next
    virtual void StopGame(const ConnectionNotice& notice, bool resetImmediately) = 0;         // only a new login helps
    virtual void RetryConnection() = 0;                                     // connect again, without a word
    virtual std::optional<ConnectionNotice> TryGetNotice(const std::string& id) const = 0;     // as the game words it; none before the login
};

// The way to the game server, for one login: asks where it is, opens a WebSocket, logs in or takes the session up again, and
// carries every message both ways. Requests wait here until the server shows that it hears us, and are kept until it has
// acknowledged them: each arrives once, in its order, however often the line breaks.
class ServerConnection final : public IMessageSender, public IMessageReceiver {
public:
    explicit ServerConnection(ConnectionNeeds needs);

    WireProtocol Protocol;                                                  // numbers what is sent here
    DeviceInformation Device;

    void Connect(IConnectionHandler& handler);                              // from the start, whatever went on before
    void Reconnect(const ConnectionNotice& notice);
    void Disconnect(const ConnectionNotice& notice);
    void Send(PackedMessage message) override;

    void Update();                                                          // once a frame; sends one request at most
    void OnApplicationPause(bool paused);
    void OnApplicationFocus(bool focused);
    void OnApplicationQuit();                                               // what waits leaves in the last frames, as there is no later

    bool HasAllAcknowledged() const { return pendingMessages.empty() && unacknowledgedMessages.empty(); }
    int64_t Milliseconds() const { return needs.Milliseconds(); }
    int64_t MillisecondsSinceLastReceivedMessage() const;                   // 0 when this connection has received nothing
    bool WasPausedAndConnectionNotVerified() const { return isHeld; }       // requests wait for the server's next heartbeat

    // What the server says about the connection (control_messages.cpp).
    bool OnMessage(uint32_t id, std::string_view body) override;
    void Receive(Pb::Messages::S2C_Authenticated message);
    void Receive(const Pb::Messages::S2C_AuthenticationFailed& message);
    void Receive(Pb::Messages::S2C_Reconnected message);
    void Receive(const Pb::Messages::S2C_ReconnectFailed& message);
    void Receive(const Pb::Messages::S2C_Disconnect& message);
    void Receive(const Pb::Messages::S2C_GameConfig& message);
    void Receive(const Pb::Messages::S2C_L10N& message);
    void Receive(const Pb::Messages::S2C_ServerTime& message);
    void Receive(const Pb::Messages::S2C_HeartBeat& message);
    void Receive(const Pb::Messages::S2C_IdleDisconnect& message);
    void Receive(const Pb::Messages::S2C_Acknowledge& message);
private:
    struct Table;

    void CloseConnection();
    void DoApiRequest();
    void OnApiRequestComplete(const Platform::HttpResponse& response);
    std::optional<ConnectionNotice> TakeApiReply(const Platform::HttpResponse& response);
    void OpenConnection();
    void OnOpen();
    void OnBinary(std::string_view frame);
    void OnPayload(std::string_view payload);
    void OnText(std::string_view text);
    void SendAuthenticationMessage();
    void SendReconnectMessage();
    void SendControlMessage(const PackedMessage& message);                  // at once, in front of all requests, or never
    void SendCompressedMessage(const PackedMessage& message);
    void SendNextRequest();

    bool IsOpen() const { return webSocket && webSocket->IsOpen(); }
    bool HeartbeatIsOverdue() const;
    void SetHeartbeatTimeout();
    void SetAnswerTimeout();
    void GiveUpWaiting();
    void Watch(bool isWatching, const char* why);

    template<class Record, class Message>
    void ReceiveTable(std::shared_ptr<Record>& record, const Message& message, const std::string& compressed, const Table& table);
    void ForgetReceived(int32_t lastReceived);
    const char* FindGap(int32_t lastReceived) const;
    std::string GetActiveLocale() const;

    ConnectionNeeds needs;
    GameConfigStorage storage;
    IConnectionHandler* handler = nullptr;
    ConnectionState state = ConnectionState::Closed;
    int32_t connectCount = 0;                                               // each attempt takes the next port
    ServerAddress server;
    std::unique_ptr<Platform::HttpRequest> apiRequest;
    std::unique_ptr<Platform::WebSocket> webSocket;
    std::unique_ptr<ZlibHelper> zlib;                                       // of this socket

    std::shared_ptr<Pb::Config::GameConfig> gameConfig;                     // until the game takes them
    std::shared_ptr<Pb::Config::L10N> localization;
    std::string configHash, sessionToken;                                   // both from the login on

    std::deque<PackedMessage> pendingMessages, unacknowledgedMessages;
    int32_t lastEnqueuedMessageSequenceId = 0;
    int64_t heartBeatTimeoutAt = 0, lastMessageReceiveTime = 0;             // 0: none
    int64_t answerTimeoutAt = 0;                                            // of a server that lives, and leaves us without an answer
    bool isHeld = false;
};

}
