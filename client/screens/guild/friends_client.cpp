#include "client/screens/guild/friends_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct FriendsClient::Parts : Platform::View {};
void FriendsClient::RegisterTypes(Platform::Types&) {}
FriendsClient::FriendsClient(MetaClient& meta) : ClientBase(meta,
                             Engine::ScreenType::Friends) {}
FriendsClient::~FriendsClient() = default;
void FriendsClient::ShowPage() { Missing(); }
void FriendsClient::RefreshLists() { Missing(); }
void FriendsClient::RefreshFriendsMenu(bool feed) { Missing(); }
void FriendsClient::PostGuildChatMessage(const std::string& message, bool refreshLists) { Missing(); }

}
