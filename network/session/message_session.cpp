/*
 * Queues requests, sends them one per Update and judges by deadlines whether the server still
 * answers. A request goes from Send into pendingMessages, then through SendNextRequest into
 * unacknowledgedMessages; control messages skip both queues. Arriving frames pass from OnBinary,
 * which inflates them, to OnPayload, which routes them to the connection and its handler. isHeld
 * stops requests while the line is unproven, and a deadline of 0 means that none is running. A
 * broken line ends in Reconnect, which leaves both queues as they are.
 */
#include "core/log.h"
#include "engine/foundation/get_text.h"
#include "network/session/server_connection.h"
#include "protocol/messages.h"

// How messages wait, leave and arrive, and how a dead line is noticed.
namespace Qor::Network {

using Engine::ConfigurationOverride;
namespace GetText = Engine::GetText;

static constexpr int64_t HB_TIMEOUT_MS = 15000, LOGIN_TIMEOUT_MS = 60000;
static constexpr size_t MostUnacknowledged = 50;

void ServerConnection::Send(PackedMessage message) {
    // A gap is only logged: the message is queued all the same and its number becomes the new
    // measure. After 7, a 9 is reported, and the 10 behind it is not.
    if (message.SequenceId != lastEnqueuedMessageSequenceId + 1)
        NetworkLog.Error("Received message with sequenceId of {0}, but previous message sequenceId was {1}", message.SequenceId,
                         lastEnqueuedMessageSequenceId);
    lastEnqueuedMessageSequenceId = message.SequenceId;
    pendingMessages.push_back(std::move(message));
}

void ServerConnection::Update() {
    // No socket exists yet in this state, so it comes before the check for an open one.
    // OpenConnection changes the state, and thus runs once per attempt.
    if (state == ConnectionState::WaitForAssetBundles) {
        if (needs.Downloader.PreloadBundlesDownloaded()) OpenConnection();
        isHeld = false;
        return;
    }
    if (!IsOpen()) {
        heartBeatTimeoutAt = 0;
        isHeld = true;
        return;
    }
    if (HeartbeatIsOverdue()) {
        NetworkLog.Debug("Heartbeat timeout at: {0}, time: {1}", heartBeatTimeoutAt, needs.Milliseconds());
        return Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorTimeout, GetText::ButtonReconnect});
    }
    // Until the login is through, only control messages may leave.
    if (state != ConnectionState::Ready) isHeld = true;
    if (!isHeld && !pendingMessages.empty()) SendNextRequest();
}

void ServerConnection::SendNextRequest() {
    // With 50 unacknowledged one more still goes; at 51 sending stops. The deadline is set only
    // when there is none, or each frame would push it further off.
    if (unacknowledgedMessages.size() > MostUnacknowledged) {               // the line may only be slow
        if (!answerTimeoutAt) answerTimeoutAt = needs.Milliseconds() + HB_TIMEOUT_MS;
        return;
    }
    // Moved over before it is sent, so that a request whose sending throws is already among those
    // kept for the next connection.
    auto& message = unacknowledgedMessages.emplace_back(std::move(pendingMessages.front()));
    pendingMessages.pop_front();
    try {
        NetworkLog.Debug("Sending {0} bytes: {1}", C2S_MessageIdToName(message.Id), message.Data.size());
        SendCompressedMessage(message);
    } catch (const std::exception& error) {
        NetworkLog.Error("Exception while sending data! {0}", error.what());
        Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorSend, GetText::ButtonReconnect, "", true});
    }
}

void ServerConnection::SendControlMessage(const PackedMessage& message) {
    bool isHeartBeat = message.Id == Pb::Messages::C2S_HeartBeat::MessageId;
    if (!isHeartBeat || ConfigurationOverride::Instance().LogHeartbeatMessages)
        NetworkLog.Debug("Sending control message: {0} bytes: {1}", C2S_MessageIdToName(message.Id), message.Data.size());
    // Dropped rather than queued: OnOpen builds the login messages anew for each socket.
    if (!IsOpen()) return;
    try {
        SendCompressedMessage(message);
    } catch (const std::exception& error) {
        NetworkLog.Error("Exceptin during SendControlMessage {0}", error.what());
        Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorSendControl, GetText::ButtonRetry, "", true});
    }
}

void ServerConnection::SendCompressedMessage(const PackedMessage& message) {
    webSocket->SendBinary(message.Header() + zlib->Deflate(message.Data));
}

