#pragma once

#include "sandbox/requests.h"
#include "sandbox/script.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include <zlib.h>

namespace Qor::Sandbox {

namespace asio = boost::asio;
namespace http = boost::beast::http;
namespace websocket = boost::beast::websocket;

// A WebSocket with a client on its other end. Long messages go out as pieces of one compressed stream, short ones as they are.
class Line : public std::enable_shared_from_this<Line> {
public:
    using Take = std::function<void(Line& line, std::string_view frame)>;

    Line(asio::ip::tcp::socket socket, std::shared_ptr<Script> script);
    ~Line() { deflateEnd(&stream); }
    static asio::awaitable<void> Run(std::shared_ptr<Line> self, http::request<http::string_body> opening, Take take);

    bool Send(const ServerMessage& message);                                // false when something went wrong with it
    void SendText(std::string text);
    void Close(bool saysGoodbye = true);                                    // after what has been sent
    bool IsOpen() const { return !isSilent && !isGone; }
    bool IsSilent() const { return isSilent; }                              // we have stopped; the client has all that was sent before
private:
    enum class Kind { Binary, Text, Goodbye, End };
    struct Outgoing { Line::Kind Kind; std::string Bytes; size_t PieceLength = std::string::npos; };

    std::string Compress(std::string_view bytes);
    void Queue(Outgoing outgoing);
    static asio::awaitable<void> Write(std::shared_ptr<Line> self);

    websocket::stream<asio::ip::tcp::socket> socket;
    std::shared_ptr<Script> script;
    z_stream stream{};
    std::deque<Outgoing> waiting;
    bool isWriting = false, isSilent = false, isGone = false;
};

}
