#include "client/screens/chests/inbox.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Inbox::Parts : Platform::View {};
void Inbox::RegisterTypes(Platform::Types&) {}
Inbox::Inbox(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Inbox) {}
Inbox::~Inbox() = default;
void Inbox::OpenInbox() { Missing(); }
void Inbox::RefreshInbox() { Missing(); }
Engine::RewardData VoucherRewardData(const Pb::Game::Voucher& voucher) { return Missing(); }

}
