#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class LeaderboardClient : public ClientBase {
public:
    explicit LeaderboardClient(MetaClient& meta);
    ~LeaderboardClient() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
