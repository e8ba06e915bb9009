#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"
#include "platform/scene/geometry.h"

namespace Qor::Client {

// Loot on the floor of a room.
class FieldRewards : public BattlePart {
public:
    explicit FieldRewards(BattleClient& battle);
    ~FieldRewards() override;

    void Drop(const Engine::DungeonRewards& rewards, Platform::Vec3 place);
    void DropSoul(const Engine::BattleMonsterId& captured, Platform::Vec3 place);
    Platform::Running Collect();                                            // chests are opened, all flies up
    void Clear();                                                           // at once
    void StartRoom();                                                       // nothing lies there, chests stay closed
};

// Loot or light on its way.
class FlyingEffect : public Platform::Component {
public:
    void Tint(Engine::Elements element);
};

}
