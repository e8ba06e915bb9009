/*
 * Runs coroutines as fibers, each a stack of routines whose top one is stepped until it yields a
 * wait; when it ends, the one below goes on. Begin takes the first step at once, and later RunDue
 * steps the fibers that IsDue lets through at the given moment. A fiber ends when its stack is
 * empty or it is stopped, and Finish then sets the shared Ended flag, on which others can wait
 * through Running::Wait. Ended fibers stay listed until RunDue erases them or StopAll takes them
 * out.
 */
#include "platform/scene/routines.h"

#include "core/log.h"
#include "platform/scene/world.h"

namespace Qor::Platform {

struct Fiber {
    enum class Until { Frame, Seconds, EndOfFrame, Flag };
    std::string Name;
    std::vector<Routine> Stack;                                             // each has yielded the next
    Component* Bound = nullptr;                                             // ends when its object is switched off
    Ref<Living> Owner;                                                      // ends when this is destroyed
    // Tells a destroyed owner from none at all, as Owner is false in both cases.
    bool Owned = false;
    Until Next = Until::Frame;
    int64_t Since = 0;                                                      // the frame of its last step
    double Due = 0;
    std::shared_ptr<const bool> Awaited;
    std::shared_ptr<bool> Ended = std::make_shared<bool>(false);
    bool Stepping = false, Stopped = false;

    void Wait(const Yielded& yielded, const Time& time) {
        Since = time.Frame;
        Next = Until::Frame;
        if (auto* wait = std::get_if<WaitSeconds>(&yielded)) Next = Until::Seconds, Due = time.Now + wait->Seconds;
        else if (std::holds_alternative<EndOfFrame>(yielded)) Next = Until::EndOfFrame;
        else if (auto* other = std::get_if<WaitFor>(&yielded)) Next = Until::Flag, Awaited = other->Ended;
    }
    // Takes effect once, so routines is lowered only once for each StartFor. The stack is emptied
    // from the top, so a nested routine's locals die before those of the one that yielded it.
    void Finish() {
        if (std::exchange(*Ended, true)) return;
        if (Bound) Bound->routines--;
        while (!Stack.empty()) Stack.pop_back();
    }
    void Stop() {
        // A routine cannot be destroyed while it runs, so Advance sees this flag after the step
        // and finishes then.
        Stopped = true;
        if (!Stepping) Finish();                                            // else after its step
    }
};

Running::operator bool() const { return fiber && !fiber->Stopped && !*fiber->Ended; }
void Running::Stop() { if (fiber) fiber->Stop(); }

Yielded Running::Wait() const {
    if (!*this) return SoftYield();
    return WaitFor(fiber->Ended);
}

Running Coroutines::Start(std::string name, Routine routine) {
    auto fiber = std::make_shared<Fiber>();
    fiber->Name = std::move(name);
    return Begin(fiber, std::move(routine));
}

Running Coroutines::Start(std::string name, Routine routine, Living& owner) {
    auto fiber = std::make_shared<Fiber>();
    fiber->Name = std::move(name);
    fiber->Owner = owner;
    fiber->Owned = true;
    // An owner already destroyed gives a false Running, and the routine never takes a step.
    if (!fiber->Owner) return {};
    return Begin(fiber, std::move(routine));
}

Running Coroutines::StartFor(Component& component, Routine routine) {
    if (!component.Owner().Active()) {
        ClientLog.Warning("{0}: no routine runs while the object is switched off", component.Where());
        return {};
    }
    auto fiber = std::make_shared<Fiber>();
    fiber->Name = component.Where();
    fiber->Bound = &component;
    // Raised before Begin, as a routine that ends in its first step lowers it again there.
    component.routines++;
    return Begin(fiber, std::move(routine));
}

void Coroutines::StopFor(const Component& component) {
    for (size_t i = 0; i < fibers.size(); i++) {
        auto fiber = fibers[i];
        if (fiber->Bound == &component) fiber->Stop();
    }
}

Running Coroutines::Begin(std::shared_ptr<Fiber> fiber, Routine routine) {
    fiber->Stack.push_back(std::move(routine));
    fibers.push_back(fiber);
    Advance(*fiber);
    return Running(fiber);
}

void Coroutines::Advance(Fiber& fiber) {
    fiber.Stepping = true;
    while (!fiber.Stopped && !fiber.Stack.empty()) {
        Yielded yielded;
        bool goesOn = false;
        try {
            // An exception here leaves goesOn false: it is logged, the routine is dropped as if
            // finished, and the one below it goes on.
            goesOn = fiber.Stack.back().Step();
            if (goesOn) yielded = fiber.Stack.back().Take();
        } catch (...) { LogCaught(fiber.Name); }
        if (!goesOn) fiber.Stack.pop_back();                                // who yielded it goes on at once
        else if (auto* nested = std::get_if<Routine>(&yielded)) fiber.Stack.push_back(std::move(*nested));
        else {
            fiber.Wait(yielded, world.Time);
            break;
        }
    }
    fiber.Stepping = false;
    if (fiber.Stopped || fiber.Stack.empty()) fiber.Finish();
}

bool Coroutines::IsDue(const Fiber& fiber, Moment moment) const {
    if (*fiber.Ended || fiber.Stepping || (fiber.Owned && !fiber.Owner)) return false;
    switch (fiber.Next) {
    // The frame must be later than that of the last step, so a fiber begun during an Update waits
    // for the next one.
    case Fiber::Until::Frame: return moment == Moment::Update && world.Time.Frame > fiber.Since;
    case Fiber::Until::Seconds: return moment == Moment::Update && world.Time.Frame > fiber.Since && world.Time.Now >= fiber.Due;
    case Fiber::Until::EndOfFrame: return moment == Moment::EndOfFrame;
    case Fiber::Until::Flag: return *fiber.Awaited;
    }
    return false;
}

void Coroutines::RunDue(Moment moment) {
    // The count is fixed, so fibers started during this pass are not stepped by it.
    for (size_t i = 0, count = fibers.size(); i < count; i++)
        if (auto fiber = fibers[i]; IsDue(*fiber, moment)) Advance(*fiber);
    // If C waits for B and B for A, listed in that order, and A ends above, the first round steps
    // B to its end and the second steps C.
    for (bool again = true; again;) {                                       // who waited for one of them goes on in the same frame
        again = false;
        for (size_t i = 0; i < fibers.size(); i++)
            if (auto fiber = fibers[i]; fiber->Next == Fiber::Until::Flag && IsDue(*fiber, moment)) {
                Advance(*fiber);
                again = true;
            }
    }
    std::erase_if(fibers, [](auto& fiber) { return *fiber->Ended; });
}

void Coroutines::DropOrphans() {
    // IsDue already skips these; stopping them also frees their routines and sets Ended for
    // whoever waits.
    for (size_t i = 0; i < fibers.size(); i++)
        if (auto fiber = fibers[i]; fiber->Owned && !fiber->Owner) fiber->Stop();
}

void Coroutines::StopAll() {
    // Each is taken out before it is stopped, as destroying a routine's locals may change the
    // list.
    while (!fibers.empty()) {
        auto last = std::move(fibers.back());
        fibers.pop_back();
        last->Stop();
    }
}

}
