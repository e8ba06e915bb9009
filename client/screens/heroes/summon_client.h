#pragma once

#include "client/screens/client_base.h"
#include "client/shell/holds.h"

namespace Qor::Client {

class SummonClient : public ClientBase {
public:
    explicit SummonClient(MetaClient& meta);
    ~SummonClient() override;
    static void RegisterTypes(Platform::Types& types);

    bool ongoingSummon = false;                                             // a summon is being shown
    Hold PendingSummon;                                                     // touches wait from the request until its answer
    void RefreshSummonInfo(Engine::SummonType type);                        // what the next result belongs to
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
