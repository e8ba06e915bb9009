#pragma once

#include "client/fwd.h"
#include "platform/scene/component.h"
#include "platform/scene/signal.h"

namespace Qor::Client {

// A chest on the floor; a touch opens it.
class BattleChest : public Platform::Component {
public:
    Platform::Signal<> Touched;
};

}
