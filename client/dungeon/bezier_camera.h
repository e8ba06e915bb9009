#pragma once

#include "platform/scene/component.h"
#include "platform/scene/routines.h"

#include <optional>

namespace Qor::Client {

// Goes on rails from room to room, looking at the next one.
class BezierCamera : public Platform::Component {
public:
    Platform::Running MoveToNextRoom();                                     // ends on arrival
    float Progress() const;                                                 // 0 to 1 on the way
    void SetPitch(std::optional<float> degrees);                            // replaces the rails' own, eased
};

}
