/*
 * Reports a function's name on standard error at its first use in a run, and keeps one shared
 * object in the world's workshop, found by name.
 */
#include "client/missing.h"

#include "platform/scene/world.h"

#include <iostream>
#include <set>

namespace Qor::Client {

Missing::Missing(std::source_location where) {
    static std::set<std::string> told;
    if (told.insert(where.function_name()).second) std::cerr << "Missing: " << where.function_name() << '\n';
}

Platform::Object& Missing::Scene::Spare() const {
    for (auto& child : world.Workshop.Children())
        if (child->Name == "Missing") return *child;
    return world.Workshop.AddChild("Missing");
}

}
