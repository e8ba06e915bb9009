#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class PvPOpponents : public ClientBase {
public:
    explicit PvPOpponents(MetaClient& meta);
    ~PvPOpponents() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
