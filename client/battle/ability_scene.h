#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// The great effect of a cast.
class AbilityScene : public BattlePart {
public:
    explicit AbilityScene(BattleClient& battle);
    ~AbilityScene() override;

    Platform::Running Prepare();                                            // one hero a frame
    // ends with the effect's clip
    Platform::Running Activate(std::vector<Engine::BattleHeroId> casters, const Engine::AbilityDataId& ability);
};

}
