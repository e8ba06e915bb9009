#pragma once

#include "platform/scene/object.h"

namespace Qor::Client {

// Alerts that need no screen are drawn above everything on this canvas.
void ShowAlertsOn(Platform::Object& canvas);

}
