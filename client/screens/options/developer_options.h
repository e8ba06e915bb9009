#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class DeveloperOptions : public ClientBase {
public:
    explicit DeveloperOptions(MetaClient& meta);
    ~DeveloperOptions() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
