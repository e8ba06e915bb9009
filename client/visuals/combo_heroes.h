#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"

#include <vector>

namespace Qor::Client {

// The heroes that strengthen an ability when one of each group is there: two to four groups.
// Those who aren't known yet are left out: a group may be empty.
std::vector<std::vector<Engine::HeroDataId>> ComboGroups(const Engine::Metagame& metagame, const Engine::AbilityData& ability,
                                                         const Engine::HeroDataId& owner);
// The player's hero of a group; empty: none.
Engine::HeroDataId OwnComboHero(const Engine::Metagame& metagame, const std::vector<Engine::HeroDataId>& group, bool requireInParty);

}
