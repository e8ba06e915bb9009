/*
 * Takes a connection through its states, from the question where the server is to the first
 * message on the socket. Connect starts an API request; its reply leaves an address in server and
 * the state WaitForAssetBundles, from which Update calls OpenConnection. OnOpen then logs in, or
 * resumes the session when there is a sessionToken. Failures on the way go to Reconnect, which
 * closes everything and leaves the next attempt to the handler, so Connect must have set one
 * first.
 */
#include "network/session/server_connection.h"

#include "core/log.h"
#include "core/setting.h"
#include "engine/foundation/get_text.h"
#include "engine/foundation/language.h"
#include "engine/foundation/localization.h"
#include "protocol/messages.h"

#include <ctime>

// From nothing to a socket on which the game server knows us, and back.
namespace Qor::Network {

using Engine::ConfigurationOverride;
namespace GetText = Engine::GetText;

static constexpr double ApiLimit = 10;                                      // seconds

// An empty override counts as none.
static std::string Or(const std::string& preferred, const std::string& otherwise) { return preferred.empty() ? otherwise : preferred; }

static std::string OurVersion() { return Or(ConfigurationOverride::Instance().ClientVersion, ClientVersion); }
static std::string OurPlatform() { return Or(ConfigurationOverride::Instance().ClientPlatform, ClientPlatform); }

ServerSettings ServerSettings::FromEnvironment() {
    return {.AuthApiUrl = Setting("QOR_AUTH_API_URL"), .SecurityToken = Setting("QOR_SECURITY_TOKEN")};
}

// Unlike the wall clock, this does not jump when the time is set. 12 s and 345678901 ns give
// 12345.
int64_t MillisecondsSinceBoot() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1'000'000;
}

// Members are built in the order of their declaration: Device comes before needs and must read
// given before it is moved away, while storage comes after and reads needs.
ServerConnection::ServerConnection(ConnectionNeeds given)
    : Device(given.Preferences), needs(std::move(given)), storage(needs.Preferences, needs.DataFolder) {}

std::string ServerConnection::GetActiveLocale() const { return Engine::GetActiveLocale(needs.Preferences.GetInt("Language", -1)); }

void ServerConnection::Connect(IConnectionHandler& newHandler) {
    CloseConnection();
    // Set before the request, since a failure in DoApiRequest calls the handler from within
    // Connect.
    handler = &newHandler;
    DoApiRequest();
}

// Closes before it tells the handler: should RestartGame call Connect at once, closing afterwards
// would tear down the new connection.
void ServerConnection::Reconnect(const ConnectionNotice& notice) {
    NetworkLog.Debug("Reconnecting {0}, {1}, {2}, force: {3}", notice.Title, notice.Message, notice.Button, notice.ForceDialog);
    CloseConnection();
    handler->RestartGame(notice);
}

void ServerConnection::Disconnect(const ConnectionNotice& notice) {
    NetworkLog.Debug("Disconnect {0}, {1}, {2}", notice.Title, notice.Message, notice.Button);
    CloseConnection();
    // Requests not yet sent are given up here, whereas Reconnect keeps them.
    pendingMessages.clear();
    // The handler is told to reset at once only when the notice carries exactly this localized
    // text.
    handler->StopGame(notice, notice.Message == Engine::GetLocalization("error.validation.message"));
}

// sessionToken, configHash and both queues survive, as the next connection resumes the session
// with them. The zeros disarm the deadlines.
void ServerConnection::CloseConnection() {
    NetworkLog.Debug("Closing connection");
    apiRequest.reset();                                                     // neither calls back any more
    webSocket.reset();
    server = {};
    heartBeatTimeoutAt = answerTimeoutAt = lastMessageReceiveTime = 0;
    state = ConnectionState::Closed;
}

void ServerConnection::DoApiRequest() {
    state = ConnectionState::ApiRequest;
    connectCount++;
    auto url = Or(ConfigurationOverride::Instance().ApiUrl, needs.Settings.AuthApiUrl);
    NetworkLog.Debug("Authenticating with API at {0}", url);
    try {
        Platform::HttpCall call;
        call.Url = url;
        call.Form = {{"version", OurVersion()}, {"platform", OurPlatform()}, {"locale", GetActiveLocale()},
                     {"device_id", Device.DeviceId()}};
        call.ConnectLimit = call.Limit = ApiLimit;
        call.OnDone = [this](auto& response) { OnApiRequestComplete(response); };
        apiRequest = std::make_unique<Platform::HttpRequest>(needs.Network, std::move(call));
    } catch (const std::exception& error) {
        NetworkLog.Error("Exception during api request {0}", error.what());
        Reconnect(ApiFailure(GetText::ApiErrorGeneric));
    }
}

// The notice is returned rather than acted on within TakeApiReply, so that an exception from the
// handler is not taken for an unreadable reply. The socket waits for a later Update, even with
// nothing to download.
void ServerConnection::OnApiRequestComplete(const Platform::HttpResponse& response) {
    if (auto notice = TakeApiReply(response)) Reconnect(*notice);
    else state = ConnectionState::WaitForAssetBundles;
}

