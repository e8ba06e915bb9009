#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <string>

namespace Qor::Client {

// What a hero's details say of a stat: the hero's own value, and in green what runes and awakened skills add. Empty where there is
// nothing to say.
std::string HeroStatText(const Engine::Metagame& metagame, const Engine::Hero& hero, Engine::RuneStat stat);
std::string HeroStatText(const Engine::Metagame& metagame, const Engine::HeroDataId& kind, Engine::RuneStat stat);
std::string FormatStatAndBonus(bool isPercentage, int32_t base, int32_t bonus);

}
