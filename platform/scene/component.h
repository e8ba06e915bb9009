#pragma once

#include "core/routine.h"
#include "platform/scene/ref.h"

#include <string>

namespace Qor::Platform {

class Coroutines;
class Object;
class Running;
class World;
struct Fiber;
struct Time;
struct Visible;

// What an object can do. Awake comes once, when the object is first active; then OnEnable and OnDisable, as often as it is
// switched on and off; Start before the first Update. Parents come before children. An exception in any of them is logged.
class Component : public Living {
public:
    Object& Owner() const { return *owner; }                                // the object that has it; from Awake on
    bool IsAttached() const { return owner; }
    Platform::World& World() const;
    const Platform::Time& Time() const;
    template<class T> Ref<T> Get() const;                                   // another component of the same object

    // Both run the first step at once. Run ends when the object is switched off; Coroutines().Start("Fade", Fade()) goes on then
    // and ends when the component is destroyed. What must outlive it is a free function started by World().Coroutines.
    Running Run(Routine routine);
    struct Starter { Component& Owner; Running Start(std::string name, Routine routine) const; };
    Starter Coroutines() { return {*this}; }
    void StopRoutines();                                                    // those of Run
    bool Enabled() const { return enabled; }
    void SetEnabled(bool value);
    bool ActiveAndEnabled() const;
    void Destroy();                                                         // this component alone

    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void Start() {}
    virtual void Update() { updates = false; }                              // what does not update is asked only once
    virtual void LateUpdate() { lateUpdates = false; }
    virtual void OnDisable() {}
    virtual void OnDestroy() {}                                             // only when it has been awake
    virtual void OnRectChanged() {}                                         // another size; while active and enabled
    virtual void OnChildrenChanged() {}
    virtual bool Affect(Visible&) const { return true; }                    // how its object is seen, with all below it; false: not at all
protected:
    Component() = default;
private:
    friend class Object;
    friend class Platform::World;
    friend class Platform::Coroutines;
    friend struct Fiber;
    std::string Where() const;
    void Wake();
    void Settle();                                                          // switches on or off as flags and object now ask for
    void End();                                                             // its last callback
    void Call(void (Component::*callback)());
    Object* owner = nullptr;
    int slot = -1;                                                          // among the updating ones
    int routines = 0;
    bool enabled = true, awake = false, running = false, started = false, queued = false;
    bool updates = true, lateUpdates = true;
};

}
