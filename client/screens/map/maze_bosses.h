#pragma once

#include "client/fwd.h"
#include "engine/foundation/event.h"
#include "protocol/fwd.h"

namespace Qor::Client {

// up to four
void UpdateBossInfo(Platform::Object& panel, const Engine::SharedList<Pb::Game::MazeMonsterState>& bosses,
                    const Engine::Metagame& metagame);

}
