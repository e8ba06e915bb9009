#pragma once

#include "client/fwd.h"

namespace Qor::Client {

// A row of up to six stars, "Star1" to "Star6": bright up to the hero's own, dim up to what it can reach.
void RefreshStars(Platform::Object& starsParent, int32_t stars, int32_t maxStars);

}
