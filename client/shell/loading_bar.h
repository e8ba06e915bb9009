#pragma once

#include "client/fwd.h"
#include "platform/scene/ref.h"

#include <set>
#include <string>

namespace Qor::Client {

// The bar and the text of the loading screen.
class LoadingBar : public Platform::Living {
public:
    explicit LoadingBar(ClientHandler& hub);
    ~LoadingBar() override;

    void Message(const std::string& message, float done = 0);               // each new one moves the bar on; done: steps that had no message
    void Show(const std::string& message, float part);                      // a download's progress
    void UpdateMessage(const std::string& format, const std::string& message, float part);     // {0} is the message, {1} the part
    void SetMaximum(int32_t messages);                                      // how many messages fill the bar; begins anew
    float Target() const { return target; }
private:
    struct Parts;
    void Move();

    ClientHandler& hub;
    const std::unique_ptr<Parts> parts;
    std::set<std::string> messages;
    int32_t maximum = 33;
    float current = 0, target = 0;
    std::string format = "{1:P0}", message;
    bool isWritten = false;                                                 // a new message may come while the bar stands still
};

}
