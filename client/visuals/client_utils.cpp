/*
 * Turns engine values into what the client shows: words, colours, sprite names and pictures made
 * from content. The icon functions build on one another: the one for a skill hands over to the one
 * for a status if the skill has one, and that makes the plain icon and then sets its info.
 * ComboGroups and OwnComboHero fit together, as the first lists groups of partners and the second
 * finds a collected hero from one such group. Apart from a few constant tables nothing is
 * remembered between calls.
 */
#include "client/visuals/client_utils.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/widgets/text_helpers.h"
#include "client/visuals/info_client.h"
#include "client/visuals/scene_scripts.h"
#include "core/log.h"
#include "core/plain_text.h"
#include "core/setting.h"
#include "engine/config/ability_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/content/content.h"

#include <bit>
#include <cmath>
#include <map>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// --- texts -------------------------------------------------------------------------------------------------------------

std::string FormatToTime(const ILocalization& texts, int32_t seconds, bool showSeconds, bool longDescription, Str::TimeFormat format) {
    std::string text;
    return Str::AppendFormatToTime(text, texts, seconds, showSeconds, longDescription, format);
}

std::string ShownName(std::string_view written, bool isBetaPlayer) {
    // The colour tag goes round the name only after this step; the other way round, the tag itself
    // would pass through AsPlainText.
    auto name = AsPlainText(written);
    return isBetaPlayer ? Format("<color=yellow>{0}</color>", name) : name;
}

std::string FormatAbilityDescription(const Metagame&, const AbilityData& ability, int32_t level, const std::string& cooldown) {
    // The maximum goes first, here and in each call below.
    auto at = [&](int32_t max, int32_t min) { return CalculateLeveledValue(max, min, level, ability.MaxLevel); };
    auto& needs = ability.TokenRequirements;
    // Level 1 reads the first entry, and levels past the end keep the last one: with three
    // entries, level 5 gives index 2. Levels below 1 read the first, too.
    auto needed = needs.empty() ? 0 : needs[size_t(std::clamp(level - 1, 0, int32_t(needs.size()) - 1))];
    int32_t damage = at(ability.DamageMax, ability.DamageMin), heal = at(ability.HealMax, ability.HealMin),
            shield = at(ability.ShieldMax, ability.ShieldMin);
    // These two kinds of damage are shown as they are, others divided by 100: 250 becomes 2.5.
    bool isWhole = ability.DamageType == AbilityDamageType::PctHealth || ability.DamageType == AbilityDamageType::Absolute;
    // The description picks its values by position, so this order must stay: 0 the cooldown or
    // else the tokens needed, 1 the damage as shown, 2 the healing undivided, 3 the shield divided
    // by 100, 4 the damage undivided.
    return Format(ability.Description(), cooldown.empty() ? Format("{0}", needed) : cooldown,
                  isWhole ? float(damage) : float(damage) / 100, heal, float(shield) / 100, damage);
}

// --- colours -----------------------------------------------------------------------------------------------------------

static constexpr Color Bytes(int red, int green, int blue) { return {float(red) / 255, float(green) / 255, float(blue) / 255, 1}; }

Color GetElementColor(Elements element) {
    static const std::map<Elements, Color> colors{{Elements::Fire, {1, 0, 0, 1}},
                                                  {Elements::Water, Bytes(0, 180, 255)},
                                                  {Elements::Nature, {0, 1, 0, 1}},
                                                  {Elements::Light, {1, 0.92156863f, 0.015686275f, 1}},
                                                  {Elements::Dark, {1, 0, 1, 1}},
                                                  {Elements::Light | Elements::Dark, {0.5f, 0.5f, 0.5f, 1}},
                                                  {Elements::All, {1, 1, 1, 1}}};
    // Only the exact combination of flags is found. Fire with Water isn't mixed from its parts but
    // gets black, like everything else outside the table.
    auto found = colors.find(element);
    return found == colors.end() ? Color{0, 0, 0, 1} : found->second;
}

Color GetHeroRarityColor(Rarity rarity) {
    switch (rarity) {
        case Rarity::Common: return Bytes(207, 214, 230);
        case Rarity::Uncommon: return Bytes(166, 227, 160);
        case Rarity::Rare: return Bytes(156, 200, 255);
        case Rarity::Epic: return Bytes(201, 155, 255);
        case Rarity::Legendary: return Bytes(255, 200, 110);
        case Rarity::Deity: return Bytes(255, 164, 156);
        default: return {};
    }
}
// The cast pairs both enums by number, so a change of order in either one shifts the colours.
Color GetRuneRarityColor(RuneRarity rarity) { return GetHeroRarityColor(Rarity(rarity)); }

