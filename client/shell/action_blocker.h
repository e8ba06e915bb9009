#pragma once

#include "client/shell/holds.h"
#include "platform/scene/object.h"

namespace Qor::Client {

// The player cannot act while anyone has a hold: an object above everything takes all touches. Requests give it to their callback.
class ActionBlocker : public Platform::Living {
public:
    explicit ActionBlocker(Platform::Object& cover);
    Hold Block();
    bool IsOn() const { return holds.Any(); }
private:
    Holds holds;
    Platform::Ref<Platform::Object> cover;
};

}
