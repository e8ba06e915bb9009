/*
 * Numbers requests and lays out the header that precedes them on the wire.
 */
#include "network/wire/packing.h"

#include "core/bytes.h"
#include "protocol/messages.h"

namespace Qor::Network {

std::string PackedMessage::Header() const {
    std::string header;
    AppendBigEndian(header, Id);
    AppendBigEndian(header, Timestamp);
    AppendBigEndian(header, SequenceId);
    return header;
}

PackedMessage WireProtocol::Pack(uint32_t id, std::string_view data, int64_t timestamp) {
    using namespace Pb::Messages;
    // These three take no number, so the requests' own numbers stay without gaps, as
    // ServerConnection::Send expects: a heartbeat packed between 5 and 6 leaves them 5 and 6.
    bool isNumbered = id != C2S_HeartBeat::MessageId && id != C2S_Authenticate::MessageId && id != C2S_Reconnect::MessageId;
    return {.Id = id, .Timestamp = timestamp, .SequenceId = isNumbered ? next++ : 0, .Data = std::string(data)};
}

void MessageDispatcher::SendRecord(uint32_t messageId, const void* record, Writer write) {
    // The buffer is reused from record to record; Pack copies it.
    bytes.clear();
    write(record, bytes);
    sender.Send(protocol.Pack(messageId, bytes, clock.MillisecondsSinceEpoch()));
}

}
