#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/str.h"
#include "platform/ui/graphic.h"

#include <filesystem>

namespace Qor::Client {

// a duration in words
std::string FormatToTime(const Engine::ILocalization& texts, int32_t seconds, bool showSeconds, bool longDescription,
                         Engine::Str::TimeFormat format);
// with the numbers of that level
std::string FormatAbilityDescription(const Engine::Metagame& metagame, const Engine::AbilityData& ability, int32_t level,
                                     const std::string& cooldown = "");
std::string ShownName(std::string_view written, bool isBetaPlayer);         // as the player has written it, whatever it holds
// Colours for texts, those of rarities as content's styles have them; effects use the tinters.
Platform::Color GetElementColor(Engine::Elements element);
Platform::Color GetHeroRarityColor(Engine::Rarity rarity);
Platform::Color GetRuneRarityColor(Engine::RuneRarity rarity);
Platform::Color GetAwakenRankTextColor(Engine::AwakenRank rank);
Platform::Color GetAwakenRankBgColor(Engine::AwakenRank rank);
Platform::Color AmountColor(bool isEnough);                                 // of what the player has beside what something takes
std::filesystem::path GetDocumentPath(const std::string& name);             // a file that is there for people, not for the program
// Pictures with their info.
Platform::Object& InstantiateSkillIcon(const std::string& icon, Platform::Object& parent, bool resistance = false, int32_t number = 0);
Platform::Object& InstantiateSkillIcon(Engine::SpecialSkills skill, Platform::Object& parent, bool resistance = false);
Platform::Object& InstantiateStatusIcon(Engine::ActorStatus status, Platform::Object& parent, bool resistance = false);
// a status icon's text
void UpdateInfoButton(InfoButton& button, Engine::ActorStatus status, int32_t turnsLeft, int32_t turnsTotal, int32_t value);
void InstantiateGemReward(ClientHandler& hub);                              // gems fly to the counter
void InstantiateFlight(ClientHandler& hub, std::string_view effect, std::string_view counter, int32_t count);
std::string GetGuildTopRankBG(int32_t rank);                                // sprite behind the first three
Platform::Vec3 AngleLerp(Platform::Vec3 start, Platform::Vec3 target, float t);      // turns the shorter way
std::string ElementIcon(Engine::Elements element);                          // sprite names
std::string CardTypeIcon(const std::string& cardType);
// a guild's emblem; an index outside the list counts as 0
void RefreshGuildIcons(Platform::Object& icons, const std::vector<int32_t>& guildIcons);
// two to four
std::vector<std::vector<Engine::HeroDataId>> ComboGroups(const Engine::Metagame& metagame, const Engine::AbilityData& ability,
                                                         const Engine::HeroDataId& owner);
// the player's; empty: none
Engine::HeroDataId OwnComboHero(const Engine::Metagame& metagame, const std::vector<Engine::HeroDataId>& group, bool requireInParty);

}
