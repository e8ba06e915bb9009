/*
 * Gives tests an HTTP server on the loopback and a world whose clock moves when it is told to.
 * Serve starts with the object, keeps what arrives and answers it. A test lets time go by with
 * Pass, which turns the world and the network in the same frames, and then looks at the reports
 * through TakePosts.
 */
#pragma once

#include "client/analytics/metrics_events.h"
#include "engine/foundation/uuid.h"
#include "platform/scene/world.h"
#include "platform/storage/preferences.h"
#include "tests/platform/loopback.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/test_game.h"

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include <deque>

// A player's device whose time stands still, and a server on this machine that collects what is reported to it.
struct Collector : Qor::Platform::Loopback {
    using Request = boost::beast::http::request<boost::beast::http::string_body>;
    std::vector<Request> Requests;
    std::deque<std::string> Answers; // then always success

    FreshFolder Folder;
    Qor::Platform::NetworkAccess Network{Settings()};
    Qor::Platform::World World;
    TestClock Clock;

    // The coroutine runs detached and keeps a pointer to this object, so the object must stay
    // where it was made while Io still runs.
    Collector() { boost::asio::co_spawn(Io, Serve(), boost::asio::detached); }

    boost::asio::awaitable<void> Serve() {
        namespace http = boost::beast::http;
        // Takes one request from a connection, answers it and lets the socket close at the end of
        // the round, so requests are handled one after another.
        while (true) {
            auto socket = co_await Acceptor.async_accept(boost::asio::use_awaitable);
            boost::beast::flat_buffer buffer;
            Request request;
            co_await http::async_read(socket, buffer, request, boost::asio::use_awaitable);
            Requests.push_back(std::move(request));
            http::response<http::string_body> response(http::status::ok, 11);
            response.body() = Answers.empty() ? R"({"status":"success"})" : Answers.front();
            if (!Answers.empty()) Answers.pop_front();
            // Sets the length from the body, so it must come after the body is filled.
            response.prepare_payload();
            co_await http::async_write(socket, response, boost::asio::use_awaitable);
        }
    }
    // The clock leaps by the whole time before the first frame, while the world moves by 0.01 a
    // frame: 40 frames are 0.4 seconds of the world, however long the pause was.
    void Pass(double seconds, int frames = 40) {
        Seconds += seconds;
        for (int i = 0; i < frames; i++) {
            World.Frame(0.01);
            Loopback::Frame(Network);
        }
    }
    std::vector<Qor::Client::Json> TakePosts() { // since the last call
        std::vector<Qor::Client::Json> posts;
        for (auto& request : std::exchange(Requests, {})) posts.push_back(Qor::Client::Json::parse(request.body()));
        return posts;
    }
};
