/*
 * Runs a WebSocket as coroutines on the network's io context. One connects, shakes hands and reads
 * until something fails; another sends the queued messages and lives only while there is something
 * to write or a goodbye to say. Both hold the session by shared pointer, so it can outlive the
 * WebSocket object until they end. Errors and time limits meet in Fail, which closes the link, and
 * the reading coroutine then reports the outcome.
 */
#include "platform/net/web_socket.h"

#include "platform/net/link.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>

namespace Qor::Platform {

namespace {

namespace websocket = boost::beast::websocket;

// 64 << 20 is 67,108,864 bytes; a longer message makes the read fail and ends the connection.
constexpr size_t LongestMessage = 64 << 20;
// Seconds that sending the rest and closing may take once the WebSocket object is gone.
constexpr double GoodbyeLimit = 2;

}

struct WebSocket::Session : Activity {
    Session(NetworkAccess::Core& core, WebSocketCall given) :
        core(core), call(std::move(given)), link(core, WebAddress::Read(call.Url, "ws")), giveUpAt(core.Now() + call.ConnectLimit) {}

    static asio::awaitable<void> Run(std::shared_ptr<Session> self) {
        try {
            co_await self->Open();
            while (true) co_await self->ReadMessage();
        } catch (const std::exception& error) {
            self->Fail(ReasonOf(error));
        }
        // Cleared before the last callback, so that code in it sees a closed socket and SendBinary
        // refuses.
        self->isOpen = false;
        self->TellEnd();
    }
    asio::awaitable<void> Open() {
        co_await link.Connect();
        // Must be set before the handshake, whose request it fills. set replaces a field of the
        // same name, so the last of two equal names counts.
        socket.set_option(websocket::stream_base::decorator([this](websocket::request_type& request) {
            for (auto& [name, value] : call.Headers) request.set(name, value);
        }));
        socket.read_message_max(LongestMessage);
        socket.binary(true);
        co_await socket.async_handshake(link.Address().HostAndPort(), link.Address().Target, asio::use_awaitable);
        // Set before OnOpen, which may therefore send already.
        isOpen = true;
        giveUpAt = Never;
        Tell(call.OnOpen);
    }
    asio::awaitable<void> ReadMessage() {
        boost::beast::flat_buffer buffer;
        boost::system::error_code error;
        do {
            // The error is kept instead of thrown, so that a close by the server can be told from
            // a failure before the coroutine ends. A limit of 0 leaves the size of each part to
            // the library.
            co_await socket.async_read_some(buffer, 0, asio::redirect_error(asio::use_awaitable, error));
            if (!error) Tell(call.OnArrival);
        } while (!error && !socket.is_message_done());
        saidGoodbye = error == websocket::error::closed;
        if (error) throw boost::system::system_error(error);
        // The view points into the local buffer, so a callback must copy what it wants to keep.
        std::string_view message(static_cast<const char*>(buffer.cdata().data()), buffer.size());
        Tell(socket.got_text() ? call.OnText : call.OnBinary, message);
    }

    template<class Callback, class... Arguments>
    void Tell(const Callback& callback, const Arguments&... arguments) {
        if (!dropped) Call(callback, arguments...);
    }
    void TellEnd() {
        auto& [code, reason] = socket.reason();
        // A close frame may carry no code; that is reported as 1005, no_status.
        int known = code ? int(code) : websocket::close_code::no_status;
        if (saidGoodbye) Tell(call.OnClosed, known, std::string_view(reason.data(), reason.size()));
        else Tell(call.OnError, failure);
    }

    static asio::awaitable<void> Write(std::shared_ptr<Session> self) {
        try {
            // An element is removed only after it is sent, because the write reads from it.
            // Messages pushed meanwhile do not move it, as a deque leaves its elements in place.
            for (; !self->waiting.empty(); self->waiting.pop_front())
                co_await self->socket.async_write(asio::buffer(self->waiting.front()), asio::use_awaitable);
            // Also reached when the object ends during a write: StartWriting then does nothing,
            // and the running loop says goodbye after the last message.
            if (self->dropped) co_await self->socket.async_close(websocket::close_code::normal, asio::use_awaitable);
        } catch (const std::exception& error) {
            self->Fail(ReasonOf(error));
        }
        self->isWriting = false;
    }
    void StartWriting(std::shared_ptr<Session> self) {
        // A stream allows one write at a time, so a second call leaves its message to the running
        // coroutine.
        if (!std::exchange(isWriting, true)) asio::co_spawn(core.io, Write(std::move(self)), asio::detached);
    }

    void Fail(std::string_view why) {                                       // Run then ends, and tells
        // The first reason stays; errors that follow from closing the link would otherwise hide
        // it.
        if (failure.empty()) failure = why;
        link.Close();
    }
    void CheckTime(double now) override {
        link.CheckTime(now);
        if (now >= giveUpAt) Fail("No answer in time.");
    }

    NetworkAccess::Core& core;
    WebSocketCall call;
    Link link;
    // Declared after link, which it refers to and which must be constructed first.
    websocket::stream<Link&> socket{link};
    std::deque<std::string> waiting;
    std::string failure;
    // The connect limit at first, Never while open, the goodbye limit after the object is gone.
    double giveUpAt;
    bool isOpen = false, isWriting = false, saidGoodbye = false;
    bool dropped = false;                                                   // nobody wants to hear of it any more
};

WebSocket::WebSocket(NetworkAccess& network, WebSocketCall call) : session(std::make_shared<Session>(network.Shared(), std::move(call))) {
    network.Shared().activities.push_back(session);
    asio::co_spawn(network.Shared().io, Session::Run(session), asio::detached);
}

WebSocket::~WebSocket() {
    session->dropped = true;
    if (session->isOpen) {
        session->giveUpAt = session->core.Now() + GoodbyeLimit;
        session->StartWriting(session);
    } else {
        session->link.Close();
    }
}

bool WebSocket::IsOpen() const { return session->isOpen; }

void WebSocket::SendBinary(std::string bytes) {
    if (!session->isOpen) throw std::runtime_error("The WebSocket is not open.");
    session->waiting.push_back(std::move(bytes));
    session->StartWriting(session);
}

}
