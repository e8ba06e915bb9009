/*
 * Turns game values into sprite names and builds or fills the pictures that show them. Skills and
 * statuses share one prefab: the overload that takes a sprite name makes it, and the ones for a
 * skill or a status choose the name and add the button with the explanation. Guild emblems are
 * refreshed in place, layer by layer.
 */
#include "client/visuals/icons.h"

#include "client/visuals/info_client.h"
#include "core/format.h"
#include "engine/foundation/str.h"
#include "engine/foundation/unit_flags.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/content/content.h"
#include "platform/scene/world.h"
#include "platform/ui/text.h"

#include <algorithm>
#include <bit>
#include <map>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Light with Dark has two bits set, so it must be caught before the test for a single bit. That
// test also turns away a value of 0, which gives an empty name.
std::string ElementIcon(Elements element) {
    if (element == (Elements::Light | Elements::Dark)) return "LightEclipse";
    return std::has_single_bit(uint32_t(element)) ? NameOf(element) : "";   // other mixtures have none
}

std::string CardTypeIcon(const std::string& cardType) {
    static const std::map<std::string, std::string> signs{
        {"Evolve", "Essence"},    {"Sacrifice", "Altar"},    {"Exp", "Book"},           {"Gold", "Gold"},
        {"AwakenNormal", "Star"}, {"AwakenReinforce", "Up"}, {"AwakenConvert", "Replay"}};
    auto found = signs.find(cardType);
    return found == signs.end() ? "" : found->second;
}

// Rank 1 reads metals[0] and gives GuildRankBackgroundGold; 0, negative ranks and those from 4 on
// end in Normal and never reach the array.
std::string GetGuildTopRankBG(int32_t rank) {
    static constexpr std::string_view metals[]{"Gold", "Silver", "Bronze"};
    return Format("GuildRankBackground{0}", rank >= 1 && rank <= 3 ? metals[rank - 1] : "Normal");
}

// Each part is optional in the prefab. A number of 3 shows III, while anything below 1 hides the
// part, as Roman numerals have no zero.
Object& InstantiateSkillIcon(const std::string& icon, Object& parent, bool resistance, int32_t number) {
    auto& made = parent.World().The<Content>().Make("Abilities/SkillIcons/SkillIconPrefab", parent);
    if (auto image = made.Search("Icon")) image->GetOrAdd<Image>().Sprite = icon;
    if (auto sign = made.Search("Resistance")) sign->SetActive(resistance);
    if (auto text = made.Search("Number")) {
        text->SetActive(number >= 1);
        if (number >= 1) text->GetOrAdd<Text>().SetText(Str::ToRomanNumeral(number));
    }
    return made;
}

Object& InstantiateStatusIcon(ActorStatus status, Object& parent, bool resistance) {
    auto& made = InstantiateSkillIcon(Format("{0}StatusIcon", status), parent, resistance);
    made.GetOrAdd<InfoButton>().InfoId = InfoDataId(Format("ActorStatus.{0}{1}", status, resistance ? ".Immune" : ""));
    return made;
}

// A skill with a matching status borrows that status's picture. The status call has already set an
// InfoId on the button, and the line after the choice replaces it, so the skill is explained and
// not the status.
Object& InstantiateSkillIcon(SpecialSkills skill, Object& parent, bool resistance) {
    auto status = CorrespondingActorStatus(skill);
    auto& made = status == ActorStatus::None ? InstantiateSkillIcon(Format("{0}SkillIcon", skill), parent, resistance)
                                             : InstantiateStatusIcon(status, parent, resistance);
    made.GetOrAdd<InfoButton>().InfoId = InfoDataId(Format("SpecialSkills.{0}", skill));
    return made;
}

void RefreshGuildIcon(Object& picture, size_t layer, const std::vector<int32_t>& guildIcons) {
    auto names = GuildEngine::GetAvailableGuildIconIds(int32_t(layer));
    // A layer beyond the list or a negative entry becomes 0 here, and an index past the available
    // names becomes 0 below. With the list {4}, layer 1 therefore shows its name 0. The names must
    // not be empty, or at() throws.
    size_t index = layer < guildIcons.size() && guildIcons[layer] >= 0 ? size_t(guildIcons[layer]) : 0;
    auto& name = names.at(index < names.size() ? index : 0);
    picture.SetActive(!name.empty());
    if (!name.empty()) picture.GetOrAdd<Image>().Sprite = name;
}

void RefreshGuildIcons(Object& icons, const std::vector<int32_t>& guildIcons) {
    // Touches the first two children at most; fewer are fine, and further ones stay as they are.
    for (size_t layer = 0; layer < std::min<size_t>(2, icons.ChildCount()); layer++)
        RefreshGuildIcon(icons.Child(layer), layer, guildIcons);
}

}
