#pragma once

#include "client/fwd.h"

#include <string>

namespace Qor::Client {

// A picture from the web. Until it has come, and when there is none, the placeholder stands in its place.
void ShowWebPicture(MetaClient& meta, Platform::Image& image, Platform::Object& placeholder, const std::string& url);

}
