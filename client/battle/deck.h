#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/event.h"

namespace Qor::Client {

// Draws cards, and shows what they do to heroes.
class Deck : public BattlePart {
public:
    explicit Deck(BattleClient& battle);
    ~Deck() override;

    // a whole hand
    Platform::Running Deal(Engine::Hand hand, std::shared_ptr<const Engine::HeroStrengthsUpdatedEventNew> strengths);
    // one card
    Platform::Running Hit(Engine::Card card, Engine::Hand hand, std::shared_ptr<const Engine::HeroStrengthsUpdatedEventNew> strengths,
                          Engine::SharedList<Engine::DeactivateEvent> deactivated);
    void StopDrawing();                                                     // cards that are still being drawn stop
    void ForgetHand();                                                      // no hits until the next deal
    float HeroActiveSoundPitch = 0.5f;                                      // back to this after each deal
};

}
