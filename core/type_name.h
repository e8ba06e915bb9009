#pragma once

#include <string>
#include <typeindex>

namespace Qor {

std::string TypeName(std::type_index type);                                 // as written in the code, without its namespace

}
