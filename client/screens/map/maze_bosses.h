#pragma once

#include "client/fwd.h"
#include "engine/messages/event.h"
#include "protocol/fwd.h"

namespace Qor::Client {

// up to four, with what is left of them
void UpdateBossInfo(Platform::Object& panel, const Engine::SharedList<Pb::Game::MazeMonsterState>& bosses,
                    const Engine::Metagame& metagame);
Platform::Object& AddBossCard(Platform::Object& place, const Pb::Game::MazeMonsterState& boss, const Engine::Metagame& metagame);

}
