#pragma once

#include <cstdint>
#include <string>

namespace Qor::Network {

// A request ready to be sent, and to be sent again as it is after a reconnection.
struct PackedMessage {
    uint32_t Id = 0;
    int64_t Timestamp = 0;                              // milliseconds since 1970-01-01 UTC
    int32_t SequenceId = 0;                             // 0 for what concerns the connection itself
    std::string Data;                                   // the record's bytes; the connection compresses them

    std::string Header() const;                         // 16 bytes that go before them, uncompressed
};

// Takes packed requests over to the server, in the order of their numbers.
struct IMessageSender {
    virtual ~IMessageSender() = default;
    virtual void Send(PackedMessage message) = 0;
};

}
