#pragma once

#include "platform/scene/object.h"

namespace Qor::Client {

// A row of dots, one for each page. The value "Selected" of its animator lights a dot.
class PageCounterMain : public Platform::Component {
public:
    void SetCounter(int32_t index);                                         // no other dot is lit; -1: none
    void OnChildrenChanged() override { SetCounter(lit); }
    void OnEnable() override { SetCounter(lit); }
private:
    int32_t lit = 0;
};

}
