/*
 * Lists the partner groups of a combo ability and finds a hero of the player's who belongs to a
 * given group. A group from the first function can go straight into the second.
 */
#include "client/visuals/combo_heroes.h"

#include "core/log.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"

#include <algorithm>
#include <utility>

namespace Qor::Client {

using namespace Engine;

std::vector<std::vector<HeroDataId>> ComboGroups(const Metagame& metagame, const AbilityData& ability, const HeroDataId& owner) {
    std::vector<std::vector<HeroDataId>> groups;
    for (auto* partners : {&ability.ComboHeroes, &ability.ComboHeroes2, &ability.ComboHeroes3, &ability.ComboHeroes4}) {
        if (partners->empty()) continue;
        // Only the copy is thinned, not the config. A group that loses all its heroes stays as an
        // empty one, which nobody can match.
        std::erase_if(groups.emplace_back(*partners), [&](auto& hero) { return !metagame.Conf.HeroExists(hero); });
    }
    // Looks at the lists as configured, so heroes left out above cause no warning.
    if (ability.ComboHeroes.empty() || ability.ComboHeroes2.empty())
        ClientLog.Warning("Hero {0} is marked to have combo ability '{1}', but the ability has less than 2 combo heroes!", owner, ability.Id);
    return groups;
}

HeroDataId OwnComboHero(const Metagame& metagame, const std::vector<HeroDataId>& group, bool requireInParty) {
    for (auto& hero : metagame.Player.HeroCollection().CollectedHeroes()) {
        auto& kind = std::as_const(*metagame.HeroEngine).GetHero(hero).HeroDataId;
        if (std::ranges::find(group, kind) == group.end()) continue;
        // Otherwise the search goes on: a later hero of the same kind may be in the party.
        if (!requireInParty || metagame.PartyEngine->IsCurrentPartyMember(PartyType::Normal, hero)) return kind;
    }
    return {};
}

}
