#pragma once

#include "client/fwd.h"
#include "engine/foundation/hand.h"
#include "platform/scene/component.h"
#include "platform/scene/pools.h"

namespace Qor::Client {

// A card of the hand, from the pool "GameCards"; its face is nested in it.
class GameCard : public Platform::Component, public Platform::ISpawned {
public:
    Engine::Card Card;
    int32_t HandIndex = 0;                                                  // from 1; the newest card has the highest
    void OnSpawned() override;
};

}
