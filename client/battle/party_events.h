#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/foundation/message_types.h"

namespace Qor::Client {

// Statuses, shield and heals of the party.
class PartyEvents : public BattlePart {
public:
    explicit PartyEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::HeroStatusChangeEvent& event);
    Routine HandleEvent(const Engine::PlayerStatusEffectsEvent& event);
    Routine HandleEvent(const Engine::PeriodicDamageEvent& event);
    Routine HandleEvent(const Engine::PlayerShieldChangedEvent& event);
    Routine HandleEvent(const Engine::HeroHealedEvent& event);
    Routine HandleEvent(const Engine::HeroHealedBetweenRoomsEvent& event);
    Routine HandleEvent(const Engine::HeroResistedDeathEvent& event);
};

}
