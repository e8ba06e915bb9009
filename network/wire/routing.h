#pragma once

#include "protocol/codec.h"
#include "protocol/fwd.h"

#include <initializer_list>

namespace Qor::Network {

// Takes server messages: it has a Receive(const S2C_X&) for each kind that it handles, and OnMessage calls Deliver(*this, ...).
struct IMessageReceiver {
    virtual ~IMessageReceiver() = default;
    virtual bool OnMessage(uint32_t id, std::string_view body) = 0;         // false when it does not handle this kind
};

// Decodes the message for the Receive that takes it. Its callers include protocol/messages.h.
template<class Receiver, class... Messages>
bool Deliver(Receiver& receiver, uint32_t id, std::string_view body, TypeList<Messages...>) {
    auto receive = [&]<class Message>(std::type_identity<Message>) {
        if constexpr (requires(const Message& message) { receiver.Receive(message); })
            if (id == Message::MessageId) return receiver.Receive(Pb::Read<Message>(body)), true;
        return false;
    };
    return (receive(std::type_identity<Messages>()) || ...);
}
template<class Receiver>
bool Deliver(Receiver& receiver, uint32_t id, std::string_view body) {
    return Deliver(receiver, id, body, Pb::Messages::ServerMessages());
}

// Hands a payload of the server, an identifier and a record, to the receivers that handle it. What goes wrong in decoding or
// in a receiver is thrown on, and costs this payload only.
void Route(std::string_view payload, std::initializer_list<IMessageReceiver*> receivers);

// Names for the log: "C2S_TuneRune"; "Unknown" for identifiers of no request or no server message.
std::string_view C2S_MessageIdToName(uint32_t id);
std::string_view S2C_MessageIdToName(uint32_t id);
uint32_t S2C_MessageId(std::string_view payload);                           // std::out_of_range when it is too short
std::string_view S2C_MessageName(std::string_view payload);

}
