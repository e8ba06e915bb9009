/*
 * Declares the part that shows a single blow at a monster, from its landing to its consequences.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "client/visuals/effect_handler.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

#include <random>

namespace Qor::Client {

// A blow that a monster takes.
class MonsterDamageEvents : public BattlePart {
public:
    explicit MonsterDamageEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::MonsterDamagedEvent& event);
private:
    // By value, since it is started and not awaited, and so may outlive the event that HandleEvent
    // was given.
    Routine ShowLoss(Engine::MonsterDamagedEvent blow);                     // of shield and health
    Routine ShowPoints(int32_t points);
    Routine ShowBlow(const Engine::MonsterDamagedEvent& event);
    std::string TextOf(const Engine::MonsterDamagedEvent& event) const;
    FeedbackOptions OptionsOf(const Engine::MonsterDamagedEvent& event);
    // Kept as a member, so that each number continues the sequence instead of repeating its first
    // value.
    std::minstd_rand chance;                                                // where numbers appear decides nothing
};

}
