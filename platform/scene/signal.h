#pragma once

#include "platform/scene/ref.h"

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Qor::Platform {

void LogCaught(std::string_view where);                                     // in a catch: callbacks never stop the frame

// Something that others listen to, in the order in which they came. Listeners may come, go and be destroyed while it
// runs: who goes is not called any more, who comes is called the next time.
template<class... A>
class Signal {
public:
    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    void Add(std::function<void(A...)> call) { Append({}, false, nullptr, std::move(call)); }
    void Add(Living& owner, std::function<void(A...)> call) { Append(&owner, true, nullptr, std::move(call)); }     // until it is destroyed
    template<auto Method, class Owner>
    void Add(Owner& owner) {                                                // signal.Add<&Tab::Refresh>(*this): once, however often
        if (Has<Method>(owner)) return;
        Append(&owner, true, &identity<Method>, [&owner](A... arguments) {
            if constexpr (std::is_invocable_v<decltype(Method), Owner&, A...>) std::invoke(Method, owner, std::forward<A>(arguments)...);
            else std::invoke(Method, owner);
        });
    }
    template<auto Method, class Owner>
    bool Has(const Owner& owner) const {
        for (auto& listener : listeners)
            if (listener->Method == &identity<Method> && listener->Owner == &owner) return true;
        return false;
    }
    template<auto Method, class Owner>
    void Remove(const Owner& owner) {
        RemoveIf([&](const Listener& listener) { return listener.Method == &identity<Method> && listener.Owner == &owner; });
    }
    void Remove(const Living& owner) {
        RemoveIf([&](const Listener& listener) { return listener.Owner == &owner; });
    }
    void Clear() {
        RemoveIf([](const Listener&) { return true; });
    }
    bool Empty() const {
        for (auto& listener : listeners)
            if (!listener->Owned || listener->Owner) return false;
        return true;
    }

    void operator()(A... arguments) {
        if (listeners.empty()) return;
        auto present = listeners;                                           // the signal itself may be destroyed by a listener
        for (auto& listener : present) {
            if (listener->Removed || (listener->Owned && !listener->Owner)) continue;
            try {
                listener->Call(arguments...);
            } catch (...) { LogCaught("A listener"); }
        }
    }
private:
    template<auto Method> static constexpr char identity = 0;
    struct Listener {
        Ref<Living> Owner;
        bool Owned;
        const void* Method;
        std::function<void(A...)> Call;
        bool Removed = false;
    };
    void Append(Ref<Living> owner, bool owned, const void* method, std::function<void(A...)> call) {
        RemoveIf([](const Listener& listener) { return listener.Owned && !listener.Owner; });
        listeners.push_back(std::make_shared<Listener>(Listener(std::move(owner), owned, method, std::move(call))));
    }
    template<class Condition>
    void RemoveIf(Condition condition) {
        std::erase_if(listeners, [&](auto& listener) { return condition(*listener) && (listener->Removed = true); });
    }
    std::vector<std::shared_ptr<Listener>> listeners;
};

}
