#include "client/screens/map/maze_shop.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct MazeShop::Parts : Platform::View {};
void MazeShop::RegisterTypes(Platform::Types&) {}
MazeShop::MazeShop(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Maze) {}
MazeShop::~MazeShop() = default;

}
