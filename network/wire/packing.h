#pragma once

#include "engine/foundation/services.h"
#include "protocol/codec.h"

namespace Qor::Network {

// A request ready to be sent, and to be sent again just as it is after a reconnection.
struct PackedMessage {
    uint32_t Id = 0;
    int64_t Timestamp = 0;                              // milliseconds since 1970-01-01 UTC
    int32_t SequenceId = 0;                             // 0 for messages about the connection itself
    std::string Data;                                   // the record's bytes, compressed only on their way out

    std::string Header() const;                         // the 16 bytes that go in front of them
};

// The connection, for those who have something to send: takes requests in the order of their numbers.
struct IMessageSender {
    virtual ~IMessageSender() = default;
    virtual void Send(PackedMessage message) = 0;
};

// Packs requests and numbers them 1, 2, 3 ... without a gap, by which the server knows that none is lost. A new login starts
// with a new protocol.
class WireProtocol {
public:
    PackedMessage Pack(uint32_t id, std::string_view data, int64_t timestamp);
    template<class Request>
    PackedMessage Pack(const Request& request, int64_t timestamp) {
        return Pack(Request::MessageId, Pb::Write(request), timestamp);
    }
    int32_t NextMessageSequenceId() const { return next; }
private:
    int32_t next = 1;
};

// What the rules send their requests with.
class MessageDispatcher : public Engine::IMessageDispatcher {
public:
    MessageDispatcher(IMessageSender& sender, WireProtocol& protocol, const Engine::IClock& clock)
        : sender(sender), protocol(protocol), clock(clock) {}
protected:
    void SendRecord(uint32_t messageId, const void* record, Writer write) override;
private:
    IMessageSender& sender;
    WireProtocol& protocol;
    const Engine::IClock& clock;
    std::string bytes;                                  // keeps its room, as requests carry the player's whole state
};

}
