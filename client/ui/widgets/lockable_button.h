#pragma once

#include "platform/scene/component.h"

namespace Qor::Client {

class LockableButton : public Platform::Component {
public:
    void SetLocked(bool locked);                                            // shut by code, whatever the player's level
};

}
