#pragma once

#include "platform/content/plan.h"

#include <string_view>
#include <vector>

namespace Qor::Platform {

// What an attribute of an element does to the object. Any failure to read its value is an exception.
struct Attribute {
    std::string_view Name;
    void (*Read)(PlannedPart& part, std::string_view value);
    std::vector<std::string_view> On;                                       // kinds of elements; none: all
    bool IsOn(std::string_view kind) const;
};
const std::vector<Attribute>& Attributes();

float ReadNumber(std::string_view text);
template<class T>
T Read(std::string_view text) {
    T value{};
    ReadText(text, value);
    return value;
}

}
