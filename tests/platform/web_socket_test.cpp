/*
 * Sets a Beast websocket server and the client's WebSocket against one another over a loopback
 * connection. The server takes a connection in a coroutine and keeps what arrives on it, while the
 * fixture turns the client's callbacks into lines in one list, so that a test can compare their
 * kind, content, order and number in one go. A test opens the socket, lets one side act and then
 * waits, by Until or Frame, for the lines that it expects.
 */
#include "platform/net/web_socket.h"
#include "tests/platform/loopback.h"
#include "tests/support/log_lines.h"

#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>

using namespace Qor;
using namespace Qor::Platform;
namespace websocket = boost::beast::websocket;

namespace {

struct SocketServer : Loopback {
    std::optional<websocket::stream<tcp::socket>> Stream;
    websocket::request_type Request;
    std::vector<std::string> Received;
    std::optional<websocket::close_reason> Goodbye;

    SocketServer() { asio::co_spawn(Io, Serve(), asio::detached); }
    asio::awaitable<void> Serve() {
        Stream.emplace(co_await Acceptor.async_accept(asio::use_awaitable));
        boost::beast::flat_buffer buffer;
        co_await boost::beast::http::async_read(Stream->next_layer(), buffer, Request, asio::use_awaitable);
        co_await Stream->async_accept(Request, asio::use_awaitable);
        boost::system::error_code error;
        while (true) {
            boost::beast::flat_buffer message;
            // The end of the connection comes back as an error code instead of an exception, so
            // the line after the loop still runs.
            co_await Stream->async_read(message, asio::redirect_error(asio::use_awaitable, error));
            if (error) break;
            Received.push_back(boost::beast::buffers_to_string(message.data()));
        }
        // Set only after a closing handshake. A connection that just breaks leaves it empty.
        if (error == websocket::error::closed) Goodbye = Stream->reason();
    }
    void Send(std::string_view message, bool isText = false) {
        Stream->text(isText);
        Stream->write(asio::buffer(message));
    }
};

struct WebSocketTest : testing::Test {
    SocketServer server;
    NetworkAccess network{server.Settings()};
    std::vector<std::string> events;
    // Declared after network and events, so it is destroyed before them; its callbacks write to
    // events.
    std::optional<WebSocket> socket;

