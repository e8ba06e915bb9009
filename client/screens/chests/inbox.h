#pragma once

#include "client/screens/client_base.h"
#include "engine/config/reward_data.h"
#include "protocol/fwd.h"

#include <set>

namespace Qor::Client {

// Gifts and news from the server.
class Inbox : public ClientBase {
public:
    explicit Inbox(MetaClient& client);
    ~Inbox() override;

    void OpenInbox();                                                       // and marks all read
    void RefreshInbox();                                                    // builds the list anew
private:
    struct Parts;
    struct Letter;
    void Add(Letter& letter, const std::string& title, const std::string& text, const std::string& date, bool isNew);
    bool IsRead(const std::string& post) const;
    int32_t CountNew() const;
    void AddVoucher(const std::shared_ptr<Pb::Game::Voucher>& voucher);
    void Claim(const std::string& voucher, const Engine::RewardData& reward);
    const std::unique_ptr<Parts> parts;
    std::set<std::string> newPosts;                                         // look new until the inbox is opened again
};

}
