#include "client/battle/ability_scene.h"

#include "client/missing.h"

namespace Qor::Client {

AbilityScene::AbilityScene(BattleClient& battle) : BattlePart(battle) {}
AbilityScene::~AbilityScene() = default;
Platform::Running AbilityScene::Prepare() { return Missing(); }
Platform::Running AbilityScene::Activate(std::vector<Engine::BattleHeroId> casters, const Engine::AbilityDataId& ability) {
    return Missing();
}

}
