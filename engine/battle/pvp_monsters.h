#pragma once

#include "engine/config/ability_data.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <memory>
#include <optional>

// Monsters made from the heroes of a PvP opponent.
namespace Qor::Engine {

// What it needs of its abilities joins the configuration's table, the monster itself does not.
std::shared_ptr<MonsterData> CreateMonsterFromHero(QorConfig& conf, const Hero& hero, const MonsterDataId& id, float fortHealthMultiplier);
std::optional<AbilityData> CreateMonsterAbilityFromHeroAbility(const AbilityData& ability, const AbilityDataId& id);
inline MonsterDataId CreateMonsterDataIdFromHeroDataId(const HeroDataId& hero) { return MonsterDataId("m_" + hero.StringValue()); }

}
