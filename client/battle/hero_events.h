/*
 * Offers one overload of HandleEvent for each kind of event, so the type of the event alone picks
 * the handler. Each is a routine that lasts as long as its event counts as being shown. Both kinds
 * of cast share Cast, and a melee attack hands its picture to Strike.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What heroes do.
class HeroEvents : public BattlePart {
public:
    explicit HeroEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::UseMeleeEvent& event);
    Routine HandleEvent(const Engine::MeleeAttackEvent& event);
    Routine HandleEvent(const Engine::SuperCastEvent& event);
    Routine HandleEvent(const Engine::ComboCastEvent& event);
    Routine HandleEvent(const Engine::DeactivateEvent& event);
    Routine HandleEvent(const Engine::HeroAreaAttackActivatedEvent& event);
    Routine HandleEvent(const Engine::HeroTokensAddedEvent& event);
    Routine HandleEvent(const Engine::HeroComboTokensAddedEvent& event);
    Routine HandleEvent(const Engine::AwakenHandCondSkillActivatedEvent& event);
private:
    // Holds copies and no reference to the event, so a strike can outlast it.
    struct Blow {
        Engine::BattleHeroId Hero;
        Engine::BattleMonsterId Monster;
        Engine::AttackType Type;
        bool IsDodged, IsCritical;
    };
    Routine Strike(Blow blow);                                              // what flies to the monster, and how it lands
    void ShowFlight(const Blow& blow);
    // The casters come by value, because the routine still needs them after its caller's list may
    // be gone.
    Routine Cast(std::vector<Engine::BattleHeroId> casters, Engine::AbilityDataId ability);
};

}