// Whatever is neither silver nor gold shares the last colour; the background below does the same.
Color GetAwakenRankTextColor(AwakenRank rank) {
    return rank == AwakenRank::Silver ? Bytes(101, 245, 250) : rank == AwakenRank::Gold ? Bytes(255, 235, 0) : Bytes(255, 121, 29);
}
Color GetAwakenRankBgColor(AwakenRank rank) {
    return rank == AwakenRank::Silver ? Bytes(4, 171, 207) : rank == AwakenRank::Gold ? Bytes(251, 204, 3) : Bytes(115, 40, 5);
}
Color AmountColor(bool isEnough) { return isEnough ? Bytes(184, 239, 172) : Bytes(255, 159, 147); }

// --- files -------------------------------------------------------------------------------------------------------------

std::filesystem::path GetDocumentPath(const std::string& name) { return DataFolder("qor") / "Documents" / name; }

// --- pictures ----------------------------------------------------------------------------------------------------------

Object& InstantiateSkillIcon(const std::string& icon, Object& parent, bool resistance, int32_t number) {
    auto& made = parent.World().The<Content>().Make("Abilities/SkillIcons/SkillIconPrefab", parent);
    // Each of the three parts may be absent from the prefab and is then passed over.
    if (auto image = made.Search("Icon")) image->GetOrAdd<Image>().Sprite = icon;
    if (auto sign = made.Search("Resistance")) sign->SetActive(resistance);
    if (auto text = made.Search("Number")) {
        // Below 1 the part is hidden, so that no text from the prefab shows.
        text->SetActive(number >= 1);
        if (number >= 1) text->GetOrAdd<Text>().SetText(Str::ToRomanNumeral(number));
    }
    return made;
}

Object& InstantiateStatusIcon(ActorStatus status, Object& parent, bool resistance) {
    auto& made = InstantiateSkillIcon(Format("{0}StatusIcon", status), parent, resistance);
    // An icon for resistance leads to a text of its own, under the status's key with ".Immune" at
    // its end.
    made.GetOrAdd<InfoButton>().InfoId = InfoDataId(Format("ActorStatus.{0}{1}", status, resistance ? ".Immune" : ""));
    return made;
}

Object& InstantiateSkillIcon(SpecialSkills skill, Object& parent, bool resistance) {
    auto status = CorrespondingActorStatus(skill);
    // A skill that matches a status borrows that status's picture; the others have a sprite named
    // after themselves.
    auto& made = status == ActorStatus::None ? InstantiateSkillIcon(Format("{0}SkillIcon", skill), parent, resistance)
                                             : InstantiateStatusIcon(status, parent, resistance);
    // This replaces the info that InstantiateStatusIcon may just have set, so it has to come last:
    // the icon then explains the skill, even where it shows the status.
    made.GetOrAdd<InfoButton>().InfoId = InfoDataId(Format("SpecialSkills.{0}", skill));
    return made;
}

void UpdateInfoButton(InfoButton& button, ActorStatus status, int32_t turnsLeft, int32_t turnsTotal, int32_t value) {
    constexpr int32_t lasting = 1000;
    auto* hub = ClientHandler::Of(button.World());
    // With 1000 turns or more left there is no count worth showing, and without a hub no text can
    // be looked up: the button keeps the info it had.
    if (turnsLeft >= lasting || !hub) return;
    auto name = Str::ToLowerInvariant(NameOf(status));
    auto description = hub->Game.Metagame().GetLocalization(Format("info.actorstatus.{0}.desc", name));
    auto turns = Format("{0}/{1}", turnsLeft, turnsTotal);
    bool changesStat = HasAny(status, ActorStatus::StatMods);
    // The two infos differ in their variables: the first takes description, change and turns, the
    // second only description and turns.
    button.InfoId = InfoDataId(changesStat ? "ActorStatus.ExtraInfo1" : "ActorStatus.ExtraInfo2");
    button.DescriptionVariables = {description, turns};
    if (!changesStat) return;
    // The sign comes from the kind of status, not from the value: 20 on a status that decreases
    // gives "-20%", on another one "+20%".
    auto change = Format(HasAny(status, ActorStatus::StatModsDecrease) ? "-{0}%" : "+{0}%", value);
    button.DescriptionVariables = {description, change, turns};
}

void InstantiateFlight(ClientHandler& hub, std::string_view effectId, std::string_view counterName, int32_t count) {
    auto& effect = hub.World.The<Content>().Make(effectId, hub.DialogCanvas);
    auto& flight = effect.GetOrAdd<coinAttract>();
    // The target is wanted in the effect's own coordinates, so the effect must already hang in the
    // canvas. If the counter isn't found, the target stays as the prefab has it.
    if (auto counter = hub.UI.Search(counterName)) flight.target = effect.ToLocal(counter->Position());
    flight.Initiate(count);
}
void InstantiateGemReward(ClientHandler& hub) { InstantiateFlight(hub, "Effects/GemRewardFxSmall", "GemsGroup/Icon", 12); }

