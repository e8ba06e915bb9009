#include "client/battle/skill_sounds.h"

#include "client/missing.h"

namespace Qor::Client {

SkillSounds::SkillSounds(BattleClient& battle) : BattlePart(battle) {}
SkillSounds::~SkillSounds() = default;
void SkillSounds::PlaySkillImpactSound(const std::string& id) { Missing(); }
bool SkillSounds::LongHealHasEnded() const { return Missing(); }

}
