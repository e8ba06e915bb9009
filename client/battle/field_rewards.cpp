#include "client/battle/field_rewards.h"

#include "client/missing.h"
#include "client/visuals/tinters.h"

namespace Qor::Client {

FieldRewards::FieldRewards(BattleClient& battle) : BattlePart(battle) {}
FieldRewards::~FieldRewards() = default;
void FieldRewards::Drop(const Engine::DungeonRewards& rewards, Platform::Vec3 place) { Missing(); }
void FieldRewards::DropSoul(const Engine::BattleMonsterId& captured, Platform::Vec3 place) { Missing(); }
Platform::Running FieldRewards::Collect() { return Missing(); }
void FieldRewards::Clear() { Missing(); }
void FieldRewards::StartRoom() { Missing(); }

void FlyingEffect::Tint(Engine::Elements element) {
    for (auto& tinter : Owner().AllInChildren<ElementTinter>(true)) tinter->Init(element);
}

}
