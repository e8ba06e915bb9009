#pragma once

#include "platform/ui/layout.h"

// Small components for content: they keep an object's place or size in step with others.
namespace Qor::Client {

using Platform::Object;
using Platform::Ref;

class FitToChildren : public Platform::Component {                          // as high as all its children together
public:
    void Update() override;
};

class PositionChildren : public Platform::Component {                       // one below the other
public:
    float Spacing = 0;
    void Update() override;
};

class ForceStayPosition : public Platform::Component {                      // stands there whatever its parents do
public:
    Platform::Vec2 Position;
    float Depth = 0;
    bool ForceZ = true;                                                     // off: it keeps its own depth
    void LateUpdate() override;
};

class LayoutElementFitter : public Platform::Component, public Platform::ILayout {    // wants to be as large as the target
public:
    Ref<Object> Target;
    Platform::Extent Measure(int axis) override;
    void Update() override;
private:
    Platform::Vec2 measured;
};

class LinkPosition : public Platform::Component {                           // stands where another object stands
public:
    Ref<Object> Link;
    bool X = true, Y = true;
    bool Scale = true;                                                      // keeps its size while the other one's parent grows or shrinks
    Platform::Vec2 Anchor{0.5f, 0.5f};                                      // the point of that object
    void LateUpdate() override;
};

class LinkSize : public Platform::Component {                               // as large as another object, and unseen while that is small
public:
    Ref<Object> Link;
    bool X = true, Y = true;
    Platform::Vec2 Offset;
    float MinimumSize = 0;
    void LateUpdate() override;
};

ENUM(RespectedAxis, int32_t, Horizontal, Vertical)

class PreserveAspect : public Platform::Component {                         // a square, by its width or its height
public:
    RespectedAxis RespectAxis = RespectedAxis::Horizontal;
    void OnEnable() override;
};

class ScaleChildrenToGridSize : public Platform::Component {                // the rows of a grid share its height
public:
    void Start() override;
};

ENUM(SafeType, int32_t, OffsetBottom, OffsetTop, Scale, ScaleBottom, ScaleTop)

class TallScreenSafeArea : public Platform::Component {                     // on tall displays it keeps away from the ends
public:
    SafeType Type = SafeType::OffsetBottom;                                 // moved from that end, or smaller there
    void Start() override;
};

}
