#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <variant>

namespace Qor {

namespace Engine { struct GameEvent; }                  // only named here: what the rules tell travels through their routines

// A flow that its holder steps from yield to yield: a battle, a reward sequence, a wait for the server.
// Calling a routine function runs nothing; the first Step does. Inside one,
//   co_await Child();   runs the child to its end: its values come out of the parent's Step, and the parent
//                       goes on in the same step in which the child ends,
//   co_yield Child();   hands the child to the holder.
// Scopes that must close whatever happens are objects in the routine. A routine never destroys itself from inside
// its own step. To keep one for later, keep a std::function<Routine()>, not a started routine.
class Routine;

struct Progress { float Part; };                            // of what is being loaded, from 0 to 1
struct WaitSeconds { float Seconds; };                      // of game time
struct EndOfFrame {};
struct SoftYield {};                                        // what was waited for has ended already: may go on in this frame
struct WaitFor { std::shared_ptr<const bool> Ended; };      // until somebody sets it
using Yielded = std::variant<std::monostate, std::shared_ptr<Engine::GameEvent>, Routine, Progress, WaitSeconds, EndOfFrame, SoftYield, WaitFor>;
inline constexpr std::monostate Nothing;

class [[nodiscard]] Routine {
public:
    struct promise_type;
    Routine() = default;                            // absent: has ended
    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept { std::swap(frame, other.frame); return *this; }
    ~Routine() { End(); }
    explicit operator bool() const { return frame != nullptr; }
    bool Step();                                    // runs to the next yield; false when there is none
    Yielded Take();                                 // what that step yielded
private:
    explicit Routine(std::coroutine_handle<promise_type> frame) : frame(frame) {}
    void End();
    std::coroutine_handle<promise_type> frame;
};

struct Routine::promise_type {
    Yielded value;
    Routine child;                                  // awaited: its values pass through
    std::exception_ptr failure;
    struct ChildEnded {
        promise_type& parent;
        bool await_ready() const noexcept { return !parent.child; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const { if (parent.failure) std::rethrow_exception(std::exchange(parent.failure, nullptr)); }
    };
    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    std::suspend_always yield_value(Yielded yielded) { value = std::move(yielded); return {}; }
    ChildEnded await_transform(Routine routine) { child = std::move(routine); return {*this}; }
    void return_void() const noexcept {}
    void unhandled_exception() { failure = std::current_exception(); }
};

inline void Routine::End() {
    if (!frame) return;
    frame.promise().child.End();                    // innermost first, as a call stack unwinds
    std::exchange(frame, nullptr).destroy();
}

inline Yielded Routine::Take() { return std::exchange(frame.promise().value, Nothing); }

// Only the innermost frame is resumed, from this loop: a chain of children that end in one step needs no stack.
inline bool Routine::Step() {
    while (frame) {
        auto& promise = frame.promise();
        try {
            if (promise.child.Step()) { promise.value = promise.child.Take(); return true; }
        } catch (...) { promise.failure = std::current_exception(); }       // thrown again where the parent awaits
        frame.resume();
        if (frame.done()) {
            auto failure = promise.failure;
            End();
            if (failure) std::rethrow_exception(failure);
        } else if (!promise.child) return true;
    }
    return false;
}

}
