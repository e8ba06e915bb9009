#pragma once

#include "client/fwd.h"
#include "engine/foundation/hand.h"
#include "platform/scene/pools.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

struct GameCardView : Platform::View {
    static inline const Platform::Strings Of{"GameCardLayout"};
    Platform::Link<Platform::Object> Back{*this, "BG"}, Front{*this, "FG"}, Graphics{*this, "FG/Graphics"}, Info{*this, "Info"};
    Platform::Link<Platform::Object> Effects{*this, "Effects"};
    Platform::Link<Platform::Image> Token{*this, "Token"};
    Platform::Link<Platform::Text> Value{*this, "Value"}, AltValue{*this, "AltValue"};
    Platform::Cue PreBounce{*this, "PreBounce"}, Bounce{*this, "Bounce"}, Alt{*this, "Alt"}, Use{*this, "Use"}, Burst{*this, "Burst"};
};

// A card of the hand, from the pool "GameCards"; its face is nested in it and goes back with it.
class GameCard : public Platform::Component, public Platform::ISpawned {
public:
    static GameCard& Spawn(Platform::Object& parent);                       // face down
    GameCardView View;
    Engine::Card Card;
    int32_t HandIndex = 0;                                                  // from 1; the newest card has the highest

    void Flip(const Engine::Hand& hand, int32_t index);                     // shows what it is; the index counts from 0
    void Despawn();
    void OnSpawned() override;
};

}
