#pragma once

namespace Qor::Platform {

class World;

// How much all that lies below the dialogs is blurred, World().The<Focus>(): from 0 to 1.
struct Focus {
    explicit Focus(World&) {}
    float Blur = 0;
};

}
