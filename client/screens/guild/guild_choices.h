#pragma once

#include "engine/fwd.h"
#include "protocol/messages.h"

#include <string>
#include <vector>

namespace Qor::Platform { class Dropdown; }

// What who founds or leads a guild can choose. A dropdown that is open stays as it is, and the rules don't hear of the one that is shown.
namespace Qor::Client {

std::vector<Pb::Game::GuildType> GuildTypes();                              // in the order of their dropdown
void ShowGuildTypes(Platform::Dropdown& dropdown, Pb::Game::GuildType chosen);
void ShowGuildLocations(Platform::Dropdown& dropdown, Engine::Metagame& metagame, const std::string& chosen);
void ShowRankRequirements(Platform::Dropdown& dropdown, const Engine::Metagame& metagame, int32_t chosen);

}
