#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class SummonTab : public ClientBase {
public:
    explicit SummonTab(MetaClient& meta);
    ~SummonTab() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
