#pragma once

#include "client/screens/client_base.h"
#include "engine/config/reward_data.h"
#include "protocol/fwd.h"

namespace Qor::Client {

class Inbox : public ClientBase {
public:
    explicit Inbox(MetaClient& meta);
    ~Inbox() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenInbox();                                                       // and marks all read
    void RefreshInbox();                                                    // builds the list anew
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

Engine::RewardData VoucherRewardData(const Pb::Game::Voucher& voucher);     // a voucher's contents as a reward

}
