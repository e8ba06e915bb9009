#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// Draws cards, and shows what they do to heroes.
class Deck : public BattlePart {
public:
    using Strengths = std::shared_ptr<const Engine::HeroStrengthsUpdatedEventNew>;
    explicit Deck(BattleClient& battle);
    ~Deck() override;

    Platform::Running Deal(Engine::Hand hand, Strengths strengths);         // a whole hand
    Platform::Running Hit(Engine::Card card, Engine::Hand hand, Strengths strengths,
                          Engine::SharedList<Engine::DeactivateEvent> deactivated);
    void StopDrawing();                                                     // cards that are still being drawn stop
    void ForgetHand() { hasHand = false; }                                  // no hits until the next deal
    float HeroActiveSoundPitch = 0.5f;                                      // back to this after each deal
private:
    Routine Dealing(Engine::Hand hand, Strengths strengths);
    Routine Hitting(Engine::Hand hand, Strengths strengths, Engine::SharedList<Engine::DeactivateEvent> deactivated);
    Routine Draw(Engine::Hand hand, int32_t index);
    void Wake(const Engine::HeroStrengthsUpdatedEventNew& strengths);

    Platform::Running drawing;
    bool hasHand = false;
};

}
