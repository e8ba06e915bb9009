#pragma once

#include "core/type_name.h"

#include <concepts>
#include <stdexcept>
#include <string>
#include <typeinfo>
#include <utility>

namespace Qor::Platform {

// Something that others refer to and that can be destroyed before them: an object or a component.
class Living {
public:
    Living() = default;
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;
    virtual ~Living() { Die(); }
    bool IsDestroyed() const { return dead; }
protected:
    void Die() {
        dead = true;
        if (life) life->Alive = false;
        life = {};
    }
private:
    struct Count {
        int Holders = 0;
        bool Alive = true;
    };
    class Holder {                                                          // main thread only, so plain counting does
    public:
        Holder() = default;
        explicit Holder(Count* count) : count(count) { if (count) count->Holders++; }
        Holder(const Holder& other) : Holder(other.count) {}
        Holder(Holder&& other) noexcept : count(std::exchange(other.count, nullptr)) {}
        Holder& operator=(Holder other) noexcept { std::swap(count, other.count); return *this; }
        ~Holder() { if (count && --count->Holders == 0) Free(count); }
        explicit operator bool() const { return count; }
        Count* operator->() const { return count; }
    private:
        static void Free(Count* count);                                     // out of sight: the optimiser sees a use after it where none is
        Count* count = nullptr;
    };
    template<class T> friend class Ref;
    Holder LifeHolder() {
        if (!life && !dead) life = Holder(new Count);
        return life;
    }
    Holder life;
    bool dead = false;
};

// A checked handle: false once its target is destroyed, and -> then throws. T may also be an interface of a component.
template<class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : target(target) {
        if (!target) return;
        if constexpr (std::derived_from<T, Living>) life = static_cast<Living*>(target)->LifeHolder();
        else if (auto* living = dynamic_cast<Living*>(target)) life = living->LifeHolder();
        else throw std::invalid_argument("Only objects and components can be referred to.");
    }
    Ref(T& target) : Ref(&target) {}
    template<class U>
        requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}

    T* Get() const { return life && life->Alive ? target : nullptr; }       // null when it is gone
    explicit operator bool() const { return Get(); }
    T& operator*() const {
        if (T* own = Get()) return *own;
        throw std::logic_error((target ? "Used after it was destroyed: " : "Missing: ") + TypeName(typeid(T)));
    }
    T* operator->() const { return &**this; }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }
private:
    T* target = nullptr;
    Living::Holder life;
};
template<class T> Ref(T*) -> Ref<T>;
template<class T> Ref(T&) -> Ref<T>;

}
