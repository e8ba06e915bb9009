/*
 * Takes web addresses apart and opens the connection to them. Connect awaits LookUp for the
 * endpoints, tries them one after another and, for a secure address, adds TLS on top of the
 * socket. Close and CheckTime act from outside by closing the socket, which makes the pending step
 * fail. Connect tells the two apart by closed: after CheckTime it goes on to the next endpoint,
 * after Close it gives up.
 */
#include "platform/net/link.h"

#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>

#include <algorithm>
#include <cstring>

#include <ares.h>

namespace Qor::Platform {

namespace {

using asio::ip::tcp;

constexpr double AddressLimit = 3;                                          // then the host's next address is tried
constexpr auto BetweenLooks = std::chrono::milliseconds(2);

struct Answer {
    bool Done = false;
    int Status = ARES_SUCCESS;
    std::vector<tcp::endpoint> Endpoints;
};

// Called by c-ares when the look-up ends, also when the channel is destroyed before that. The list
// belongs to the callback, which copies the endpoints and frees it.
void TakeAnswer(void* to, int status, int, ares_addrinfo* found) {
    auto& answer = *static_cast<Answer*>(to);
    answer.Done = true;
    answer.Status = status;
    for (auto* node = found ? found->nodes : nullptr; node; node = node->ai_next) {
        auto& endpoint = answer.Endpoints.emplace_back();
        std::memcpy(endpoint.data(), node->ai_addr, node->ai_addrlen);
        endpoint.resize(node->ai_addrlen);
    }
    ares_freeaddrinfo(found);
}

// Lets the look-up go on with what has arrived; never waits.
void LookOn(ares_channel channel) {
    ares_socket_t sockets[ARES_GETSOCK_MAXNUM];
    int wanted = ares_getsock(channel, sockets, ARES_GETSOCK_MAXNUM);
    ares_process_fd(channel, ARES_SOCKET_BAD, ARES_SOCKET_BAD);             // repeats questions that are due
    // Offers each wanted socket as if it were ready. The sockets of c-ares don't block, so one
    // with nothing to read returns at once.
    for (int i = 0; i < ARES_GETSOCK_MAXNUM; i++)
        ares_process_fd(channel, ARES_GETSOCK_READABLE(wanted, i) ? sockets[i] : ARES_SOCKET_BAD,
                        ARES_GETSOCK_WRITABLE(wanted, i) ? sockets[i] : ARES_SOCKET_BAD);
}

}

WebAddress WebAddress::Read(std::string_view url, std::string_view scheme) {
    auto refuse = [&] { throw std::invalid_argument(Format("Not a valid address for {0}: {1}", scheme, url)); };
    WebAddress address;
    // Refusing spaces and control characters keeps line breaks out of Host and Target, which are
    // written into the request's header.
    if (!url.starts_with(scheme) || std::any_of(url.begin(), url.end(), [](char c) { return uint8_t(c) <= ' ' || c == 0x7f; })) refuse();
    url.remove_prefix(scheme.size());
    address.Secure = url.starts_with('s');
    // Removes one character for the "s", none without it.
    url.remove_prefix(address.Secure);
    if (!url.starts_with("://")) refuse();
    url.remove_prefix(3);

    auto end = std::min(url.find_first_of("/?#"), url.size());
    auto host = url.substr(0, end);
    // The part from # on is left out; without one, the length is still large enough to take the
    // rest. "h:8443/a?b#c" gives /a?b, and a bare "?b" becomes /?b below.
    address.Target = url.substr(end, url.find('#') - end);
    if (!address.Target.starts_with('/')) address.Target.insert(0, "/");

    address.Port = address.Secure ? 443 : 80;
    // An IPv6 address has colons of its own, so in brackets the search starts at the closing one:
    // [::1]:8080 gives ::1 and 8080.
    auto colon = host.find(':', host.starts_with('[') ? host.find(']') : 0);
    if (colon != host.npos) {
        auto port = TryParseNumber<int32_t>(host.substr(colon + 1));
        if (!port || *port < 1 || *port > 65535) refuse();
        address.Port = uint16_t(*port);
    }
    host = host.substr(0, colon);
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    if (host.empty() || host.find('@') != host.npos) refuse();
    address.Host = host;
    return address;
}

// Puts back the brackets that Read took off, and names the port only if it isn't the usual one: a
// secure h with 443 stays h, with 8443 it is h:8443.
std::string WebAddress::HostAndPort() const {
    auto host = Host.find(':') == Host.npos ? Host : "[" + Host + "]";
    return Port == (Secure ? 443 : 80) ? host : Format("{0}:{1}", host, Port);
}

asio::awaitable<std::vector<tcp::endpoint>> Link::LookUp() {
    boost::system::error_code isName;
    // An address in digits needs no look-up; for a name, make_address reports an error and the
    // entry goes unused.
    std::vector<tcp::endpoint> numeric(1, tcp::endpoint(asio::ip::make_address(address.Host, isName), address.Port));
    if (!isName) co_return numeric;

    Answer answer;                                                          // outlives the channel, which answers when it ends
    ares_options options{};
    options.timeout = 2000;
    options.tries = 4;
    ares_channel made = nullptr;
    int status = ares_init_options(&made, &options, ARES_OPT_TIMEOUTMS | ARES_OPT_TRIES);
    if (status != ARES_SUCCESS) throw std::runtime_error(ares_strerror(status));
    // Also frees the channel when the wait below throws because Close cancelled the timer.
    std::unique_ptr<ares_channeldata, decltype(&ares_destroy)> channel(made, &ares_destroy);
    if (!core.settings.NameServer.empty()) ares_set_servers_ports_csv(made, core.settings.NameServer.c_str());

    ares_addrinfo_hints hints{};
    hints.ai_family = AF_UNSPEC;
    hints.ai_socktype = SOCK_STREAM;
    ares_getaddrinfo(made, address.Host.c_str(), nullptr, &hints, TakeAnswer, &answer);
    while (!answer.Done) {
        nextLook.expires_after(BetweenLooks);
        co_await nextLook.async_wait(asio::use_awaitable);
        LookOn(made);
    }
    if (answer.Status != ARES_SUCCESS) throw std::runtime_error(Format("{0}: {1}", address.Host, ares_strerror(answer.Status)));
    // No service was asked for, so the endpoints come without the port.
    for (auto& endpoint : answer.Endpoints) endpoint.port(address.Port);
    co_return answer.Endpoints;
}

asio::awaitable<void> Link::Connect() {
    auto endpoints = co_await LookUp();
    // Stays in place when the list is empty, and lets the loop begin when it isn't.
    boost::system::error_code error = asio::error::host_not_found;
    for (size_t i = 0; i < endpoints.size() && error; i++) {
        // Without this check, a Close during the look-up or a failed attempt would be undone, as
        // async_connect opens the socket again.
        if (closed) throw boost::system::system_error(asio::error::operation_aborted);
        // A failed attempt leaves the socket open for its own kind of address; once closed, it is
        // opened to suit the next one, IPv4 or IPv6.
        socket.close(error);
        // Of two addresses, the first, begun at second 10, is given up at 13. The last has no
        // limit here, as nothing follows it.
        nextAddressAt = i + 1 < endpoints.size() ? core.Now() + AddressLimit : Never;
        co_await socket.async_connect(endpoints[i], asio::redirect_error(asio::use_awaitable, error));
    }
    // Otherwise CheckTime would close the established connection when that time comes.
    nextAddressAt = Never;
    if (error) throw boost::system::system_error(error, address.Host);
    socket.set_option(tcp::no_delay(true));
    if (!address.Secure) co_return;

    tls.emplace(socket, core.tls);
    asio::ip::make_address(address.Host, error);
    // An error means that the host is a name. Server name indication is for names, not for
    // addresses in digits.
    if (error) SSL_set_tlsext_host_name(tls->native_handle(), address.Host.c_str());
    // Both settings must precede the handshake, which fails if the certificate doesn't match the
    // host.
    tls->set_verify_mode(asio::ssl::verify_peer);
    tls->set_verify_callback(asio::ssl::host_name_verification(address.Host));
    co_await tls->async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
}

void Link::Close() {
    closed = true;
    boost::system::error_code ignored;
    socket.close(ignored);
    // During the look-up the timer is what Connect waits for, so closing the socket alone would
    // not wake it.
    nextLook.cancel();
}

void Link::CheckTime(double now) {
    if (now < nextAddressAt) return;
    boost::system::error_code ignored;
    // Leaves closed as it is, so that Connect moves on to the next address.
    socket.close(ignored);
}

}
