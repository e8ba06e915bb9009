/*
 * Declares a source of random identifiers, handed out as text.
 */
#pragma once

#include <string>

namespace Qor::Engine {

std::string RandomUuid();                                                   // 0f8fad5b-d9cb-469f-a165-70867728950e

}
