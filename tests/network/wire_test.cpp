/*
 * Checks the two halves of the wire format: how outgoing messages are numbered and packed, and how
 * incoming payloads find their handlers. For sending, a dispatcher packs with a frozen clock and
 * drops the results into an Outbox, where headers and bodies can be compared byte by byte. For
 * receiving, Route is given hand-made payloads and a list of receivers that write down what
 * Deliver hands them.
 */
#include "core/bytes.h"
#include "network/wire/packing.h"
#include "network/wire/routing.h"
#include "protocol/messages.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Network;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;

namespace {

// A fixed time makes the eight time bytes in the header predictable: 1,500,000,000,000 is
// 0x15D3EF79800.
struct FrozenClock : Engine::IClock {
    int64_t MillisecondsSinceEpoch() const override { return 1'500'000'000'000; }
    void SetReferenceOffset(int64_t) override {}
};

struct Outbox : IMessageSender, std::vector<PackedMessage> {
    void Send(PackedMessage message) override { push_back(std::move(message)); }
};

// Carries the id of a real request but throws as soon as its fields are asked for, so that packing
// fails midway.
struct UnwritableRequest {
    static constexpr uint32_t MessageId = C2S_TuneRune::MessageId;
    static const Pb::RecordInfo& RecordTable() { throw std::runtime_error("cannot be written"); }
};

TEST(Packing, NumbersWhatTheServerMustNotMiss) {
    Outbox outbox;
    WireProtocol protocol;
    FrozenClock clock;
    MessageDispatcher dispatcher(outbox, protocol, clock);
    C2S_TuneRune tune;
    // Much longer than the messages packed after it, so that leftovers in a reused buffer would be
    // visible in them.
    tune.StateAfter = std::string(5000, 'x');

    dispatcher.Send(tune);
    // Packed between two numbered requests, yet it takes no number: its header ends in four zero
    // bytes and the next request is still 2.
    auto answer = protocol.Pack(C2S_HeartBeat{.Sequence = 3}, 1'500'000'000'000);
    dispatcher.Send(C2S_VerifyConnection{.Index = 7});
    dispatcher.Send(C2S_InAppValidatePurchase());
    // A request that fails to pack must not use up a number. The next one gets 4, or the server
    // would wait for a gap that nothing fills.
    EXPECT_THROW(dispatcher.Send(UnwritableRequest()), std::runtime_error);
    for (int i = 0; i < 4; i++) dispatcher.Send(tune);

    std::vector<int32_t> numbers;
    for (auto& message : outbox) numbers.push_back(message.SequenceId);
    EXPECT_THAT(numbers, ElementsAre(1, 2, 3, 4, 5, 6, 7));
    EXPECT_EQ(protocol.NextMessageSequenceId(), 8);
    // Four bytes of id, eight of time and four of sequence number, all big-endian; here the number
    // is 7. The length 16 is spelled out because the literal contains zero bytes, at which it
    // would otherwise end.
    EXPECT_EQ(outbox.back().Header(), std::string("\x76\x95\xC8\x01\x00\x00\x01\x5D\x3E\xF7\x98\x00\x00\x00\x00\x07", 16));
    EXPECT_EQ(answer.Header(), std::string("\x24\xBD\x80\xF0\x00\x00\x01\x5D\x3E\xF7\x98\x00\x00\x00\x00\x00", 16));
    EXPECT_EQ(answer.Data, "\x08\x03");
    EXPECT_EQ(outbox[0].Data, Pb::Write(tune));
    EXPECT_EQ(outbox[1].Data, "\x08\x07");                                  // nothing is left of the longer one before
    // Skips the id. A time of -1 is written as eight 0xff bytes, and logging in takes no number.
    EXPECT_EQ(protocol.Pack(C2S_Authenticate(), -1).Header().substr(4), std::string(8, '\xff') + std::string(4, '\0'));
}

// Handles every kind of message, or the two that it names.
struct Everything : IMessageReceiver {
    std::vector<std::string_view> Received;
    // The sizeof counts the terminating zero, which makes up for the dot after the package name,
    // so exactly "Qor.Pb.Messages." is cut off.
    template<class Message>
    void Receive(const Message&) { Received.push_back(Message::RecordTable().FullName.substr(sizeof "Qor.Pb.Messages")); }
    bool OnMessage(uint32_t id, std::string_view body) override { return Deliver(*this, id, body); }
};
struct Two : IMessageReceiver {
    std::vector<int64_t> Received;
    void Receive(const S2C_Acknowledge& message) { Received.push_back(message.MessageSeq); }
    void Receive(const S2C_ServerTime& message) {
        // Lets a test see that an exception from a handler gets out through Route.
        if (message.ServerTime < 0) throw std::runtime_error("before all time");
        Received.push_back(message.ServerTime);
    }
    bool OnMessage(uint32_t id, std::string_view body) override { return Deliver(*this, id, body); }
};

// Builds what arrives from the server: a big-endian id of four bytes, then the body.
std::string Payload(uint32_t id, std::string_view body = "") {
    std::string payload;
    AppendBigEndian(payload, id);
    return payload + std::string(body);
}

template<class... Messages>
std::vector<uint32_t> Ids(TypeList<Messages...>) { return {Messages::MessageId...}; }

TEST(Routing, GivesEachMessageToThoseThatHandleIt) {
    LogLines log;
    Everything everything;
    Two two;
    auto ids = Ids(ServerMessages());
    // An empty body reads as a message with default values, so Two notes a 0 for each of its two
    // kinds. Being handled by Two must not keep a message from Everything.
    for (auto id : ids) Route(Payload(id), {&two, &everything});
    ASSERT_EQ(everything.Received.size(), 95u);
    for (size_t i = 0; i < ids.size(); i++) EXPECT_EQ(everything.Received[i], S2C_MessageIdToName(ids[i]));
    EXPECT_THAT(two.Received, ElementsAre(0, 0));
    EXPECT_TRUE(log.empty());

    // The bytes are the tag of field 1 and the value 12.
    Route(Payload(S2C_Acknowledge::MessageId, "\x08\x0c"), {&two});
    EXPECT_EQ(two.Received.back(), 12);
}

TEST(Routing, SaysWhatNobodyHandlesAndThrowsWhatDoesNotRead) {
    LogLines log;
    Two two;
    // Bad ids are logged, not thrown. An empty payload and one of three bytes are too short for an
    // id and count as -1; the id of a client message is unknown in this direction, so its body
    // does not matter.
    for (auto& payload : {Payload(0).substr(4), Payload(S2C_Acknowledge::MessageId).substr(0, 3), Payload(C2S_HeartBeat::MessageId, "x"),
                          Payload(S2C_GuildSearchResponse::MessageId)})
        Route(payload, {&two});
    EXPECT_THAT(log, ElementsAre("Unknown message id -1", "Unknown message id -1", "Unknown message id 616399088",
                                 "No handler for message S2C_GuildSearchResponse"));
    // Once a handler exists, trouble is thrown: first a tag without its value, then a ten-byte
    // number that reads as -1 and is refused by the handler. Neither leaves anything in Received.
    EXPECT_THROW(Route(Payload(S2C_Acknowledge::MessageId, "\x08"), {&two}), std::exception);
    EXPECT_THROW(Route(Payload(S2C_ServerTime::MessageId, "\x08\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01"), {&two}), std::runtime_error);
    EXPECT_TRUE(two.Received.empty());
    EXPECT_EQ(C2S_MessageIdToName(C2S_Authenticate::MessageId), "C2S_Authenticate");
    EXPECT_EQ(C2S_MessageIdToName(S2C_HeartBeat::MessageId), "Unknown");
}

}
