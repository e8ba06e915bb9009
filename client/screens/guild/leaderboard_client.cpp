#include "client/screens/guild/leaderboard_client.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct LeaderboardClient::Parts : Platform::View {};
void LeaderboardClient::RegisterTypes(Platform::Types&) {}
LeaderboardClient::LeaderboardClient(MetaClient& meta) : ClientBase(meta,
                                     Engine::ScreenType::Leaderboard) {}
LeaderboardClient::~LeaderboardClient() = default;

}
