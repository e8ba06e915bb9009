#include "client/screens/map/maze_bosses.h"

#include "client/missing.h"

namespace Qor::Client {

void UpdateBossInfo(Platform::Object& panel, const Engine::SharedList<Pb::Game::MazeMonsterState>& bosses,
                    const Engine::Metagame& metagame) { Missing(); }

}