std::string GetGuildTopRankBG(int32_t rank) {
    static constexpr std::string_view metals[]{"Gold", "Silver", "Bronze"};
    // The range is checked before the table is read: rank 1 takes index 0, while 0, 4 and beyond
    // get "Normal".
    return Format("GuildRankBackground{0}", rank >= 1 && rank <= 3 ? metals[rank - 1] : "Normal");
}

std::string ElementIcon(Elements element) {
    // This mixture has two bits set, so it must be caught before the test for a single one, which
    // would turn it away.
    if (element == (Elements::Light | Elements::Dark)) return "LightEclipse";
    // A value without any bit fails the test as well and gives an empty name.
    return std::has_single_bit(uint32_t(element)) ? NameOf(element) : "";   // other mixtures have none
}

std::string CardTypeIcon(const std::string& cardType) {
    static const std::map<std::string, std::string> signs{
        {"Evolve", "Essence"},    {"Sacrifice", "Altar"},    {"Exp", "Book"},           {"Gold", "Gold"},
        {"AwakenNormal", "Star"}, {"AwakenReinforce", "Up"}, {"AwakenConvert", "Replay"}};
    auto found = signs.find(cardType);
    // A type outside the table has an empty name, not an error.
    return found == signs.end() ? "" : found->second;
}

void RefreshGuildIcons(Object& icons, const std::vector<int32_t>& guildIcons) {
    // Two layers at most, and fewer if the object has fewer children.
    for (size_t layer = 0; layer < std::min<size_t>(2, icons.ChildCount()); layer++) {
        auto names = GuildEngine::GetAvailableGuildIconIds(int32_t(layer));
        // A layer that the guild's list lacks, or a negative entry, becomes 0; an index past the
        // available names does so below.
        size_t index = layer < guildIcons.size() && guildIcons[layer] >= 0 ? size_t(guildIcons[layer]) : 0;
        auto& picture = icons.Child(layer);
        // Each layer needs at least one name, since at() throws on an empty list.
        auto& name = names.at(index < names.size() ? index : 0);
        // An empty name is a valid choice: that layer is switched off.
        picture.SetActive(!name.empty());
        if (!name.empty()) picture.GetOrAdd<Image>().Sprite = name;
    }
}

// --- other -------------------------------------------------------------------------------------------------------------

Vec3 AngleLerp(Vec3 start, Vec3 target, float t) {
    auto turn = [t](float from, float to) {
        // The remainder lies between -180 and 180. From 350 to 10 the difference of -340 becomes
        // 20, so halfway is 360: the result isn't brought back below 360.
        float way = std::remainder(to - from, 360.0f);
        return from + way * std::clamp(t, 0.0f, 1.0f);
    };
    return {turn(start.X, target.X), turn(start.Y, target.Y), turn(start.Z, target.Z)};
}

std::vector<std::vector<HeroDataId>> ComboGroups(const Metagame&, const AbilityData& ability, const HeroDataId& owner) {
    std::vector<std::vector<HeroDataId>> groups;
    // Empty lists are skipped, so a group's place in the result needn't match the number in its
    // field's name.
    for (auto* partners : {&ability.ComboHeroes, &ability.ComboHeroes2, &ability.ComboHeroes3, &ability.ComboHeroes4})
        if (!partners->empty()) groups.push_back(*partners);
    // This only warns: whatever groups there are still go back to the caller.
    if (ability.ComboHeroes.empty() || ability.ComboHeroes2.empty())
        ClientLog.Warning("Hero {0} is marked to have combo ability '{1}', but the ability has less than 2 combo heroes!", owner, ability.Id);
    return groups;
}

HeroDataId OwnComboHero(const Metagame& metagame, const std::vector<HeroDataId>& group, bool requireInParty) {
    for (auto& hero : metagame.Player.HeroCollection().CollectedHeroes()) {
        // The const view selects the reading access to the hero.
        auto& kind = std::as_const(*metagame.HeroEngine).GetHero(hero).HeroDataId;
        if (std::ranges::find(group, kind) == group.end()) continue;
        // A matching hero outside the party doesn't end the search, as another of the same kind
        // may be in it.
        if (!requireInParty || metagame.PartyEngine->IsCurrentPartyMember(PartyType::Normal, hero)) return kind;
    }
    return {};
}

}