std::optional<ConnectionNotice> ServerConnection::TakeApiReply(const Platform::HttpResponse& response) {
    try {
        auto reply = ReadApiReply(response);
        if (auto* notice = std::get_if<ConnectionNotice>(&reply)) return *notice;
        server = std::get<ServerAddress>(std::move(reply));
        // A session that is resumed had its bundles dealt with before its login, so only the
        // address is needed.
        if (!sessionToken.empty()) return std::nullopt;
        needs.Downloader.EnqueAssetBundleDownloads(server.AssetUrl, server.Assets);
        if (needs.Downloader.AssetUrlsReceived()) return std::nullopt;
        NetworkLog.Error("The catalogue lacks a bundle without which nobody can start");
        return InvalidContent();
    } catch (const std::exception& error) {
        NetworkLog.Error("Exception during api request complete {0}", error.what());
        return ApiFailure(GetText::ApiErrorParseException);
    }
}

void ServerConnection::OpenConnection() {
    // DoApiRequest has already counted this attempt: with three ports the first takes index 1,
    // then come 2 and 0.
    auto port = server.Ports.at(size_t(connectCount) % server.Ports.size());
    // An override replaces the whole address, port and path included.
    auto url = Or(ConfigurationOverride::Instance().ServerUrl, Format("{0}:{1}/ws", server.Host, port));
    auto cookie = Format("client_platform={0};client_version={1};client_locale={2}", OurPlatform(), OurVersion(), GetActiveLocale());
    NetworkLog.Debug("Connecting to server at address {0}", url);
    state = ConnectionState::Connecting;
    // Compression state belongs to one socket; what is left from the last would not fit the new
    // stream.
    zlib = std::make_unique<ZlibHelper>();
    Platform::WebSocketCall call;
    call.Url = url;
    call.Headers = {{"cookie", cookie}};
    call.OnOpen = [this] { OnOpen(); };
    call.OnArrival = [this] { SetHeartbeatTimeout(); };                     // heartbeats queue behind a long message
    call.OnBinary = [this](auto frame) { OnBinary(frame); };
    call.OnText = [this](auto text) { OnText(text); };
    call.OnClosed = [this](int code, std::string_view reason) {
        NetworkLog.Debug("Websocket close, code: {0}, message: {1}", code, reason);
        Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorConnectionClosed, GetText::ButtonReconnect});
    };
    call.OnError = [this](std::string_view reason) {
        NetworkLog.Debug("Error: {0}", reason);
        Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorOnError, GetText::ButtonReconnect});
    };
    try {
        webSocket = std::make_unique<Platform::WebSocket>(needs.Network, std::move(call));
    } catch (const std::exception& error) {
        NetworkLog.Error("Exception during websocket open {0}", error.what());
        Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorOpen, GetText::ButtonRetry, "", true});
    }
}

void ServerConnection::OnOpen() {
    SetHeartbeatTimeout();
    isHeld = true;                                                          // the whole login may fit into one frame
    // Must come before SetAnswerTimeout, which would otherwise clear the deadline instead of
    // giving the login its minute.
    state = ConnectionState::Open;
    SetAnswerTimeout();
    if (sessionToken.empty()) SendAuthenticationMessage();
    else SendReconnectMessage();
}

void ServerConnection::SendAuthenticationMessage() {
    Pb::Messages::C2S_Authenticate message;
    message.DeviceId = Device.DeviceId();
    message.DeviceName = DeviceInformation::DeviceName();
    message.DeviceModel = DeviceInformation::DeviceModel();
    message.DeviceSystemMemory = DeviceInformation::SystemMemorySize();
    message.DevicePlatformType = DeviceInformation::PlatformTypeCode;
    message.SecurityToken = Or(ConfigurationOverride::Instance().SecurityToken, needs.Settings.SecurityToken);
    message.DeviceSystemLanguage = Engine::ActiveLanguageName(needs.Preferences.GetInt("Language", -1));
    // Empty when nothing is stored; otherwise the server learns which configuration we hold and
    // can leave it out.
    message.ConfigVersion = storage.GetStoredHash("cfg");
    message.Locale = GetActiveLocale();
    message.L10nVersion = storage.GetStoredHash("l10n");
    message.ClientVersion = ClientVersion;
    message.ClientOsVersion = DeviceInformation::OsVersion();
    message.ClientOsPlatform = ClientPlatform;
    SendControlMessage(Protocol.Pack(message, 0));
}

// configHash is the one kept since the login, not looked up in storage again.
void ServerConnection::SendReconnectMessage() {
    Pb::Messages::C2S_Reconnect message;
    message.DeviceId = Device.DeviceId();
    message.SecurityToken = Or(ConfigurationOverride::Instance().SecurityToken, needs.Settings.SecurityToken);
    message.SessionToken = sessionToken;
    message.ConfigHash = configHash;
    message.Locale = GetActiveLocale();
    message.ClientVersion = ClientVersion;
    SendControlMessage(Protocol.Pack(message, 0));
}

}
