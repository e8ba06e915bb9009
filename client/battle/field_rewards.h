#pragma once

#include "client/battle/battle_client.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/foundation/enums.h"
#include "platform/content/animator.h"
#include "platform/scene/geometry.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct BattleChestView : Platform::ViewOf<BattleChestView> {
    static inline const Platform::Strings Of{"Items/BattleChest"};
    Platform::Link<Platform::Animator> Clips{*this, ""};                    // its value: "Waits" for a finger
    Platform::Cue Collect{*this, "Collect"};
};

// Loot on the floor of a room. When that is won, chests are opened, and all flies to its counters.
class FieldRewards : public BattlePart {
public:
    explicit FieldRewards(BattleClient& battle);
    ~FieldRewards() override;

    void Drop(const Engine::DungeonRewards& rewards, Platform::Vec3 place);
    void DropSoul(const Engine::BattleMonsterId& captured, Platform::Vec3 place);
    Platform::Running Collect();                                            // chests are opened, all flies up
    void OpenAll() { opensAll = true; }                                     // nobody waits for a finger
    bool GotRewards() const { return gotRewards; }                          // the last time
    void RemoveFieldReward(const Platform::Object& piece);                  // it stays where it is and is not collected
    void Clear();                                                           // at once
    void StartRoom();                                                       // nothing lies there, chests stay closed
private:
    struct Loot {
        Engine::RewardType Type;
        Platform::Ref<Platform::Object> Object;
    };
    struct Chest {
        Engine::RewardChest Content;
        Platform::Ref<Platform::Object> Object;
    };
    Platform::Object& Put(Engine::RewardType type, Platform::Vec3 place);
    void DropChest(Engine::RewardChest content, Platform::Vec3 place);
    void Open(const std::string& chest);
    Routine Opening(Chest chest);
    Routine Collecting();
    Routine Fly(Loot piece);

    std::vector<Loot> loot;
    std::vector<Chest> chests;                                              // still closed
    Platform::Running opening;                                              // the last one
    bool canOpen = false, opensAll = false, gotRewards = false;
};

}
