#pragma once

#include "platform/scene/geometry.h"
#include "platform/storage/preferences.h"

#include <string>

namespace Qor::Client {

// How many pixels across a graphics chip fills fast enough, by its name; 0 when it copes with the display as it is.
int32_t HorizontalLimit(std::string graphics, int32_t nativeWidth);

// How much of their pixels pictures get on a device with so many megabytes.
float PictureDetail(int32_t memory);

// Remembers the resolution that fits this device.
void RecordResolution(Platform::Preferences& preferences, const std::string& graphics, Platform::Vec2 pixels);

}