void ServerConnection::OnBinary(std::string_view frame) {
    lastMessageReceiveTime = needs.Milliseconds();
    if (frame.empty()) return NetworkLog.Error("Received an empty frame");
    auto payload = frame.substr(1);
    std::string inflated;
    try {
        // The first byte tells whether the rest is compressed: 0 means it is taken as it stands.
        // inflated lives outside the try because payload is only a view into it.
        if (frame[0]) payload = inflated = zlib->Inflate(payload);
    } catch (const std::exception& error) {                                 // whatever follows cannot be read either
        NetworkLog.Exception(error);
        return Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorOnError, GetText::ButtonReconnect});
    }
    OnPayload(payload);
}

void ServerConnection::OnPayload(std::string_view payload) {
    using namespace Pb::Messages;
    uint32_t id = 0;
    try {
        id = S2C_MessageId(payload);
        if (id != S2C_HeartBeat::MessageId && id != S2C_Acknowledge::MessageId)
            NetworkLog.Debug("Routing message: {0} bytes: {1}", S2C_MessageIdToName(id), payload.size());
        if (state == ConnectionState::Open && id != S2C_HeartBeat::MessageId) SetAnswerTimeout();
        Route(payload, {this, handler});
    } catch (const std::exception& error) {
        NetworkLog.Exception(error);
        // A failure in another message costs just that message; these four carry the login on.
        bool isAwaited = id == S2C_GameConfig::MessageId || id == S2C_L10N::MessageId || id == S2C_Authenticated::MessageId ||
                         id == S2C_Reconnected::MessageId;
        if (state == ConnectionState::Open && isAwaited)                    // the login would never end
            Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorOnError, GetText::ButtonReconnect});
    }
}

void ServerConnection::OnText(std::string_view text) {
    NetworkLog.Debug("Text message: {0}", text);
    if (auto notice = ReadTextFrame(text)) Reconnect(*notice);
}

bool ServerConnection::HeartbeatIsOverdue() const {
    // With an arrival at 100000 the deadline is 115000; at 115000 the line still counts as alive,
    // at 115001 it is overdue.
    return heartBeatTimeoutAt && needs.Milliseconds() > heartBeatTimeoutAt && !ConfigurationOverride::Instance().DisableHeartbeatTimeout &&
           !needs.PurchaseDialogOpen();
}

void ServerConnection::SetHeartbeatTimeout() {
    heartBeatTimeoutAt = needs.Milliseconds() + HB_TIMEOUT_MS;
    if (ConfigurationOverride::Instance().LogHeartbeatMessages) NetworkLog.Debug("Set heartbeat timeout to {0}", heartBeatTimeoutAt);
}

// The login has a minute, counted anew from whatever else the server says. Requests have their time once too many wait.
void ServerConnection::SetAnswerTimeout() {
    // Outside the login this clears the deadline; SendNextRequest starts a new one if too many
    // requests still wait.
    answerTimeoutAt = state == ConnectionState::Open ? needs.Milliseconds() + LOGIN_TIMEOUT_MS : 0;
}

void ServerConnection::GiveUpWaiting() {
    // The state tells which wait ran out. A login can be begun again, whereas the other case goes
    // through Disconnect, which drops the pending requests and stops the game.
    if (state == ConnectionState::Open) {
        NetworkLog.Debug("The login was never answered");
        return Reconnect({GetText::NetworkErrorTitle, GetText::NetworkErrorTimeout, GetText::ButtonReconnect});
    }
    NetworkLog.Error("Over 50 unacknowledged messages in queue, count: {0}, forcing disconnect", unacknowledgedMessages.size());
    Disconnect({"Network error", "No acknowledge from server for sent messages, please quit the game and restart to try again", "Quit"});
}

void ServerConnection::OnApplicationPause(bool paused) { Watch(!paused, paused ? "Paused" : "Unpaused"); }
void ServerConnection::OnApplicationFocus(bool focused) { Watch(focused, focused ? "Gained focus" : "Lost focus"); }

// Helps only while the socket is open and the state is Ready, since otherwise Update holds the
// requests again.
void ServerConnection::OnApplicationQuit() { isHeld = false; }

// While the game is in the background the server's silence means nothing. Afterwards the server must be heard once before
// requests go out, since the line may have died in the meantime.
void ServerConnection::Watch(bool isWatching, const char* why) {
    if (!isWatching) {
        NetworkLog.Debug("{0}, set heartbeat timeout to 0", why);
        heartBeatTimeoutAt = 0;
        return;
    }
    NetworkLog.Debug("{0}, {1}", why, IsOpen() ? "set heartbeat timeout to future" : "no server connection");
    if (IsOpen()) SetHeartbeatTimeout();
    SetAnswerTimeout();
    isHeld = true;
}

int64_t ServerConnection::MillisecondsSinceLastReceivedMessage() const {
    return lastMessageReceiveTime ? needs.Milliseconds() - lastMessageReceiveTime : 0;
}

}
