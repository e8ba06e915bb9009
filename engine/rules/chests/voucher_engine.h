#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <deque>
#include <functional>

namespace Qor::Engine {

// Gifts and messages of the inbox, and when the player has last looked at feeds and shops.
class VoucherEngine : public RuleEngine {
public:
    explicit VoucherEngine(Engine::Metagame& metagame);
    ~VoucherEngine();
    const std::vector<std::shared_ptr<Pb::Game::Voucher>>& Vouchers() const { return vouchers; }
    void ClaimVoucher(const std::string& voucher, std::function<void(bool)> callback); // true once the server has answered
    void DismissVoucher(const std::string& voucher);
    bool IsVoucherViewed(const std::string& voucher) const;
    const std::vector<std::shared_ptr<InboxMessageData>>& GetActiveInboxMessages();
    const std::vector<std::shared_ptr<InboxMessageData>>& GetAllInboxMessages() const { return inboxMessages; }
    void MarkInboxViewed();
    void MarkEventsViewed();
    void MarkFeedViewed();
    void MarkShopViewed();
    Routine UpdateVouchers(const VouchersUpdatedAction& action);
    Routine UpdateGlobalInbox(const GlobalInboxUpdatedAction& action);
    Routine VoucherClaimResponse(const Engine::VoucherClaimResponse& action);
private:
    void Grant(const Pb::Game::Voucher& voucher, const Econ& econ);
    template<class Request>
    void SendViewed(void (Player::*mark)(), int64_t (Player::*lastViewed)() const);

    std::vector<std::shared_ptr<Pb::Game::Voucher>> vouchers;
    std::deque<std::string> unansweredClaims;                               // in their order, as the answers come
    std::vector<std::shared_ptr<InboxMessageData>> inboxMessages, activeInboxMessages;
    int64_t nextUpdate = 0;
};

}
