#pragma once

#include "platform/scene/component.h"

namespace Qor::Client {

// While it is switched on, the picture behind its object is blurred.
class BackgroundBlur : public Platform::Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

}
