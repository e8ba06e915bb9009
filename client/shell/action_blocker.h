#pragma once

#include "client/shell/holds.h"
#include "platform/scene/object.h"

#include <functional>
#include <optional>

namespace Qor::Client {

// The player cannot act while anyone has a hold: an object above everything takes all touches. Requests give it to their callback.
class ActionBlocker : public Platform::Living {
public:
    explicit ActionBlocker(Platform::Object& cover);
    Hold Block();
    bool IsOn() const { return holds.Any(); }
    std::function<void()> OnPatienceEnds = [] {};                          // an answer has not come for so long that it won't come any more
private:
    void Watch();
    Holds holds;
    std::optional<double> since;
    Platform::Ref<Platform::Object> cover;
};

}
