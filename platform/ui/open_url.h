#pragma once

#include <string>

namespace Qor::Platform {

// Shows a web page in the browser, or a product in the device's store. Addresses come from servers, so all others are refused.
bool OpenUrl(const std::string& url);

}
