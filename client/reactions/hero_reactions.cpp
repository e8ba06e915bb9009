#include "client/reactions/hero_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void HeroReactions::HandleEvent(const SkillUpgradeEvent& event) { Missing(); }
void HeroReactions::HandleEvent(const SummonEvent& event) { Missing(); }

}
