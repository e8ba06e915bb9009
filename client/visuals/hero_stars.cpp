#include "client/visuals/hero_stars.h"

#include "client/missing.h"

namespace Qor::Client {

void RefreshStars(Platform::Object& starsParent, int32_t stars, int32_t maxStars) { Missing(); }

}
