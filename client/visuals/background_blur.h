#pragma once

#include "platform/scene/component.h"

namespace Qor::Client {

// While it is switched on, what lies below the dialogs is blurred. It comes and goes in a fifth of a second, and stays as long as
// anyone asks for it.
class BackgroundBlur : public Platform::Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

}
