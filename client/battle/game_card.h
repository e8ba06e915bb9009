#pragma once

#include "client/fwd.h"
#include "engine/foundation/hand.h"
#include "platform/scene/pools.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

struct GameCardView : Platform::ViewOf<GameCardView> {
    static inline const Platform::Strings Of{"GameCardLayout"};
    Platform::Link<Platform::Object> Back{*this, "BG"}, Front{*this, "FG"}, Graphics{*this, "FG/Graphics"}, Info{*this, "Info"};
    Platform::Link<Platform::Object> Glow{*this, "Glow"}, Effects{*this, "Effects"};
    Platform::Link<Platform::Image> Token{*this, "Token"};
    Platform::Link<Platform::Text> Value{*this, "Value"}, AltValue{*this, "AltValue"};
    Platform::Cue PreBounce{*this, "PreBounce"}, Bounce{*this, "Bounce"}, Super{*this, "Super"}, Use{*this, "Use"}, Burst{*this, "Burst"};
    Platform::Cue Alt{*this, "Alt", "GameCard.TurnValue"};
};

// A card of the hand, from the pool "GameCards"; its face and its effects are nested in it and go back with it.
class GameCard : public Platform::Component, public Platform::ISpawned {
public:
    static GameCard& Spawn(Platform::Object& parent);                       // face down
    GameCardView View;
    Engine::Card Card;

    void Flip(const Engine::Hand& hand, int32_t index);                     // shows what it is
    void CountAtAltValue();                                                 // from now on
    void TurnValue();                                                       // called by the clip that turns it
    void ShowGlow();                                                        // it wakes somebody
    void ShowCombo();                                                       // together with others of its elements
    void ShowActivation();                                                  // as light leaves it
    void Despawn();
    void OnSpawned() override;
private:
    Platform::Object& SpawnNested(const std::string& name, Platform::Object& parent);
    bool countsAlt = false;
};

}
