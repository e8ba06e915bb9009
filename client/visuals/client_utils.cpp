#include "client/visuals/client_utils.h"

#include "client/missing.h"

namespace Qor::Client {

std::string FormatToTime(const Engine::ILocalization& texts, int32_t seconds, bool showSeconds, bool longDescription,
                         Engine::Str::TimeFormat format) { return Missing(); }
std::string FormatAbilityDescription(const Engine::Metagame& metagame, const Engine::AbilityData& ability, int32_t level,
                                     const std::string& cooldown) { return Missing(); }
Platform::Color GetElementColor(Engine::Elements element) { return Missing(); }
Platform::Color GetHeroRarityColor(Engine::Rarity rarity) { return Missing(); }
Platform::Color GetRuneRarityColor(Engine::RuneRarity rarity) { return Missing(); }
Platform::Color GetAwakenRankTextColor(Engine::AwakenRank rank) { return Missing(); }
Platform::Color GetAwakenRankBgColor(Engine::AwakenRank rank) { return Missing(); }
Platform::Object& InstantiateSkillIcon(const std::string& icon, Platform::Object& parent, bool resistance,
                                       int32_t number) { return Missing().In(parent.World()); }
Platform::Object& InstantiateStatusIcon(Engine::ActorStatus status, Platform::Object& parent,
                                        bool resistance) { return Missing().In(parent.World()); }
void UpdateInfoButton(InfoButton& button, Engine::ActorStatus status, int32_t turnsLeft, int32_t turnsTotal, int32_t value) { Missing(); }
void InstantiateGemReward(ClientHandler& hub) { Missing(); }
std::string GetGuildTopRankBG(int32_t rank) { return Missing(); }
Platform::Vec3 AngleLerp(Platform::Vec3 start, Platform::Vec3 target, float t) { return Missing(); }
std::string ElementIcon(Engine::Elements element) {
    using enum Engine::Elements;
    if (element == (Light | Dark)) return "ElementIcon_LightAndDark";
    for (auto single : {Fire, Water, Nature, Light, Dark, Chaos})
        if (element == single) return Format("ElementIcon_{0}", single);
    return "";
}
std::string CardTypeIcon(const std::string& cardType) { return Missing(); }
void RefreshGuildIcons(Platform::Object& icons, const std::vector<int32_t>& guildIcons) { Missing(); }
std::vector<std::vector<Engine::HeroDataId>> ComboGroups(const Engine::Metagame& metagame, const Engine::AbilityData& ability,
                                                         const Engine::HeroDataId& owner) { return Missing(); }
Engine::HeroDataId OwnComboHero(const Engine::Metagame& metagame, const std::vector<Engine::HeroDataId>& group,
                                bool requireInParty) { return Missing(); }

}
