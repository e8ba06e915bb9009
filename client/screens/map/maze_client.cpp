#include "client/screens/map/maze_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct MazeClient::Parts : Platform::View {};
void MazeClient::RegisterTypes(Platform::Types&) {}
MazeClient::MazeClient(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Maze) {}
MazeClient::~MazeClient() = default;
void MazeClient::OpenMazeScreen() { Missing(); }
void MazeClient::RefreshLeaderboardTab() { Missing(); }
void MazeClient::RefreshStatsTab() { Missing(); }

}
