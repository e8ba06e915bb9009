#pragma once

#include "core/log.h"
#include "platform/net/network.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/bind_handler.hpp>
#include <boost/beast/core/role.hpp>

#include <limits>
#include <optional>
#include <string_view>
#include <vector>

// What requests and sockets share; only the sources of this folder include it.
namespace Qor::Platform {

namespace asio = boost::asio;

constexpr double Never = std::numeric_limits<double>::infinity();

// Something under way that gives up when its time is over.
struct Activity {
    virtual ~Activity() = default;
    virtual void CheckTime(double now) = 0;
};

struct NetworkAccess::Core {
    explicit Core(NetworkSettings settings);
    double Now() const { return settings.Seconds(); }

    NetworkSettings settings;
    asio::ssl::context tls{asio::ssl::context::tls_client};
    asio::io_context io{BOOST_ASIO_CONCURRENCY_HINT_UNSAFE};               // one thread, so nothing is locked
    std::vector<std::weak_ptr<Activity>> activities;
};

struct WebAddress {
    bool Secure = false;
    std::string Host;
    uint16_t Port = 0;
    std::string Target;                                                     // path and query

    // Of "scheme://" and "schemes://"; std::invalid_argument for any other address.
    static WebAddress Read(std::string_view url, std::string_view scheme);
    std::string HostAndPort() const;                                        // as the header "Host" wants it
};

// The way to a server: looks its name up, connects, secures the connection, then carries bytes. Beast reads and writes
// through it as through a socket.
class Link {
public:
    Link(NetworkAccess::Core& core, WebAddress address) : core(core), address(std::move(address)), socket(core.io), nextLook(core.io) {}

    asio::awaitable<void> Connect();
    void Close();                                                           // what is under way fails at the next poll
    void CheckTime(double now);
    const WebAddress& Address() const { return address; }

    using executor_type = asio::io_context::executor_type;
    executor_type get_executor() { return core.io.get_executor(); }
    template<class Buffers, class Handler>
    auto async_read_some(const Buffers& buffers, Handler&& handler) {
        return tls ? tls->async_read_some(buffers, std::forward<Handler>(handler))
                   : socket.async_read_some(buffers, std::forward<Handler>(handler));
    }
    template<class Buffers, class Handler>
    auto async_write_some(const Buffers& buffers, Handler&& handler) {
        return tls ? tls->async_write_some(buffers, std::forward<Handler>(handler))
                   : socket.async_write_some(buffers, std::forward<Handler>(handler));
    }
private:
    asio::awaitable<std::vector<asio::ip::tcp::endpoint>> LookUp();

    NetworkAccess::Core& core;
    WebAddress address;
    asio::ip::tcp::socket socket;
    std::optional<asio::ssl::stream<asio::ip::tcp::socket&>> tls;
    asio::steady_timer nextLook;
    double nextAddressAt = Never;
    bool closed = false;
};

// How Beast ends a WebSocket's link.
inline void beast_close_socket(Link& link) { link.Close(); }
template<class Handler>
void async_teardown(boost::beast::role_type, Link& link, Handler&& handler) {
    link.Close();
    asio::post(link.get_executor(), boost::beast::bind_front_handler(std::forward<Handler>(handler), boost::system::error_code()));
}

inline std::string ReasonOf(const std::exception& error) {
    auto* known = dynamic_cast<const boost::system::system_error*>(&error);
    return known ? known->code().message() : error.what();
}

// A callback that fails costs only itself.
template<class... Arguments>
void Call(const std::function<void(Arguments...)>& callback, const std::type_identity_t<Arguments>&... arguments) {
    try {
        if (callback) callback(arguments...);
    } catch (const std::exception& error) {
        NetworkLog.Exception(error);
    }
}

}
