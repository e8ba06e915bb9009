/*
 * Turns a hero source into text, for chests and summons only.
 */
#include "engine/rules/heroes/hero_source.h"

#include "core/format.h"

namespace Qor::Engine {

std::string HeroSourceInfo::ToString() const {
    return std::visit([](const auto& source) -> std::string {
        // Members pick the branch at compile time, so types derived from Summon share its text.
        if constexpr (requires { source.ChestDataId; }) return Format("HeroSource(Chest){{ChestId: {0}}}", source.ChestDataId);
        else if constexpr (requires { source.SummonDataId; })
            return Format("HeroSource(Summon){{SummonId: \"{0}\"}}", source.SummonDataId);
        else return "";
    }, Kind);
}

}
