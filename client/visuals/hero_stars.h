#pragma once

#include "client/fwd.h"

namespace Qor::Client {

void RefreshStars(Platform::Object& starsParent, int32_t stars, int32_t maxStars);           // a row of up to six

}
