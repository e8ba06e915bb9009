#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/foundation/message_types.h"

namespace Qor::Client {

// A blow that a monster takes.
class MonsterDamageEvents : public BattlePart {
public:
    explicit MonsterDamageEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::MonsterDamagedEvent& event);
};

}
