#pragma once

#include "client/fwd.h"
#include "core/enumeration.h"
#include "engine/foundation/ids.h"
#include "platform/scene/component.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

ENUM(RuneElementFunction, int32_t, None, Collection, Equipped, Battle, Other)
ENUM(RuneState, int32_t, Empty, Normal, Disabled, Highlighted, Locked, Unavailable)

// A rune's picture, or an empty slot.
class RuneElement : public Platform::Component {
public:
    Engine::RuneId Id;
    int32_t Slot = -1;
    RuneElementFunction ElementFunction = RuneElementFunction::None;
    void SetState(RuneState state);
    void SetActiveChild(const std::string& name, bool active);
    Platform::Running Bind();                                               // it flies in
    void Unbind(bool animated);
};

}
