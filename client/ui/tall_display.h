#pragma once

namespace Qor::Platform { class World; }

// A tall display is at least twice as high as it is wide. Whatever stands at its ends keeps a margin there.
namespace Qor::Client {

bool IsTall(Platform::World& world);
float TallMargin(Platform::World& world);                                   // in canvas units; 0 on any other display

}
