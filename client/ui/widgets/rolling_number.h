#pragma once

#include "platform/scene/component.h"
#include "platform/scene/routines.h"
#include "platform/ui/graphic.h"

#include <optional>

namespace Qor::Client {

class RollingNumber : public Platform::Component {
public:
    // ends when it stands still
    Platform::Running Roll(int32_t target, bool overrideQueue = false, std::optional<Platform::Color> color = {});
    void Reset(int32_t number);                                             // shows it at once
    void Hide();
};

}
