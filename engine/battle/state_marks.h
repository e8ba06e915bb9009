#pragma once

#include "engine/battle/state_tree.h"
#include "engine/fwd.h"

namespace Qor::Engine {

// The state of a battle after an event: with the event's fields that belong to it.
StrTree MarkEvent(const StrTree& state, const GameEvent& event);

}
