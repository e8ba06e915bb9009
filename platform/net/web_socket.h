#pragma once

#include "platform/net/network.h"

#include <string_view>
#include <utility>
#include <vector>

namespace Qor::Platform {

struct WebSocketCall {
    std::string Url;
    std::vector<std::pair<std::string, std::string>> Headers;
    double ConnectLimit = 10;                                       // seconds until it is open
    std::function<void()> OnOpen;
    std::function<void(std::string_view)> OnBinary, OnText;
    std::function<void()> OnArrival;                                // a part of a message has come, or all of it
    std::function<void(int code, std::string_view reason)> OnClosed;       // the server said goodbye
    std::function<void(std::string_view error)> OnError;            // it did not open, or broke off
};

// A WebSocket. After OnClosed or OnError nothing more is called. Ending the object sends what waits, says goodbye to the server
// and calls nothing.
class WebSocket {
public:
    WebSocket(NetworkAccess& network, WebSocketCall call);                // std::invalid_argument when the address is none
    WebSocket(const WebSocket&) = delete;
    ~WebSocket();
    bool IsOpen() const;
    void SendBinary(std::string bytes);                             // std::runtime_error when it is not open
private:
    struct Session;
    std::shared_ptr<Session> session;
};

}
