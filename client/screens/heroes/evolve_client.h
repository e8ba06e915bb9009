#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// The tab on which a hero evolves.
class EvolveClient : public ClientBase {
public:
    explicit EvolveClient(MetaClient& meta);
    ~EvolveClient() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
