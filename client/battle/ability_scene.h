#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// The great effect of a cast.
class AbilityScene : public BattlePart {
public:
    explicit AbilityScene(BattleClient& battle) : BattlePart(battle) {}

    Platform::Running Prepare() { return battle.Start(Preparing()); }       // what the party can cast, before the fight begins
    // ends with the effect's clip
    Platform::Running Activate(std::vector<Engine::BattleHeroId> casters, const Engine::AbilityDataId& ability);
    Platform::Running Activate(std::vector<Engine::BattleHeroId> casters, const std::string& effect, const std::string& name);
private:
    Routine Preparing();
    Routine Playing(std::vector<Engine::BattleHeroId> casters, std::string effect, std::string name);
    void PlaceCasters(Platform::Object& effect, const std::vector<Engine::BattleHeroId>& casters);
    void SetDecorated(bool value);
};

}
