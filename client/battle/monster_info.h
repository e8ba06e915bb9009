#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

struct MonsterInfoView : Platform::ViewOf<MonsterInfoView> {
    static inline const Platform::Strings Of{"Battle/MonsterInfo"};
    Platform::Link<Platform::Text> Name{*this, "Name"};
    Platform::Link<Platform::Image> Element{*this, "SingleElement"}, First{*this, "PrimaryElement/Icon"}, Second{*this, "SecondaryElement/Icon"};
    Platform::Link<Platform::Object> Elements{*this, "DoubleElement"}, Skills{*this, "SkillIcons"}, Resistances{*this, "ResistanceIcons"};
};

// The target, and what there is to know about it.
class MonsterInfo : public BattlePart {
public:
    explicit MonsterInfo(BattleClient& battle);
    ~MonsterInfo() override;

    // targets; the same, a dead or an empty one untargets
    void ShowMonsterInfo(const Engine::BattleMonsterId& monster, bool showTargetInfo);
    void HideMonsterInfo();
    void HidePanel() { SetPanel(false); }                                   // what it says, while the fight goes on; the target remains
    void ShowPanel() { SetPanel(!monster.IsEmpty()); }
    const Engine::BattleMonsterId& Monster() const { return monster; }      // whose info and preview are shown
    void RefreshNoTargetInfo(bool show);                                    // the hint to choose one, when there is none
    void RefreshElements();                                                 // they have changed
    void RefreshEffectivenessInfo(const Engine::BattleMonsterId& against);  // marks on all heroes; empty: none
    void RemoveTargetIndicator();                                           // at the end of a room
private:
    void SetPanel(bool shown) { view.Root().SetActive(shown); }
    void Target(const Engine::BattleMonsterId& chosen);
    void Untarget();
    void Preview();
    void ShowElements();
    void ShowSkills();
    void ShowAbility(const Engine::AbilityDataId& ability, int32_t level);
    void ShowResistances();
    void FitSigns();

    MonsterInfoView view;
    Engine::BattleMonsterId monster;
    Platform::Ref<Platform::Object> indicator;                              // goes with the monster on which it stands
};

}
