#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

#include <vector>

namespace Qor::Client {

// The skills tab of a hero, and the panel in which scrolls make a skill stronger.
class HeroSkills : public ClientBase {
public:
    explicit HeroSkills(MetaClient& client);
    ~HeroSkills() override;
private:
    struct Skill;
    struct Parts;
    const Engine::AbilityData* Ability(bool isCombo) const;                 // null when there is none
    int32_t Level(bool isCombo) const;
    void Refresh();
    void ShowSkill(Skill& row, bool isCombo);
    void ShowPartners();
    void ShowPartner(Platform::Object& place, const std::vector<Engine::HeroDataId>& group);        // one of them
    void OpenUpgrade(bool isCombo);
    void RefreshUpgrade();
    void Upgrade();

    const std::unique_ptr<Parts> parts;
    bool isUpgradeCombo = false;                                            // which skill the panel shows
};

// One kind's row of a table of scrolls; the count that a skill needs can be marked.
void RefreshScrollCounts(Platform::Object& table, Engine::ScrollType type, Engine::Elements marked = {});

}
