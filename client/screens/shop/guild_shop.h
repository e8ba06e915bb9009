#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class GuildShop : public ClientBase {
public:
    explicit GuildShop(MetaClient& meta);
    ~GuildShop() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
