/*
 * Carries one HTTP request from its address to its answer, as a coroutine over a Link. Run awaits
 * Talk, which repeats Ask for as long as ReadAnswer finds a redirection and GoTo sets up the next
 * address. Abort, the time limits and the destructor step in from outside through Stop: it notes
 * the reason and closes the link, so that the pending operation fails and Talk turns the failure
 * into the response. The exchange is shared by the request and its coroutine and uses the single
 * network thread, so its fields need no lock.
 */
#include "platform/net/http.h"

#include "platform/net/link.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include <array>

namespace Qor::Platform {

namespace {

namespace http = boost::beast::http;

constexpr size_t FragmentSize = 16384;
// Six addresses can be asked in all: the first and five more.
constexpr int MostRedirections = 5;

// Works byte by byte, so a space becomes %20 and a character of several UTF-8 bytes becomes
// several escapes. The cast keeps bytes above 127 from turning negative.
std::string Encoded(std::string_view text) {
    constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
    std::string encoded;
    for (char c : text) encoded += plain.find(c) == plain.npos ? Format("%{0:X2}", uint8_t(c)) : std::string(1, c);
    return encoded;
}

std::string FormText(const std::vector<std::pair<std::string, std::string>>& form) {
    std::string text;
    // Encoding each part first keeps its own & and = apart from the separators: a = "1 2" and b =
    // "&" give a=1%202&b=%26.
    for (auto& [name, value] : form) text += (text.empty() ? "" : "&") + Encoded(name) + '=' + Encoded(value);
    return text;
}

http::request<http::string_body> Message(const WebAddress& address, HttpCall& call) {
    bool posts = call.IsPost || !call.Form.empty() || !call.Body.empty();
    http::request<http::string_body> message(posts ? http::verb::post : http::verb::get, address.Target, 11);
    message.set(http::field::host, address.HostAndPort());
    message.set(http::field::connection, "close");
    if (!call.Form.empty()) message.set(http::field::content_type, "application/x-www-form-urlencoded");
    // A form takes precedence over a body. The body is moved out of the call, so a POST can be
    // built just once; that suffices because only a GET is ever built again, and its body is
    // empty.
    message.body() = call.Form.empty() ? std::move(call.Body) : FormText(call.Form);
    // Derives the length header from the body, so it has to come after it.
    message.prepare_payload();
    return message;
}

// Where an answer sends us on; none for whatever isn't meant to be asked again elsewhere.
std::optional<WebAddress> NextAddress(const http::response_header<>& answer, const WebAddress& from) {
    static constexpr int moved[]{301, 302, 303, 307, 308};
    auto place = answer.find(http::field::location);
    if (!std::ranges::count(moved, answer.result_int()) || place == answer.end()) return std::nullopt;
    std::string url(place->value());
    // "/c" gets the scheme, host and port of the address before it, "//other/c" the scheme alone.
    if (url.starts_with('/'))                                               // what it leaves out stays as it was
        url = Format("http{0}:{1}{2}", from.Secure ? "s" : "", url.starts_with("//") ? "" : "//" + from.HostAndPort(), url);
    // Throws for whatever isn't a full address by now, such as a path without a leading slash;
    // Talk reports that as an error.
    auto next = WebAddress::Read(url, "http");
    if (from.Secure && !next.Secure) throw std::runtime_error("A secure address leads to one that isn't");
    return next;
}

}

struct HttpRequest::Exchange : Activity {
    // Members are initialised in the order they are declared, and that order counts: link reads
    // call.Url, then message reads the link's address.
    Exchange(NetworkAccess::Core& core, HttpCall given) :
        core(core), call(std::move(given)), link(std::in_place, core, WebAddress::Read(call.Url, "http")), message(Message(link->Address(), call)),
        start(core.Now()), connectsSince(start), lastByte(start) {}

