#pragma once

#include "client/fwd.h"

#include <string>

namespace Qor::Client {

class Clipboard {                                                           // world.The<Clipboard>()
public:
    explicit Clipboard(Platform::World& world) : world(world) {}
    void SetText(const std::string& text);                                  // copies, and says so in a dialog
    std::string GetText() const;
private:
    Platform::World& world;
};

}
