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
    Platform::Running Hit(Engine::Hand hand, Strengths strengths,
                          Engine::SharedList<Engine::DeactivateEvent> deactivated);
    void StopDrawing();                                                     // cards that are still being drawn stop, with what they do
    void ForgetHand() { hasHand = false; }                                  // no hits until the next deal
    float HeroActiveSoundPitch = 0.5f;                                      // back to this after each deal
private:
    struct Drawn {                                                          // a card of a hand
        Engine::Hand Hand;
        int32_t Index;
        Deck::Strengths Strengths;
        int32_t Draw;                                                       // the number of the draw that it came with
        Platform::Ref<GameCard> Card;
        bool IsLast() const { return Index + 1 >= Hand.CardCount(); }
    };
    Routine Dealing(Drawn drawn);
    Routine Hitting(Drawn drawn, Engine::SharedList<Engine::DeactivateEvent> deactivated, Platform::Running before);
    Routine Lay(Drawn& drawn);
    std::vector<Engine::BattleHeroId> HeroesOf(Engine::Elements elements) const;

    // card_power.cpp
    void ShowCombos(const Engine::Hand& hand) const;
    void Celebrate21();
    Routine Explain21(int32_t draw);
    Routine Wake(Drawn drawn);
    Routine SendLights(const Drawn& drawn);
    Routine Fly(Platform::Ref<Platform::Object> light, Drawn drawn, size_t hero, int32_t step);
    void ShowStrength(const Drawn& drawn, size_t hero, int32_t step) const;

    Platform::Running drawing;
    int32_t draws = 0;
    bool hasHand = false;
};

}