    // The pointer is taken by value, so the coroutine keeps the exchange alive even after its
    // HttpRequest is gone.
    static asio::awaitable<void> Run(std::shared_ptr<Exchange> self) {
        co_await self->Talk();
        if (!self->dropped) Call(self->call.OnDone, self->response);
    }
    asio::awaitable<void> Talk() {
        try {
            for (int hops = 0; !co_await Ask();)
                if (++hops > MostRedirections) throw std::runtime_error("One address leads to the next without an end");
        } catch (const std::exception& error) {
            // When Stop closed the link, the error caught here is merely its effect, so the noted
            // reason comes first. A body cut short is thrown away, while a status already read
            // stays.
            response.End = end.value_or(HttpEnd::Error);
            response.Error = ReasonOf(error);
            response.Body.clear();
        }
        link->Close();
    }
    asio::awaitable<bool> Ask() {                                           // false: there is another address to ask
        co_await link->Connect();
        connected = true;
        lastByte = core.Now();
        co_await http::async_write(*link, message, asio::use_awaitable);
        co_return co_await ReadAnswer();
    }
    asio::awaitable<bool> ReadAnswer() {
        // May already hold the start of the body after the header is read, so the same buffer has
        // to serve the reads below.
        boost::beast::flat_buffer buffer;
        http::response_parser<http::buffer_body> parser;
        // Beast limits the size of a body by default; that stays in force where the body is
        // collected in memory.
        if (call.OnFragment) parser.body_limit(boost::none);
        co_await http::async_read_header(*link, buffer, parser, asio::use_awaitable);
        response.Status = parser.get().result_int();
        if (message.method() == http::verb::get)
            if (auto next = NextAddress(parser.get().base(), link->Address())) {
                GoTo(std::move(*next));
                co_return false;
            }

        std::array<char, FragmentSize> fragment;
        auto& body = parser.get().body();
        body.size = 0;
        while (!parser.is_done()) {
            if (body.size == 0) {
                body.data = fragment.data();
                body.size = fragment.size();
            }
            boost::system::error_code error;
            co_await http::async_read_some(*link, buffer, parser, asio::redirect_error(asio::use_awaitable, error));
            // need_buffer merely says that the fragment is full; Take empties it and the next
            // round offers it anew.
            if (error && error != http::error::need_buffer) throw boost::system::system_error(error);
            lastByte = core.Now();
            // Beast lowers body.size to the room that is left: with 6,384 of 16,384 bytes free,
            // 10,000 have arrived.
            if (body.size == 0 || parser.is_done()) Take(std::string_view(fragment.data(), fragment.size() - body.size));
            // OnFragment may have called Abort in Take. The exchange then ends as stopped, even if
            // the parser has just finished.
            if (end) throw boost::system::system_error(asio::error::operation_aborted);
        }
        co_return true;
    }
    void GoTo(WebAddress address) {
        link->Close();
        // Built before the address is moved into the new link. The time to connect starts afresh
        // with each address, the limit for everything does not.
        message = Message(address, call);
        link.emplace(core, std::move(address));
        connected = false;
        connectsSince = core.Now();
    }
    void Take(std::string_view fragment) {
        if (!call.OnFragment) response.Body += fragment;
        else if (!dropped && !fragment.empty()) Call(call.OnFragment, fragment);
    }

    void Stop(HttpEnd why) {
        // The first reason stays: if both limits in CheckTime have passed, ConnectTimedOut is
        // reported.
        if (!end) end = why;
        link->Close();
    }
    void CheckTime(double now) override {
        link->CheckTime(now);
        if (!connected && now >= connectsSince + call.ConnectLimit) Stop(HttpEnd::ConnectTimedOut);
        // With a StallLimit of 30 and the last byte at second 100, this stops at 130. An infinite
        // Limit is never reached.
        if (now >= start + call.Limit || (connected && now >= lastByte + call.StallLimit)) Stop(HttpEnd::TimedOut);
    }

    NetworkAccess::Core& core;
    HttpCall call;
    std::optional<Link> link;
    http::request<http::string_body> message;
    HttpResponse response;
    double start, connectsSince, lastByte;
    bool connected = false;
    bool dropped = false;                                                   // nobody wants to hear of it any more
    std::optional<HttpEnd> end;                                             // why it was stopped
};

// An invalid address throws while the exchange is made, before anything is registered or started.
// The list of activities holds it weakly and doesn't prolong its life.
HttpRequest::HttpRequest(NetworkAccess& network, HttpCall call) : exchange(std::make_shared<Exchange>(network.Shared(), std::move(call))) {
    network.Shared().activities.push_back(exchange);
    asio::co_spawn(network.Shared().io, Exchange::Run(exchange), asio::detached);
}

HttpRequest::~HttpRequest() {
    // The coroutine still runs to its end after the link closes; this keeps it from calling
    // OnFragment or OnDone.
    exchange->dropped = true;
    exchange->Stop(HttpEnd::Aborted);
}

void HttpRequest::Abort() { exchange->Stop(HttpEnd::Aborted); }

}
