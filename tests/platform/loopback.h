#pragma once

#include "core/format.h"
#include "platform/net/network.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/patience.h"

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <gtest/gtest.h>

#include <filesystem>

namespace Qor::Platform {

namespace asio = boost::asio;
using asio::ip::tcp;

// A place on this machine to listen at, and a network whose time stands still until the test moves it.
struct Loopback {
    double Seconds = 100;
    asio::io_context Io;
    tcp::acceptor Acceptor{Io, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};

    NetworkSettings Settings() {
        return {.Seconds = [this] { return Seconds; }};
    }
    std::string Url(const std::string& scheme, const std::string& rest = "/") const {
        return scheme + "://127.0.0.1:" + std::to_string(Acceptor.local_endpoint().port()) + rest;
    }
    void Frame(NetworkAccess& network) {
        network.Poll();
        Io.restart();
        Io.poll();
    }
    template<class Condition>
    void Until(NetworkAccess& network, Condition isSo) {
        Patience patience;
        while (!isSo()) {
            ASSERT_FALSE(patience.IsOver()) << "nothing more happens";
            Frame(network);
        }
    }
};

// A file with a certificate for 127.0.0.1 that nobody else signed, and its key.
class OwnCertificate {
public:
    OwnCertificate() {
        auto command = Format("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj /CN=test "
                              "-addext subjectAltName=IP:127.0.0.1 -keyout {0} -out {0}.crt 2>/dev/null && cat {0}.crt >> {0}", Path());
        EXPECT_EQ(std::system(command.c_str()), 0);
    }
    std::string Path() const { return folder / "own.pem"; }
private:
    FreshFolder folder;
};

}
