#pragma once

#include "platform/scene/object.h"
#include "platform/ui/scroll_view.h"

#include <vector>

namespace Qor::Client {

// A layer behind something that scrolls.
class ParallaxItem : public Platform::Component {
public:
    float Multiplier = 1;                                                   // how many widths of the master it travels in all
};

// Moves its layers sideways with a scroll view: the one named, or the nearest around it.
class ParallaxMaster : public Platform::Component {
public:
    std::vector<Platform::Ref<ParallaxItem>> Items;
    Platform::Ref<Platform::ScrollView> ScrollRect;
    float LeftEnd = 0, RightEnd = 1;                                        // of the way on which the layers move
    void Start() override;
    void LateUpdate() override;
};

}
