#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Qor::Platform {

struct NetworkSettings {
    std::string TrustedCertificates;                    // a file of certificates that are trusted beside the system's
    std::string NameServer;                             // address and port; the system's when empty
    std::function<double()> Seconds;                    // what time limits are measured with; the device's steady clock when empty
};

// All that this device does over the network. Requests and sockets go on, and call back, only within Poll, on the thread that
// calls it; there is no other. It outlives the requests and sockets made with it.
class NetworkAccess {
public:
    explicit NetworkAccess(NetworkSettings settings = {});
    ~NetworkAccess();
    void Poll();                                        // once a frame; leaves the rest for the next one when much arrives

    struct Core;
    Core& Shared() { return *core; }
private:
    std::unique_ptr<Core> core;
};

}
