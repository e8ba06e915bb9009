#pragma once

#include "platform/scene/object.h"

#include <source_location>

namespace Qor::Client {

// Stands for a function that nobody has written yet, and tells its name once on standard error: "Missing();", "return Missing();",
// and where a part of the scene is asked for "return Missing().In(world);".
class Missing {
public:
    explicit Missing(std::source_location where = std::source_location::current());

    template<class T> operator T() const { return T(); }

    class Scene {
    public:
        explicit Scene(Platform::World& world) : world(world) {}
        operator Platform::Object&() const { return Spare(); }
        template<class T> requires std::derived_from<T, Platform::Component>
        operator T&() const { return Spare().template GetOrAdd<T>(); }
    private:
        Platform::Object& Spare() const;                                    // one hidden object for all
        Platform::World& world;
    };
    Scene In(Platform::World& world) const { return Scene(world); }
};

}
