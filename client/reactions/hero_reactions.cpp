#include "client/reactions/hero_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void HeroReactions::HandleEvent(const RuneTuningInProgressEvent& event) { Missing(); }
void HeroReactions::HandleEvent(const SkillUpgradeEvent& event) { Missing(); }
void HeroReactions::HandleEvent(const SummonEvent& event) { Missing(); }
void HeroReactions::HandleEvent(const EquipRuneEvent& event) { Missing(); }
void HeroReactions::HandleEvent(const UnequipRuneEvent& event) { Missing(); }
void HeroReactions::HandleEvent(const UpgradeRuneEvent& event) { Missing(); }
void HeroReactions::HandleEvent(const DisenchantRuneEvent& event) { Missing(); }

}
