#pragma once

#include <string>
#include <typeinfo>

namespace Qor {

std::string TypeName(const std::type_info& type);                           // as written in the code, without its namespace

}
