#pragma once

#include "platform/scene/world.h"

namespace Qor::Art {

// Lets a world paint pictures from their names, and content files name the stretches of dungeons.
void AddArt(Platform::World& world);

}
