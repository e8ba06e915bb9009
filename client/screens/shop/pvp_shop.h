/*
 * Declares a client of the shop's screen that keeps its view behind a pointer.
 */
#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class PvPShop : public ClientBase {
public:
    explicit PvPShop(MetaClient& meta);
    ~PvPShop() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
