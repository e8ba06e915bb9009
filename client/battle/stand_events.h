/*
 * Declares the one handler that shows the heroes' strike, from clearing the table to the
 * counterattacks.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// The heroes strike.
class StandEvents : public BattlePart {
public:
    explicit StandEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::StandEvent& event);
};

}
