#pragma once

#include "platform/scene/component.h"

namespace Qor::Client {

class Fader : public Platform::Component {
public:
    void FadeTo(const std::string& part);                                   // cross-fades to one of its children
};

}
