#pragma once

#include "core/format.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"
#include "protocol/messages.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Heroes that are given up for another one: at the altar, in an evolution, in a fusion.
namespace Qor::Engine {

using SacrificeGroups = std::vector<std::vector<HeroId>>;                   // for each material the heroes that are offered

enum class SacrificeUse { Altar, Evolution };                               // an evolution doesn't look at elements, and takes materials

struct SacrificeRefusal {
    std::string_view Notification;
    std::vector<Value> Variables;
};
// Why the heroes won't do; nothing when they will. The target is the hero that is to become better, if there is one.
std::optional<SacrificeRefusal> WhyNotSacrifices(Metagame& metagame, const std::vector<HeroSacrificeData>& materials,
                                                 const SacrificeGroups& groups, SacrificeUse use, const HeroId& target);
std::vector<std::shared_ptr<Pb::Messages::HeroSacrifices>> SacrificesForServer(const SacrificeGroups& groups);

bool IsInAnyParty(Metagame& metagame, const HeroId& hero);                  // the defence party too
std::string LocalizedRarity(int32_t stars);
std::string LocalizedElement(Elements element);

}
