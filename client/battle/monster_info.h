#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// The target and its panel.
class MonsterInfo : public BattlePart {
public:
    explicit MonsterInfo(BattleClient& battle);
    ~MonsterInfo() override;

    // targets; the same, a dead or an empty one untargets
    void ShowMonsterInfo(const Engine::BattleMonsterId& monster, bool showTargetInfo);
    void HideMonsterInfo();
    void HidePanel();                                                       // during a cast
    void SetMonsterInfoSize();                                              // by kind of dungeon
    Engine::BattleMonsterId Monster() const;                                // whose info and preview are shown
    void RefreshNoTargetInfo(bool show);                                    // the hint to choose one, when there is none
    void RefreshEffectivenessInfo(const Engine::BattleMonsterId& monster);  // marks on all heroes; empty: none
    void RemoveTargetIndicator();                                           // at the end of a room
};

}
