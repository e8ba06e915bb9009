/*
 * Serves one WebSocket: Run accepts it and hands each incoming frame to a callback, while Send
 * builds outgoing frames and spoils them as the script demands. Frames, texts and endings share a
 * queue with a single writer, which keeps their order. Once the line is silent or gone, the queue
 * takes nothing more.
 */
#include "sandbox/line.h"

#include "core/bytes.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/use_awaitable.hpp>

namespace Qor::Sandbox {

static constexpr size_t LongestPlain = 100;

Line::Line(asio::ip::tcp::socket given, std::shared_ptr<Script> script) : socket(std::move(given)), script(std::move(script)) {
    deflateInit(&stream, Z_DEFAULT_COMPRESSION);
    socket.next_layer().set_option(asio::ip::tcp::no_delay(true));
    socket.binary(true);
}

// Holding self keeps the line alive while the coroutine waits. The view given to take is valid
// only during that call, as each frame has its own buffer.
asio::awaitable<void> Line::Run(std::shared_ptr<Line> self, http::request<http::string_body> opening, Take take) {
    try {
        co_await self->socket.async_accept(opening, asio::use_awaitable);
        while (true) {
            boost::beast::flat_buffer buffer;
            co_await self->socket.async_read(buffer, asio::use_awaitable);
            take(*self, std::string_view(static_cast<const char*>(buffer.cdata().data()), buffer.size()));
        }
    } catch (const boost::system::system_error&) {}                         // the client has gone
    self->isGone = true;
}

bool Line::Send(const ServerMessage& message) {
    // A closed line doesn't ask the script, so no step of it is used up.
    auto fault = isSilent || isGone ? Fault::Drop : script->Next(MessageName(message.Id));
    if (fault == Fault::Omit) return false;                                 // before the compressed stream knows of it
    std::string payload;
    AppendBigEndian(payload, message.Id);
    payload += message.Record;
    // The first byte tells the client how to read the rest: 1 for compressed, 0 for plain. The id
    // counts towards the length; a payload of 100 bytes stays plain, one of 101 is compressed.
    std::string frame = payload.size() > LongestPlain ? '\1' + Compress(payload) : '\0' + payload;

    size_t pieceLength = fault == Fault::Trickle ? frame.size() / 5 + 1 : frame.npos;
    if (fault == Fault::Garble) frame[frame.size() / 2] ^= 0x5a;
    if (fault == Fault::Cut || fault == Fault::Shorten) frame.resize(frame.size() / 2);
    if (fault != Fault::Drop && fault != Fault::Stall) Queue({Kind::Binary, std::move(frame), pieceLength});
    // Only after the frame is queued, since Close makes the line silent; a cut frame still goes
    // out ahead of the end.
    if (fault == Fault::Drop || fault == Fault::Cut) Close(false);
    isSilent |= fault == Fault::Stall;
    return !fault;
}

void Line::SendText(std::string text) { Queue({Kind::Text, std::move(text)}); }

void Line::Close(bool saysGoodbye) {
    Queue({saysGoodbye ? Kind::Goodbye : Kind::End, ""});
    isSilent = true;
}

// The stream is never reset, so a piece may refer back to earlier ones and the client has to
// inflate them all in order. The sync flush puts out everything given so far, so that the client
// can read the message without waiting for the next.
std::string Line::Compress(std::string_view bytes) {
    std::string piece(deflateBound(&stream, uLong(bytes.size())) + 16, 0);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(piece.data());
    stream.avail_out = uInt(piece.size());
    deflate(&stream, Z_SYNC_FLUSH);
    piece.resize(piece.size() - stream.avail_out);
    return piece;
}

void Line::Queue(Outgoing outgoing) {
    if (isSilent || isGone) return;
    waiting.push_back(std::move(outgoing));
    // A WebSocket stream allows one write at a time, so a writer is started only when none is at
    // work.
    if (!std::exchange(isWriting, true)) asio::co_spawn(socket.get_executor(), Write(shared_from_this()), asio::detached);
}

asio::awaitable<void> Line::Write(std::shared_ptr<Line> self) {
    auto& socket = self->socket;
    try {
        for (bool isWhole = true; isWhole && !self->waiting.empty();) {
            // Stays valid while the write is awaited, as adding to the end of a deque doesn't move
            // its elements.
            auto& next = self->waiting.front();
            socket.text(next.Kind == Kind::Text);
            // Ends our side without a closing frame; Run can still read what the client sends.
            if (next.Kind == Kind::End) socket.next_layer().shutdown(asio::ip::tcp::socket::shutdown_send);
            else if (next.Kind == Kind::Goodbye) co_await socket.async_close(websocket::close_code::going_away, asio::use_awaitable);
            else {
                isWhole = next.PieceLength >= next.Bytes.size();
                co_await socket.async_write_some(isWhole, asio::buffer(next.Bytes, next.PieceLength), asio::use_awaitable);
            }
            if (isWhole) self->waiting.pop_front();
            else next.Bytes.erase(0, next.PieceLength);
        }
    } catch (const boost::system::system_error&) {}                         // the client has gone
    self->isWriting = false;
}

}
