/*
 * Demangles a type's name and strips its namespace.
 */
#include "core/type_name.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Qor {

std::string TypeName(std::type_index type) {
    int status = 0;
    std::unique_ptr<char, decltype(&std::free)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
    std::string name = text ? text.get() : type.name();
    // Cutting at '<' first spares colons in template arguments: a::B<c::D> gives B<c::D>.
    auto colons = name.substr(0, name.find('<')).rfind("::");
    return colons == name.npos ? name : name.substr(colons + 2);
}

}
