/*
 * Acts on the server's messages about the connection, which come from OnMessage through Deliver to
 * the overloads of Receive. At login both tables, in either order, must arrive before
 * S2C_Authenticated, which passes them to the handler and makes the connection ready. After that,
 * heartbeats and acknowledgements keep the timeouts and the list of unacknowledged requests up to
 * date. After a break, S2C_Reconnected puts the requests the server lacks back in line, and
 * FindGap checks that none is missing. Failures end in Reconnect or Disconnect with a notice.
 */
#include "core/log.h"
#include "engine/foundation/get_text.h"
#include "network/session/server_connection.h"
#include "protocol/config.h"
#include "protocol/messages.h"

// What the server says about the connection itself.
namespace Qor::Network {

using namespace Pb::Messages;
namespace GetText = Engine::GetText;

bool ServerConnection::OnMessage(uint32_t id, std::string_view body) { return Deliver(*this, id, body); }

template<class Message>
static ConnectionNotice NoticeOf(const char* name, const Message& message) {
    NetworkLog.Debug("Received {0} {1} {2} {3}", name, message.Title, message.Message, message.Button);
    return {message.Title, message.Message, message.Button, "", true};
}

static ConnectionNotice TableFailure(const char* message) {
    return {GetText::NetworkErrorTitle, message, GetText::ButtonReconnect, "", true};
}

// --- login ---

void ServerConnection::Receive(S2C_Authenticated message) {
    NetworkLog.Debug("Received S2C_Authenticated msg for {0}", message.State ? message.State->Id : Pb::Text());
    // The tables are kept by ReceiveTable. One that never came, or came with a result that
    // ReceiveTable passes over, is noticed here at the latest.
    if (!localization) {
        NetworkLog.Error("Localization not received before S2C_Authenticated!");
        return Reconnect(TableFailure(GetText::NetworkErrorL10N));
    }
    if (!gameConfig) {
        NetworkLog.Error("GameConfig not received before S2C_Authenticated!");
        return Reconnect(TableFailure(GetText::NetworkErrorGameConfig));
    }
    // Token and hash are copied first, because the message and the config are moved away below.
    sessionToken = message.SessionToken;
    configHash = gameConfig->Hash;
    // Ready before the handler is called, so whatever it does in OnAuthenticated meets a
    // connection that is in use.
    state = ConnectionState::Ready;
    SetAnswerTimeout();
    handler->OnAuthenticated(std::make_shared<S2C_Authenticated>(std::move(message)), std::move(gameConfig), std::move(localization));
}

void ServerConnection::Receive(const S2C_AuthenticationFailed& message) { Reconnect(NoticeOf("S2C_AuthenticationFailed", message)); }

// How the log and the player hear of one of the two tables.
struct ServerConnection::Table {
    // Id names the table in the storage and Notice is for the player; the rest goes to the log,
    // where {0} stands for the locale.
    const char *Id, *Cached, *CacheFailed, *Received, *Damaged, *Notice;
};

// Serves both tables: a record type without a Locale gives empty text, and its log lines have no
// place for it.
template<class Record>
static std::string LocaleOf(const Record& record) {
    if constexpr (requires { record.Locale; }) return record.Locale;
    else return "";
}

// Fills record either from the storage, when the server says that the table is unchanged, or from
// the compressed data in the message. Other results leave it as it was. Message and record types
// may differ, as long as they have the fields used here.
template<class Record, class Message>
void ServerConnection::ReceiveTable(std::shared_ptr<Record>& record, const Message& message, const std::string& compressed,
                                    const Table& table) {
    if (message.Result == Message::ResultCode::Unchanged) {
        record = storage.TryLoad<Record>(table.Id, message.Hash.Get());
        if (record) return NetworkLog.Debug(table.Cached, LocaleOf(*record));
        // The server sent no data, so there is nothing to go on with. This path tries again
        // through the handler and gives no notice, unlike damaged data below.
        NetworkLog.Debug(table.CacheFailed);
        CloseConnection();
        handler->RetryConnection();                                         // which offers no stored one
    } else if (message.Result == Message::ResultCode::NewData) {
        try {
            auto bytes = InflateWhole(compressed);
            if (bytes.empty()) throw std::runtime_error("It is empty.");
            // Assigned only once reading has succeeded, so data that cannot be unpacked or read
            // leaves record untouched.
            record = std::make_shared<Record>(Pb::Read<Record>(bytes));
            // Stored after it could be read, so a damaged table does not get into the storage. It
            // is kept compressed, as it came, under the hash that the record itself carries.
            storage.Store(table.Id, record->Hash.Get(), compressed);
            NetworkLog.Debug(table.Received, LocaleOf(*record));
        } catch (const std::exception& error) {
            NetworkLog.Debug("{0} {1}", table.Damaged, error.what());
            Reconnect(TableFailure(table.Notice));
        }
    }
}

void ServerConnection::Receive(const S2C_GameConfig& message) {
    ReceiveTable(gameConfig, message, message.CompressedCfg,
                 {"cfg",
                  "Using cached GameConfig.",
                  "Tried to use cached GameConfig, but failed. Reconnecting to get a new one from server.",
                  "Received new GameConfig from server.",
                  "Error while decompressing and deserializing received game config!",
                  GetText::NetworkErrorGameConfig});
}

void ServerConnection::Receive(const S2C_L10N& message) {
    ReceiveTable(localization, message, message.CompressedL10n,
                 {"l10n",
                  "Using cached localization data ({0}).",
                  "Tried to use cached localizations but failed. Reconnecting to get new ones from server.",
                  "Received new localization data ({0}) from server.",
                  "Error while decompressing and deserializing received localizations.",
                  GetText::NetworkErrorL10N});
}

// --- while it lasts ---

void ServerConnection::Receive(const S2C_ServerTime& message) {
    NetworkLog.Debug("Received server time {0}", message.ServerTime);
    handler->OnServerTime(message.ServerTime);
}

// Answers with the sequence number it was sent. The hold is lifted before Update, which would
// otherwise find it still set.
void ServerConnection::Receive(const S2C_HeartBeat& message) {
    isHeld = false;
    SetHeartbeatTimeout();
    SendControlMessage(Protocol.Pack(C2S_HeartBeat{.Sequence = message.Sequence}, needs.Clock.MillisecondsSinceEpoch()));
    // Zero means that no answer is awaited. With a deadline of 5000, a heartbeat at 5000 still
    // goes on and one at 5001 gives up, without sending further requests.
    if (answerTimeoutAt && needs.Milliseconds() > answerTimeoutAt) return GiveUpWaiting();
    Update();                                                               // a request that waited for this leaves at once
}

// One acknowledgement stands for the earlier requests too, and progress of this kind sets the
// answer timeout anew.
void ServerConnection::Receive(const S2C_Acknowledge& message) {
    ForgetReceived(message.MessageSeq);
    SetAnswerTimeout();
}

// With 5, 6, 7 and 8 waiting, 7 leaves only 8. A repeated or older number removes nothing.
// Requests still in pendingMessages are not touched.
void ServerConnection::ForgetReceived(int32_t lastReceived) {
    std::erase_if(unacknowledgedMessages, [&](auto& message) { return message.SequenceId <= lastReceived; });
}

// --- after a break ---

void ServerConnection::Receive(S2C_Reconnected message) {
    // Copied because the message is moved to the handler at the end.
    int32_t lastReceived = message.LastReceivedMessageSeq;
    NetworkLog.Debug("Received S2C_Reconnected with last received message by server {0}", lastReceived);
    ForgetReceived(lastReceived);
    // Sent requests are older than those still pending, so they must go in front. With 5, 6, 7
    // sent, 8, 9 pending and 5 received, 6 and 7 remain, 8 and 9 are appended, and 6 to 9 become
    // the new pending list. The list of unacknowledged ones is then empty.
    std::move(pendingMessages.begin(), pendingMessages.end(), std::back_inserter(unacknowledgedMessages));
    pendingMessages = std::exchange(unacknowledgedMessages, {});
    // Checked before the state becomes Ready: with a gap, the handler does not hear of a
    // reconnect.
    if (auto* gap = FindGap(lastReceived)) return Disconnect({"Network error", gap, "Quit"});
    state = ConnectionState::Ready;
    SetAnswerTimeout();
    handler->OnReconnected(std::make_shared<S2C_Reconnected>(std::move(message)));
}

// What is to be sent must go on where the server stopped, up to the last request that was made. Null when it does.
const char* ServerConnection::FindGap(int32_t lastReceived) const {
    // The number that the next new request will get, one above the last one made.
    int32_t next = Protocol.NextMessageSequenceId();
    if (pendingMessages.empty()) {
        // With nothing left to send, the server must have had everything: 9 received fits a next
        // number of 10. A server that claims 12 fails here as well.
        if (lastReceived + 1 == next) return nullptr;
        NetworkLog.Error("Last message received by server had sequenceId of {0}, but client had already sent message with sequence {1}, "
                         "forcing disconnect", lastReceived, next - 1);
        return "Messages to server were lost during reconnect, please quit the application and restart game.";
    }
    // After 5 the server expects 6. A list that begins with 7 has lost one, and one that begins
    // with 5 would repeat it.
    if (int32_t first = pendingMessages.front().SequenceId; first != lastReceived + 1) {
        NetworkLog.Error("Last message received by server had sequenceId of {0}, but first pending message on client has sequence of {1}, "
                         "forcing disconnect", lastReceived, first);
        return "First message expected by server was lost during reconnect, please quit the application and restart game.";
    }
    // With 10 as the next number, the list must end with 9.
    if (pendingMessages.back().SequenceId + 1 != next) {
        NetworkLog.Error("Last pending message on client has sequence of {0}, forcing disconnect", pendingMessages.back().SequenceId);
        return "Last message expected by server was lost during reconnect, please quit the application and restart game.";
    }
    // Both ends can be right with a hole between them: 6, 7, 9 passes the checks above and is
    // caught here.
    for (size_t i = 1; i < pendingMessages.size(); i++) {
        int32_t previous = pendingMessages[i - 1].SequenceId, following = pendingMessages[i].SequenceId;
        if (following == previous + 1) continue;
        NetworkLog.Error("Previous message sequenceId was {0} followed by message with {1}, forcing disconnect", previous, following);
        return "Lost messages during reconnect, please quit the application and restart game.";
    }
    return nullptr;
}

// --- its end ---

void ServerConnection::Receive(const S2C_ReconnectFailed& message) { Disconnect(NoticeOf("S2C_ReconnectFailed", message)); }
// The server's own words are shown, as for a failed login, but that one goes to Reconnect instead.
void ServerConnection::Receive(const S2C_Disconnect& message) { Disconnect(NoticeOf("S2C_Disconnect", message)); }

void ServerConnection::Receive(const S2C_IdleDisconnect&) {
    NetworkLog.Debug("Received S2C_IdleDisconnect");
    // The handler's own text comes first; the English one below is used when it has none.
    if (auto own = handler->TryGetNotice("Server.IdleDisconnect")) return Reconnect(*own);
    Reconnect({"Anyone there?", "You have been disconnect from server due to idle timeout. Click the button below to reconnect again.",
               "RECONNECT", "", true});
}

}
