#pragma once

#include "core/enumeration.h"
#include "platform/net/network.h"

#include <limits>
#include <string_view>
#include <utility>
#include <vector>

namespace Qor::Platform {

ENUM(HttpEnd, int32_t, Finished, Error, Aborted, ConnectTimedOut, TimedOut)

struct HttpResponse {
    HttpEnd End = HttpEnd::Finished;
    int Status = 0;                                     // 0 when there was no answer
    std::string Body;
    std::string Error;                                  // why it did not finish

    bool IsSuccess() const { return End == HttpEnd::Finished && Status / 100 == 2; }
};

struct HttpCall {
    std::string Url;
    std::vector<std::pair<std::string, std::string>> Form;          // with a form or a body it is a POST, otherwise a GET
    std::string Body;
    bool IsPost = false;                                            // also without both
    double ConnectLimit = 20;                                       // seconds until the server listens
    double Limit = std::numeric_limits<double>::infinity();         // for everything
    double StallLimit = 30;                                         // without a single byte
    std::function<void(std::string_view)> OnFragment;               // takes the body in pieces of up to 16,384 bytes; Body stays empty
    std::function<void(const HttpResponse&)> OnDone;                // called once, whatever happens
};

// An HTTP request under way. A GET follows where the server sends it. Ending the object ends the request, and nothing is called after that.
class HttpRequest {
public:
    HttpRequest(NetworkAccess& network, HttpCall call);                   // std::invalid_argument when the address is none
    HttpRequest(const HttpRequest&) = delete;
    ~HttpRequest();
    void Abort();                                                   // OnDone hears of it
private:
    struct Exchange;
    std::shared_ptr<Exchange> exchange;
};

}
