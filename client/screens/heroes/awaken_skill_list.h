/*
 * Declares a scrolling list that asks its caller for the skill ids and for which skill is held,
 * and the icon functions that it shares with single icons elsewhere.
 */
#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// A pool's skills in all ranks.
class AwakenSkillList : public DynamicScrollList {
public:
    AwakenSkillList();
    ~AwakenSkillList() override;
    void Init(std::function<std::vector<Engine::AwakenSkillDataId>()> getSkills, std::function<bool(const Engine::AwakenSkillDataId&,
              Engine::AwakenRank)> isCurrent);
    // False until Init has given a source for the ids.
    bool Populate() override;
private:
    using Skill = std::shared_ptr<const Engine::AwakenSkillData>;
    void Show(Platform::Object& icon, const Engine::AwakenSkillData& skill);
    std::function<std::vector<Engine::AwakenSkillDataId>()> getSkills;
    // Asked with the rank too, since one skill has a row for each of its ranks and only one of
    // them is held.
    std::function<bool(const Engine::AwakenSkillDataId&, Engine::AwakenRank)> isCurrent;
    const std::unique_ptr<ItemClass<Skill, Platform::Object>> rows;
};

// An awakened skill, or its pool.
Platform::Object& InstantiateAwakenSkillIcon(Platform::Object& parent, const std::string& icon, Engine::AwakenRank rank);
Platform::Object& InstantiateAwakenSkillPool(Platform::Object& parent, const std::string& pool, bool locked);
void RefreshAwakenSkillIcon(Platform::Object& owner, const std::string& icon, Engine::AwakenRank rank);

}
