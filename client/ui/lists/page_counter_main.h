#pragma once

#include "platform/scene/component.h"

namespace Qor::Client {

class PageCounterMain : public Platform::Component {
public:
    void SetCounter(int32_t index);                                         // which dot of a row is lit
};

}
