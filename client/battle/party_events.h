#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// Statuses, shield and heals of the party, and what its health loses.
class PartyEvents : public BattlePart {
public:
    explicit PartyEvents(BattleClient& battle);

    int32_t MarkLoss(int32_t newHealth);                                    // what a blow takes, until the bar follows; how much that is
    void ShowLoss(int32_t amount);                                          // in a number
    Routine TakeLoss(int32_t newHealth);                                    // the bar follows

    Routine HandleEvent(const Engine::HeroStatusChangeEvent& event);
    Routine HandleEvent(const Engine::PlayerStatusEffectsEvent& event);
    Routine HandleEvent(const Engine::PeriodicDamageEvent& event);
    Routine HandleEvent(const Engine::PlayerShieldChangedEvent& event);
    Routine HandleEvent(const Engine::HeroHealedEvent& event);
    Routine HandleEvent(const Engine::HeroHealedBetweenRoomsEvent& event);
    Routine HandleEvent(const Engine::HeroResistedDeathEvent& event);
private:
    float RatioOf(int32_t health) const;
    void Add(const Engine::BattleHeroId& hero, Engine::ActorStatus status, float height);
    void Remove(const Engine::BattleHeroId& hero, Engine::ActorStatus statuses);
};

}
