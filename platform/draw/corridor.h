#pragma once

#include "platform/draw/space.h"

#include <string>

namespace Qor::Platform {

// A stretch of a dungeon, from its object's place forwards: stone walls with pillars and torches, a carpet, a gate at its
// beginning. Stretches join on to each other. The theme's name gives it colours and details, as a picture's name does.
class Corridor : public Solid {
public:
    static constexpr float Length = 40;
    std::string Theme;
    std::string Torch;                                                      // the template that burns at each torch; may be absent
    Color Fog() const;                                                      // in which it looks best
    void Awake() override;
};

}
