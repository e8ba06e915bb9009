#include "client/screens/heroes/awaken_skill_list.h"

#include "client/missing.h"

namespace Qor::Client {

void AwakenSkillList::Init(std::function<std::vector<Engine::AwakenSkillDataId>()> getSkills,
                           std::function<bool(const Engine::AwakenSkillDataId&, Engine::AwakenRank)> isCurrent) { Missing(); }
bool AwakenSkillList::Populate() { return Missing(); }
AwakenSkillElement& InstantiateAwakenSkillIcon(Platform::Object& parent, const std::string& icon,
                                               Engine::AwakenRank rank) { return Missing().In(parent.World()); }
AwakenSkillElement& InstantiateAwakenSkillPool(Platform::Object& parent, const std::string& pool,
                                               bool locked) { return Missing().In(parent.World()); }
void RefreshAwakenSkillIcon(AwakenSkillElement& element, const std::string& icon, Engine::AwakenRank rank) { Missing(); }

}
