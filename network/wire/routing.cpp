/*
 * Turns message identifiers into names and hands server payloads to receivers. Route reads the
 * identifier at the front, refuses the payload when no server message has it, and otherwise offers
 * the bytes behind it to the receivers.
 */
#include "network/wire/routing.h"

#include "core/bytes.h"
#include "core/log.h"

namespace Qor::Network {

namespace {

std::string_view NameOfMessage(uint32_t id, std::string_view direction) {
    auto* record = Pb::FindMessage(id);
    auto name = record ? record->FullName.substr(record->FullName.rfind('.') + 1) : "";
    return name.starts_with(direction) ? name : "Unknown";
}

}

void Route(std::string_view payload, std::initializer_list<IMessageReceiver*> receivers) {
    // Under 4 bytes there is no identifier to read and S2C_MessageId would throw; such a payload
    // is logged as -1 instead.
    uint32_t id = payload.size() < 4 ? uint32_t(-1) : S2C_MessageId(payload);
    auto name = S2C_MessageIdToName(id);
    if (name == "Unknown") return NetworkLog.Error("Unknown message id {0}", int32_t(id));
    bool isHandled = false;
    // The |= does not stop at the first true, so a message reaches all receivers even when an
    // earlier one has handled it.
    for (auto* receiver : receivers) isHandled |= receiver->OnMessage(id, payload.substr(4));
    if (!isHandled) NetworkLog.Error("No handler for message {0}", name);
}

std::string_view C2S_MessageIdToName(uint32_t id) { return NameOfMessage(id, "C2S_"); }
std::string_view S2C_MessageIdToName(uint32_t id) { return NameOfMessage(id, "S2C_"); }
uint32_t S2C_MessageId(std::string_view payload) { return ByteReader(payload).BigEndian<uint32_t>(); }
std::string_view S2C_MessageName(std::string_view payload) { return S2C_MessageIdToName(S2C_MessageId(payload)); }

}
