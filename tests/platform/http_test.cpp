/*
 * Sends requests to a small server in the same process and compares the responses, what the server
 * received and how each request ended. A test usually queues answers on the server and starts a
 * request, and then Until and Frame let both sides work until OnDone has been called. The tests of
 * limits move the server's Seconds by hand instead of waiting. Others bring a name server, a full
 * port or a certificate of their own, to see when the client goes on to another address or gives
 * up.
 */
#include "platform/net/http.h"
#include "tests/platform/loopback.h"

#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

using namespace Qor::Platform;
namespace http = boost::beast::http;

namespace {

enum Ending { Close, KeepSilent, Reset };

struct HttpServer : Loopback {
    http::request<http::string_body> Request;
    int Requests = 0;
    // Keeps the connection open after Serve has ended. It holds one socket, so the next KeepSilent
    // answer closes the one before.
    std::optional<tcp::socket> Silent;

    // Takes one request, writes the text as the answer, and then does as told.
    void Answer(std::string text, Ending after = Close) { asio::co_spawn(Io, Serve(std::move(text), after), asio::detached); }
    // The text is taken by value because the coroutine runs on after Answer has returned, and the
    // write needs the bytes until it is done. Several answers queued in a row each wait for a
    // connection of their own, so they are given out one by one.
    asio::awaitable<void> Serve(std::string text, Ending after) {
        auto socket = co_await Acceptor.async_accept(asio::use_awaitable);
        boost::beast::flat_buffer buffer;
        Request = {};
        co_await http::async_read(socket, buffer, Request, asio::use_awaitable);
        Requests++;
        co_await asio::async_write(socket, asio::buffer(text), asio::use_awaitable);
        // With a linger time of 0, closing the socket sends a reset instead of an orderly end.
        if (after == Reset) socket.set_option(asio::socket_base::linger(true, 0));
        if (after == KeepSilent) Silent = std::move(socket);
    }

    // The same over TLS, with the certificate that nobody signed.
    asio::ssl::context Tls{asio::ssl::context::tls_server};
    void AnswerSecurely(const OwnCertificate& certificate, std::string text) {
        Tls.use_certificate_chain_file(certificate.Path());
        Tls.use_private_key_file(certificate.Path(), asio::ssl::context::pem);
        asio::co_spawn(Io, ServeSecurely(std::move(text)), asio::detached);
    }
    // A client that refuses the certificate makes the handshake throw, so Requests counts just
    // those that got through. The stream closes without a TLS shutdown; the answer used with it
    // tells its end by Content-Length.
    asio::awaitable<void> ServeSecurely(std::string text) {
        auto socket = co_await Acceptor.async_accept(asio::use_awaitable);
        asio::ssl::stream<tcp::socket> stream(std::move(socket), Tls);
        co_await stream.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
        boost::beast::flat_buffer buffer;
        Request = {};
        co_await http::async_read(stream, buffer, Request, asio::use_awaitable);
        Requests++;
        co_await asio::async_write(stream, asio::buffer(text), asio::use_awaitable);
    }
};

struct HttpTest : testing::Test {
    HttpServer server;
    NetworkAccess network{server.Settings()};
    std::vector<HttpResponse> responses;

