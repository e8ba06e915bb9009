/*
 * Takes a component through its life: woken once, switched on and off, and ended. Settle compares
 * whether it should run with whether it does and calls back only on a difference, so calling it
 * again does no harm. Callbacks go through Call, which logs what they throw and lets the caller go
 * on.
 */
#include "platform/scene/component.h"

#include "core/log.h"
#include "platform/scene/world.h"

#include <algorithm>

namespace Qor::Platform {

void Living::Holder::Free(Count* count) { delete count; }

void LogCaught(std::string_view where) {
    try {
        // Throws the current exception again to learn its type, so this may be called only from
        // within a catch block.
        throw;
    } catch (const std::exception& error) {
        ClientLog.Error("{0}: {1}", where, error.what());
    } catch (...) { ClientLog.Error("{0}: unknown error", where); }
}

void Component::Call(void (Component::*callback)()) {
    try {
        (this->*callback)();
    } catch (...) { LogCaught(Where()); }
}

World& Component::World() const { return owner->World(); }
const Time& Component::Time() const { return World().Time; }
std::string Component::Where() const { return owner->Path() + " " + TypeName(typeid(*this)); }
bool Component::ActiveAndEnabled() const { return enabled && !IsDestroyed() && owner->Active(); }

void Component::SetEnabled(bool value) {
    enabled = value;
    Settle();
}

void Component::Wake() {
    if (awake || IsDestroyed() || !owner->Active()) return;
    awake = true;
    Call(&Component::Awake);
}

void Component::Settle() {
    bool wanted = awake && ActiveAndEnabled();
    if (wanted && !running) {
        // Set before the callback, so that a SetEnabled within it compares with the new state.
        running = true;
        World().Enlist(*this);
        Call(&Component::OnEnable);
    } else if (!wanted && running) {
        running = false;
        World().Dismiss(*this);
        Call(&Component::OnDisable);
    }
    // Disabling the component alone leaves its routines going; only an inactive object stops them.
    if (routines && !owner->Active()) StopRoutines();
}

void Component::End() {
    if (!std::exchange(awake, false)) return;
    Call(&Component::OnDestroy);
}

void Component::Destroy() {
    if (IsDestroyed()) return;
    SetEnabled(false);
    StopRoutines();
    End();
    // OnDisable or OnDestroy may have called Destroy again, and that call finished the work.
    if (IsDestroyed()) return;
    Die();
    auto& all = owner->components;
    auto own = std::ranges::find(all, this, &std::unique_ptr<Component>::get);
    // Kept by the world instead of deleted, since this method still runs on it.
    World().ended.push_back(std::move(*own));
    all.erase(own);
}

Running Component::Run(Routine routine) { return World().Coroutines.StartFor(*this, std::move(routine)); }
void Component::StopRoutines() { World().Coroutines.StopFor(*this); }
Running Component::Starter::Start(std::string name, Routine routine) const {
    return Owner.World().Coroutines.Start(std::move(name), std::move(routine), Owner);
}

}
