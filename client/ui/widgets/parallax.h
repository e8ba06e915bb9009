#pragma once

#include "platform/scene/object.h"
#include "platform/ui/scroll_view.h"

#include <algorithm>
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
    float LeftEnd() const { return leftEnd; }                               // of the way on which the layers move
    float RightEnd() const { return rightEnd; }
    void SetLeftEnd(float value) { leftEnd = std::clamp(value, 0.0f, rightEnd); }
    void SetRightEnd(float value) { rightEnd = std::clamp(value, leftEnd, 1.0f); }
    void Start() override;
    void LateUpdate() override;
private:
    float leftEnd = 0, rightEnd = 1;
};

}