    HttpCall Call(HttpCall call) {
        call.OnDone = [this](const HttpResponse& response) { responses.push_back(response); };
        return call;
    }
    HttpResponse Fetch(HttpCall call) { return Fetch(network, std::move(call)); }
    HttpResponse Fetch(NetworkAccess& over, HttpCall call) {
        responses.clear();
        // The request must live until the answer is in, since destroying it ends it without a call
        // to OnDone.
        HttpRequest request(over, Call(std::move(call)));
        server.Until(over, [&] { return !responses.empty(); });
        // A few more frames, in which a second OnDone would come to light.
        for (int i = 0; i < 5; i++) server.Frame(over);
        EXPECT_EQ(responses.size(), 1u);
        return responses.empty() ? HttpResponse() : responses[0];
    }
};

TEST_F(HttpTest, AnswersWholeAndBroken) {
    struct Case { std::string Text; Ending After; HttpEnd End; int Status; std::string Body; };
    // The end of a body is known by its length, by the last chunk or, with neither, by the close.
    // That is why the first two finish on a silent connection, while 5 bytes of a promised 10 are
    // an error, whose body is dropped but whose status stays.
    const Case cases[] = {
        {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello", KeepSilent, HttpEnd::Finished, 200, "hello"},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n3\r\nhel\r\n2\r\nlo\r\n0\r\n\r\n", KeepSilent, HttpEnd::Finished, 200,
         "hello"},
        {"HTTP/1.1 200 OK\r\n\r\nto the end", Close, HttpEnd::Finished, 200, "to the end"},
        {"HTTP/1.1 503 Busy\r\nContent-Length: 4\r\n\r\nwait", Close, HttpEnd::Finished, 503, "wait"},
        {"HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhello", Close, HttpEnd::Error, 200, ""},
        {"HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhello", Reset, HttpEnd::Error, 200, ""},
        {"this is no HTTP\r\n\r\n", Close, HttpEnd::Error, 0, ""},
        {"", Close, HttpEnd::Error, 0, ""},
    };
    for (auto& [text, after, end, status, body] : cases) {
        server.Answer(text, after);
        auto response = Fetch({.Url = server.Url("http", "/a/b_1?c=d#e")});
        EXPECT_EQ(response.End, end) << text << response.Error;
        EXPECT_EQ(response.Status, status) << text;
        EXPECT_EQ(response.Body, body) << text;
        EXPECT_EQ(response.IsSuccess(), end == HttpEnd::Finished && status == 200) << text;
        EXPECT_EQ(server.Request.method(), http::verb::get);
        EXPECT_EQ(server.Request.target(), "/a/b_1?c=d");
    }
    server.Acceptor.close();
    EXPECT_EQ(Fetch({.Url = "http://127.0.0.1:1/"}).End, HttpEnd::Error);
    // These fail in the constructor, not through OnDone. With its line break, the last one would
    // put a line of its own into the head of the request.
    for (auto wrong : {"", "127.0.0.1", "ftp://host/", "http://", "http://host:99999/", "http://me@host/", "http://host/a b",
                       "http://host/\r\nX: y"})
        EXPECT_THROW(HttpRequest(network, {.Url = wrong}), std::invalid_argument) << wrong;
}

TEST_F(HttpTest, FollowsWhereItIsSent) {
    auto moved = [&](const std::string& place) { return Qor::Format("HTTP/1.1 302 Found\r\nLocation: {0}\r\nContent-Length: 3\r\n\r\n---", place); };
    std::string last = "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello", received;
    server.Answer(moved("/there"));
    server.Answer(moved(server.Url("http", "/and/here")));
    server.Answer(moved(server.Url("http", "/and/there").substr(5)));       // "//host/path"
    server.Answer(last);
    auto response = Fetch({.Url = server.Url("http"), .OnFragment = [&](std::string_view fragment) { received += fragment; }});
    EXPECT_TRUE(response.IsSuccess()) << response.Error;
    EXPECT_EQ(received, "hello");
    EXPECT_EQ(server.Request.target(), "/and/there");

    for (int i = 0; i < 6; i++) server.Answer(moved("/round"));
    EXPECT_EQ(Fetch({.Url = server.Url("http")}).End, HttpEnd::Error);
    server.Answer(moved("file:///etc/passwd"));
    EXPECT_EQ(Fetch({.Url = server.Url("http")}).End, HttpEnd::Error);
    // A request with a body is not sent again to another place: the caller gets the 302 itself.
    server.Answer(moved("/there"));
    EXPECT_EQ(Fetch({.Url = server.Url("http"), .Body = "a request that changes something"}).Status, 302);
}

TEST_F(HttpTest, PostsFormsAndBodies) {
    server.Answer("HTTP/1.1 200 OK\r\n\r\n");
    // A form or a body turns the request into a POST. In the form a space becomes %20 and &
    // becomes %26, ä is written as its two bytes, and an empty value keeps its name and its equals
    // sign.
    Fetch({.Url = server.Url("http"), .Form = {{"version", "2.6.2"}, {"locale", "a b&\xc3\xa4"}, {"device_id", ""}}});
    EXPECT_EQ(server.Request.method(), http::verb::post);
    EXPECT_EQ(server.Request[http::field::content_type], "application/x-www-form-urlencoded");
    EXPECT_EQ(server.Request.body(), "version=2.6.2&locale=a%20b%26%C3%A4&device_id=");

    server.Answer("HTTP/1.1 200 OK\r\n\r\n");
    Fetch({.Url = server.Url("http"), .Body = R"({"events":[]})"});
    EXPECT_EQ(server.Request.method(), http::verb::post);
    EXPECT_EQ(server.Request.body(), R"({"events":[]})");
}

TEST_F(HttpTest, GivesALongBodyInFragments) {
    std::string body, received;
    for (int i = 0; i < 200'000; i++) body += char(i * 31 >> 3);
    std::vector<size_t> sizes;
    server.Answer("HTTP/1.1 200 OK\r\nContent-Length: 200000\r\n\r\n" + body);
    auto response = Fetch({.Url = server.Url("http"), .OnFragment = [&](std::string_view fragment) {
        received += fragment;
        sizes.push_back(fragment.size());
    }});
    EXPECT_TRUE(response.IsSuccess());
    EXPECT_TRUE(response.Body.empty());
    EXPECT_EQ(received, body);
    // 200000 bytes make 12 fragments of 16384 and one of 3392. Body stays empty when OnFragment
    // takes the data.
    EXPECT_EQ(sizes.size(), 13u);
    EXPECT_EQ(*std::max_element(sizes.begin(), sizes.end()), 16384u);
}

TEST(HttpLimits, AreKept) {
    // Without an Answer the server never accepts the connection; with an empty one it reads the
    // request and then says nothing. After is the time at which the end is due.
    struct Case { const char* What; std::string Url; std::optional<std::string> Answer; double Limit; double After; HttpEnd End; };
    // The first two are still connecting, which takes in the name and the TLS handshake, so
    // ConnectLimit ends them at 10. The next two end after 30 seconds of silence, a span not set
    // in this test, long before their Limit of 100. The last one meets its Limit of 15.
    const Case cases[] = {
        {"a name that nobody knows", "http://game.test/", {}, 100, 10, HttpEnd::ConnectTimedOut},
        {"a server that does not secure the line", "https", {}, 100, 10, HttpEnd::ConnectTimedOut},
        {"no answer", "http", "", 100, 30, HttpEnd::TimedOut},
        {"an answer that stalls", "http", "HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhello", 100, 30, HttpEnd::TimedOut},
        {"an answer that takes too long", "http", "HTTP/1.1 200 OK\r\n", 15, 15, HttpEnd::TimedOut},
    };
    for (auto& [what, url, answer, limit, after, end] : cases) {
        HttpServer server;
        asio::ip::udp::socket silentNames(server.Io, {asio::ip::address_v4::loopback(), 0});
        auto settings = server.Settings();
        settings.NameServer = "127.0.0.1:" + std::to_string(silentNames.local_endpoint().port());
        NetworkAccess network(settings);
        std::vector<HttpEnd> ends;
        HttpRequest request(network, {.Url = url.ends_with('/') ? url : server.Url(url), .ConnectLimit = 10, .Limit = limit,
                                      .OnDone = [&](const HttpResponse& response) { ends.push_back(response.End); }});
        if (answer) {
            server.Answer(*answer, KeepSilent);
            server.Until(network, [&] { return server.Silent.has_value(); });
        }
        for (int i = 0; i < 20; i++) server.Frame(network);
        // The clock goes to 0.1 before the end, where nothing may have happened yet, and then to
        // 0.1 past it: for 30 that is 29.9 and 30.1.
        server.Seconds += after - 0.1;
        for (int i = 0; i < 5; i++) server.Frame(network);
        EXPECT_TRUE(ends.empty()) << what;
        server.Seconds += 0.2;
        server.Until(network, [&] { return !ends.empty(); });
        EXPECT_EQ(ends, std::vector{end}) << what;
    }
}

// Answers every question for an address with two: one where nobody answers, then the server's.
struct Names {
    explicit Names(asio::io_context& io) : socket(io, {asio::ip::address_v4::loopback(), 0}) {
        asio::co_spawn(io, Answer(), asio::detached);
    }
    asio::awaitable<void> Answer() {
        while (true) {
            std::string text(512, 0);
            asio::ip::udp::endpoint from;
            text.resize(co_await socket.async_receive_from(asio::buffer(text), from, asio::use_awaitable));
            // The question starts after the 12 bytes of the DNS header and runs to the zero that
            // ends the name, plus that zero and four bytes for type and class. For game.test the
            // zero is at 22, so the question has 22 + 5 - 12 = 15 bytes.
            auto question = text.substr(12, text.find('\0', 12) + 5 - 12);
            bool isV4 = question[question.size() - 3] == 1;
            // The lengths are given because the literals hold zero bytes, at which they would end
            // otherwise. The question is sent back whole, and one that isn't for an IPv4 address
            // gets no records.
            text = text.substr(0, 2) + std::string("\x81\x80\0\1\0", 5) + (isV4 ? '\2' : '\0') + std::string(4, 0) + question;
            for (char last : {9, 1})
                if (isV4) text += std::string("\xc0\x0c\0\1\0\1\0\0\0\x3c\0\4\x7f\0\0", 15) + last;
            co_await socket.async_send_to(asio::buffer(text), from, asio::use_awaitable);
        }
    }
    asio::ip::udp::socket socket;
};

TEST(HttpAddresses, TheNextOneIsTriedWhenOneIsSilent) {
    HttpServer server;
    Names names(server.Io);
    auto port = server.Acceptor.local_endpoint().port();
    tcp::endpoint silent(asio::ip::make_address_v4("127.0.0.9"), port);
    tcp::acceptor full(server.Io, tcp::v4());
    full.bind(silent);
    full.listen(0);
    std::vector<tcp::socket> callers;                                       // they fill its queue, so the next one hears nothing
    for (int i = 0; i < 3; i++) callers.emplace_back(server.Io).async_connect(silent, [](auto) {});

    auto settings = server.Settings();
    settings.NameServer = "127.0.0.1:" + std::to_string(names.socket.local_endpoint().port());
    NetworkAccess network(settings);
    server.Answer("HTTP/1.1 200 OK\r\n\r\n");
    std::optional<HttpResponse> response;
    HttpRequest request(network, {.Url = "http://game.test:" + std::to_string(port), .ConnectLimit = 10,
                                  .OnDone = [&](const HttpResponse& done) { response = done; }});
    server.Until(network, [&] {
        server.Seconds += 0.001;
        return response.has_value();
    });
    EXPECT_TRUE(response && response->IsSuccess()) << response->Error;
    EXPECT_GT(server.Seconds, 103);
}

TEST_F(HttpTest, AbortsAndIsForgotten) {
    // 10000 of the promised 40000 bytes never come, so the request can't finish by itself. The
    // 30000 that do come are too many for one fragment of 16384, so a second would follow if
    // nothing stopped it.
    const std::string text = "HTTP/1.1 200 OK\r\nContent-Length: 40000\r\n\r\n" + std::string(30000, 'x');
    server.Answer(text, KeepSilent);
    std::optional<HttpRequest> request;
    request.emplace(network, Call({.Url = server.Url("http"), .OnFragment = [&](std::string_view) { request->Abort(); }}));
    server.Until(network, [&] { return !responses.empty(); });
    EXPECT_EQ(responses.at(0).End, HttpEnd::Aborted);

    responses.clear();
    int fragments = 0;
    server.Answer(text, KeepSilent);
    request.emplace(network, Call({.Url = server.Url("http"), .OnFragment = [&](std::string_view) {
        fragments++;
        // The request is destroyed inside its own callback, so nothing that uses it may follow
        // here. After that neither another fragment nor OnDone comes.
        request.reset();
    }}));
    server.Until(network, [&] { return fragments > 0; });
    request.emplace(network, Call({.Url = server.Url("http")}));
    request.reset();
    for (int i = 0; i < 50; i++) server.Frame(network);
    EXPECT_EQ(fragments, 1);
    EXPECT_TRUE(responses.empty());

    HttpRequest unfinished(network, Call({.Url = server.Url("http")}));     // ends with the network, before anything is called
    server.Frame(network);
}

TEST_F(HttpTest, TrustsOnlySignedCertificates) {
    OwnCertificate certificate;
    auto settings = server.Settings();
    settings.TrustedCertificates = certificate.Path();
    NetworkAccess trusting(settings);
    auto port = std::to_string(server.Acceptor.local_endpoint().port());
    struct Case { const char* What; NetworkAccess& Over; std::string Host; HttpEnd End; };
    // The row that succeeds must stay last: Requests adds up over the rows and is compared with 0,
    // 0 and 1.
    const Case cases[] = {
        {"nobody signed it", network, "127.0.0.1", HttpEnd::Error},
        {"it is for another host", trusting, "localhost", HttpEnd::Error},
        {"it is in order", trusting, "127.0.0.1", HttpEnd::Finished},
    };
    for (auto& [what, over, host, end] : cases) {
        server.AnswerSecurely(certificate, "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
        EXPECT_EQ(Fetch(over, {.Url = "https://" + host + ":" + port + "/"}).End, end) << what;
        EXPECT_EQ(server.Requests, end == HttpEnd::Finished) << what;
    }
}

}
