/*
 * Holds vouchers and inbox messages in two private lists and declares the calls that claim,
 * dismiss or mark them. New lists and the answer to a claim come in as actions, each with a
 * routine of its own.
 */
#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Gifts and messages of the inbox, and when the player has last looked at feeds and shops.
class VoucherEngine : public RuleEngine {
public:
    explicit VoucherEngine(Engine::Metagame& metagame);
    ~VoucherEngine();
    // Gives out the engine's own list, not a copy, so don't hold on to its iterators while the
    // vouchers may be updated.
    const std::vector<std::shared_ptr<Pb::Game::Voucher>>& Vouchers() const { return vouchers; }
    void ClaimVoucher(const std::string& voucher, std::function<void(bool)> callback);
    void DismissVoucher(const std::string& voucher);
    bool IsVoucherViewed(const std::string& voucher) const;
    std::vector<std::shared_ptr<const InboxMessageData>> GetActiveInboxMessages();
    void MarkInboxViewed();
    void MarkEventsViewed();
    void MarkFeedViewed();
    void MarkShopViewed();
    Routine UpdateVouchers(const VouchersUpdatedAction& action);
    Routine UpdateGlobalInbox(const GlobalInboxUpdatedAction& action);
    Routine VoucherClaimResponse(const Engine::VoucherClaimResponse& action);
private:
    std::vector<std::shared_ptr<Pb::Game::Voucher>> vouchers;
    std::vector<std::shared_ptr<const InboxMessageData>> inboxMessages;
};

}