    WebSocketCall Call(std::string url) {
        return {.Url = std::move(url),
                .Headers = {{"cookie", "client_platform=android"}},
                .OnOpen = [this] { events.push_back("open"); },
                .OnBinary = [this](std::string_view bytes) { events.push_back("binary " + std::string(bytes)); },
                .OnText = [this](std::string_view text) { events.push_back("text " + std::string(text)); },
                .OnClosed = [this](int code, std::string_view reason) { events.push_back(Format("closed {0} {1}", code, reason)); },
                .OnError = [this](std::string_view) { events.push_back("error"); }};
    }
    // Needs an empty events list, since any line left in it would end the wait at once, and a
    // Serve that is ready to accept. The ASSERT leaves only this method, so the calling test goes
    // on after a failure.
    void Open() {
        socket.emplace(network, Call(server.Url("ws", "/ws")));
        EXPECT_FALSE(socket->IsOpen());
        EXPECT_THROW(socket->SendBinary("early"), std::runtime_error);
        server.Until(network, [&] { return !events.empty(); });
        ASSERT_EQ(events, std::vector<std::string>{"open"});
        EXPECT_TRUE(socket->IsOpen());
        events.clear();
    }
    void Expect(std::vector<std::string> expected) {
        server.Until(network, [&] { return events.size() >= expected.size(); });
        // The wait ends as soon as there are enough lines. These further frames give a surplus
        // callback the time to show up and spoil the comparison.
        for (int i = 0; i < 20; i++) server.Frame(network);
        EXPECT_EQ(events, expected);
    }
};

TEST_F(WebSocketTest, CarriesMessagesInTheirOrder) {
    Open();
    EXPECT_EQ(server.Request.target(), "/ws");
    EXPECT_EQ(server.Request["cookie"], "client_platform=android");

    std::vector<std::string> sent;
    // The lengths are cubes from 0 to 24389. They include 125, the longest that fits the short
    // length of a frame, and 216, which needs the longer form.
    for (int i = 0; i < 30; i++) socket->SendBinary(sent.emplace_back(std::string(size_t(i * i * i), char('a' + i % 26))));
    server.Until(network, [&] { return server.Received.size() == sent.size(); });
    EXPECT_EQ(server.Received, sent);

    server.Send("one");
    server.Send("two", true);
    // The ping must not reach any callback, while the empty message after it must.
    server.Stream->ping({});
    server.Send("");
    Expect({"binary one", "text two", "binary "});
}

TEST_F(WebSocketTest, TellsOnceHowItEnded) {
    struct Case { const char* What; std::function<void()> End; std::string Event; };
    // Writes to the TCP socket below the stream, because Beast itself would not produce such
    // frames. The lambda keeps only a view, which is enough for string literals. Those with a zero
    // byte need their length given, or the view would end there.
    auto raw = [&](std::string_view bytes) { return [this, bytes] { asio::write(server.Stream->next_layer(), asio::buffer(bytes)); }; };
    const Case cases[] = {
        {"goodbye", raw({"\x88\x06\x03\xe9late", 8}), "closed 1001 late"},
        {"a goodbye without a reason", raw({"\x88\0", 2}), "closed 1005 "},
        {"dropped", [&] { server.Stream->next_layer().close(); }, "error"},
        {"a kind of frame that does not exist", raw("\x87\x01x"), "error"},
        {"a masked frame", raw({"\x82\x81\0\0\0\0x", 7}), "error"},
        {"a text that is none", raw("\x81\x01\xff"), "error"},
        {"a length beyond all bounds", raw("\x82\x7f\x7f\xff\xff\xff\xff\xff\xff\xff"), "error"},
    };
    for (auto& [what, end, event] : cases) {
        SCOPED_TRACE(what);
        Open();
        end();
        Expect({event});
        EXPECT_FALSE(socket->IsOpen());
        events.clear();
        // Serve accepts a single connection, so the next round needs a new one.
        asio::co_spawn(server.Io, server.Serve(), asio::detached);
    }
}

TEST_F(WebSocketTest, TellsWhenItDoesNotOpen) {
    struct Case { const char* What; std::string Scheme; const char* Answer; double After; };
    const Case cases[] = {
        {"another answer", "ws", "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n", 0},
        {"a wrong key", "ws",
         "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: upgrade\r\nSec-WebSocket-Accept: x\r\n\r\n", 0},
        {"no answer", "ws", "", 10},
        {"no secure line", "wss", "HTTP/1.1 400 Bad Request\r\n\r\n", 0},
    };
    for (auto& [what, scheme, answer, after] : cases) {
        SCOPED_TRACE(what);
        events.clear();
        Loopback silent;
        socket.emplace(network, Call(silent.Url(scheme)));
        // Accepts the connection but leaves the handshake to the test, which writes the answer by
        // hand. An empty answer writes nothing and leaves the client waiting.
        tcp::socket caller(silent.Io);
        bool accepted = false;
        silent.Acceptor.async_accept(caller, [&](auto) { accepted = true; });
        silent.Until(network, [&] { return accepted; });
        asio::write(caller, asio::buffer(std::string_view(answer)));
        if (after > 0) {
            // With After at 10 the clock first stands at 9.9 seconds, where nothing may be told
            // yet, and then at 10.1, where the error is due.
            server.Seconds += after - 0.1;
            for (int i = 0; i < 20; i++) server.Frame(network);
            EXPECT_TRUE(events.empty());
            server.Seconds += 0.2;
        }
        Expect({"error"});
    }
    // A scheme that is not for websockets is refused by the constructor itself, not through
    // OnError.
    EXPECT_THROW(WebSocket(network, Call("http://127.0.0.1/")), std::invalid_argument);
}

TEST_F(WebSocketTest, SendsWhatWaitsAndSaysGoodbyeWhenItIsDropped) {
    Open();
    // Ten million bytes are handed over and the socket is destroyed without a frame in between.
    // Still the server has to get all 100 messages and then a normal goodbye, while its own
    // message must not reach a callback any more.
    for (int i = 0; i < 100; i++) socket->SendBinary(std::string(100'000, 'x'));
    server.Send("too late");
    socket.reset();
    server.Until(network, [&] { return server.Goodbye.has_value(); });
    EXPECT_EQ(server.Goodbye->code, websocket::close_code::normal);
    EXPECT_EQ(server.Received.size(), 100u);
    EXPECT_TRUE(events.empty());
}

TEST_F(WebSocketTest, AFailingCallbackCostsOnlyItself) {
    LogLines log;
    auto call = Call(server.Url("ws"));
    call.OnBinary = [&](std::string_view bytes) {
        if (bytes == "bad") throw std::runtime_error("cannot read this");
        // Noted before the reset, which destroys the socket while its callback is still running.
        // Nothing after the reset may use the bytes or what the lambda has captured.
        events.emplace_back(bytes);
        socket.reset();                                                     // from within its own callback
    };
    socket.emplace(network, std::move(call));
    server.Until(network, [&] { return !events.empty(); });
    for (auto message : {"bad", "good", "later"}) server.Send(message);
    Expect({"open", "good"});
    EXPECT_EQ(log.Take(), std::vector<std::string>{"cannot read this"});
}

}
