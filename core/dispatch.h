/*
 * Hands a message to handle as its exact run-time type, if the list has it, and returns whether it
 * did.
 */
#pragma once

#include <type_traits>
#include <typeinfo>

namespace Qor {

template<class... T> struct TypeList {};
template<class... T, class Message, class Handle>
bool Dispatch(TypeList<T...>, const Message& message, Handle handle) {
    auto call = [&]<class Own>(std::type_identity<Own>) {
        /* Types that handle can't take are skipped at compile time. */
        if constexpr (std::is_invocable_v<Handle&, const Own&>)
            if (typeid(message) == typeid(Own)) return handle(static_cast<const Own&>(message)), true;
        return false;
    };
    return (call(std::type_identity<T>()) || ...);
}

}
