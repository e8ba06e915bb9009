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
    int32_t Slot = -1;                                                      // of a hero, whatever lies in it
    RuneElementFunction ElementFunction = RuneElementFunction::None;
    RuneState State() const { return state; }
    void SetState(RuneState newState);
    void SetActiveChild(const std::string& name, bool active);
    Platform::Running Bind();                                               // it flies in
    void Unbind(bool animated);
    void Settle();                                                          // neither of these two goes on
    bool IsMoving() const { return binding || unbinding; }                  // one of these two is seen
private:
    Routine PlayBind();
    Routine PlayUnbind();
    RuneState state = RuneState::Normal;
    Platform::Running binding, unbinding;
};

}
