#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

class AwakenSkillElement : public Platform::Component {
public:
    Engine::AwakenSkillDataId Id;
    Engine::AwakenRank Rank = Engine::AwakenRank::Bronze;
};

// A pool's skills in all ranks.
class AwakenSkillList : public DynamicScrollList {
public:
    AwakenSkillList();
    ~AwakenSkillList() override;
    void Init(std::function<std::vector<Engine::AwakenSkillDataId>()> getSkills, std::function<bool(const Engine::AwakenSkillDataId&,
              Engine::AwakenRank)> isCurrent);
    bool Populate() override;
private:
    using Skill = std::shared_ptr<const Engine::AwakenSkillData>;
    void Show(AwakenSkillElement& element, const Engine::AwakenSkillData& skill);
    std::function<std::vector<Engine::AwakenSkillDataId>()> getSkills;
    std::function<bool(const Engine::AwakenSkillDataId&, Engine::AwakenRank)> isCurrent;
    const std::unique_ptr<ItemClass<Skill, AwakenSkillElement>> rows;
};

// An awakened skill, or its pool.
AwakenSkillElement& InstantiateAwakenSkillIcon(Platform::Object& parent, const std::string& icon, Engine::AwakenRank rank);
AwakenSkillElement& InstantiateAwakenSkillPool(Platform::Object& parent, const std::string& pool, bool locked);
void RefreshAwakenSkillIcon(AwakenSkillElement& element, const std::string& icon, Engine::AwakenRank rank);

}
