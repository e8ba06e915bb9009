#pragma once

#include "core/routine.h"
#include "platform/scene/ref.h"

#include <memory>
#include <string>
#include <vector>

namespace Qor::Platform {

class Component;
class World;
struct Fiber;

// A started routine.
class Running {
public:
    Running() = default;
    explicit operator bool() const;                                         // has not ended yet
    void Stop();
    Yielded Wait() const;                                                   // co_yield running.Wait(): goes on in the frame in which it ends
private:
    friend class Coroutines;
    explicit Running(std::shared_ptr<Fiber> fiber) : fiber(std::move(fiber)) {}
    std::shared_ptr<Fiber> fiber;
};

// Runs routines beside the frame. What a routine yields says when it goes on: after WaitSeconds of game time, at the EndOfFrame,
// when the Routine that it yielded has ended; for anything else in the next frame. An error ends a routine and is logged;
// whoever waits for it goes on.
class Coroutines {
public:
    explicit Coroutines(Platform::World& world) : world(world) {}

    // Runs the first step at once and the others as time comes, whatever happens to the caller, but not longer than the owner.
    Running Start(std::string name, Routine routine);
    Running Start(std::string name, Routine routine, Living& owner);
private:
    friend class Component;
    friend class Platform::World;
    enum class Moment { Update, EndOfFrame };
    Running StartFor(Component& component, Routine routine);
    void StopFor(const Component& component);
    Running Begin(std::shared_ptr<Fiber> fiber, Routine routine);
    void Advance(Fiber& fiber);
    bool IsDue(const Fiber& fiber, Moment moment) const;
    void RunDue(Moment moment);
    void DropOrphans();                                                     // before the memory of their owners is freed
    void StopAll();
    Platform::World& world;
    std::vector<std::shared_ptr<Fiber>> fibers;
};

}
