#pragma once

#include "core/enumeration.h"

#include <functional>
#include <string>

namespace Qor::Platform { class World; }

namespace Qor::Client {

ENUM(AdvertResult, int32_t, Finished, Skipped, Failed)

// What shows video adverts on this device. Without one no video is ever ready.
struct AdvertService {
    explicit AdvertService(Platform::World&) {}
    std::function<void(const std::string& placement, const std::string& user, std::function<void(AdvertResult)> answer)> Show;
    bool IsReady(const std::string&) const { return bool(Show); }
};

void AskInsteadOfAdverts(Platform::World& world);                           // a dialog stands for each video: seen or skipped

}
