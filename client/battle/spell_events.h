/*
 * Declares the two ways to show an ability at work, a real cast and a test of its effects; both
 * put their hits on the monsters through StrikeMonsters.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What a cast does.
class SpellEvents : public BattlePart {
public:
    explicit SpellEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::SpellCastEvent& event);
    Routine HandleEvent(const Engine::TestAbilityEffectEvent& event);
private:
    void StrikeHeroes(const Engine::SpellCastEvent& event, const Engine::AbilityData& ability);
    // By value, so the coroutine has its own copies while it waits.
    Routine StrikeMonsters(std::vector<Engine::BattleMonsterId> monsters, std::string effect, bool isHeard);
    Routine GatherStrengths(std::vector<Engine::BattleHeroId> heroes);
};

}
