#pragma once

#include "client/fwd.h"
#include "engine/foundation/enums.h"

#include <string>
#include <vector>

namespace Qor::Client {

// Names of sprites, empty where there is none.
std::string ElementIcon(Engine::Elements element);
std::string CardTypeIcon(const std::string& cardType);
std::string GetGuildTopRankBG(int32_t rank);                                // behind a rank: the first three have metals
// Pictures that explain themselves when touched.
Platform::Object& InstantiateSkillIcon(const std::string& icon, Platform::Object& parent, bool resistance = false, int32_t number = 0);
Platform::Object& InstantiateSkillIcon(Engine::SpecialSkills skill, Platform::Object& parent, bool resistance = false);
Platform::Object& InstantiateStatusIcon(Engine::ActorStatus status, Platform::Object& parent, bool resistance = false);
// A guild's emblem; an index outside the list counts as 0.
void RefreshGuildIcon(Platform::Object& picture, size_t layer, const std::vector<int32_t>& guildIcons);
void RefreshGuildIcons(Platform::Object& icons, const std::vector<int32_t>& guildIcons);

}
