/*
 * Builds the hero tables from config rows and works out what the short texts in them mean. The
 * materials of evolutions and altars both go through ParseFromSheetValue, which makes a typed
 * HeroSacrificeData of each text and count. A HeroCraftData derives its hero, element and stars
 * from its id on each call, and asks QorConfig whether the id is that of a hero.
 */
#include "engine/config/hero_data.h"

#include "engine/config/config.h"
#include "engine/foundation/str.h"
#include "protocol/config.h"

namespace Qor::Engine {

// --- materials ---

HeroSacrificeData HeroSacrificeData::ParseFromSheetValue(std::string_view text, int32_t count) {
    HeroSacrificeData data;
    data.Count = count;
    // The patterns are tried before the hero's id, which is what remains when neither fits:
    // random3 gives Random with 3 stars, fire4 gives Element with Fire and 4.
    if (auto stars = TryReadStars(text, "random")) {
        data.Type = HeroSacrificeType::Random;
        data.Stars = *stars;
    } else if (auto any = TryReadElementStars(text)) {
        data.Type = HeroSacrificeType::Element;
        data.Element = any->Element;
        data.Stars = any->Stars;
    } else
        data.HeroDataId = Engine::HeroDataId(text);
    return data;
}

// --- heroes ---

HeroData::HeroData(const Pb::Config::HeroData& row) {
    ReadRow(row);
    // A hero without a portrait of its own uses its id. This has to follow ReadRow, which fills
    // both.
    if (PortraitId.IsEmpty()) PortraitId = Id;
    IsGoldMaterial = !CustomSellTrackId.IsEmpty();
    // Ids and counts are paired by position up to the shorter list: three ids and two counts give
    // two materials.
    for (size_t i = 0; i < std::min(row.EvolveMaterialIds.size(), row.EvolveMaterialCounts.size()); i++)
        EvolveMaterials.push_back(HeroSacrificeData::ParseFromSheetValue(row.EvolveMaterialIds[i], row.EvolveMaterialCounts[i]));
}

const std::string& HeroData::AwakenSkillPool(int32_t slot) const {
    // Static, so that the reference returned for a slot outside 0 to 2 stays valid after the call.
    static const std::string none;
    const std::string* const pools[] = {&AwakenSkillPoolSlot1, &AwakenSkillPoolSlot2, &AwakenSkillPoolSlot3};
    return slot >= 0 && slot < 3 ? *pools[slot] : none;
}

HeroAlignmentData::HeroAlignmentData(const Pb::Config::HeroAlignmentData& row) { ReadRow(row); }

std::string HeroAlignmentData::Description() const {
    // The text shows the difference from 100: a Health of 120 gives 20, an Attack of 85 gives -15.
    return Format(GetLocalization(Format("heroAlignment.{0}.desc", Id)), Health - 100, Attack - 100, Defence - 100, Recovery - 100);
}

// --- crafting ---

HeroCraftData::HeroCraftData(const Pb::Config::HeroCraftData& row) { ReadRow(row); }

CraftDataId HeroCraftData::GetIdForElement(Engine::Elements element, int32_t stars) {
    // The arguments are placed in reverse: Fire with 4 stars gives fire4, the form that Element
    // and StarLevel read back.
    return CraftDataId(Format("{1}{0}", stars, Str::ToLowerInvariant(NameOf(element))));
}

HeroDataId HeroCraftData::HeroId(const QorConfig& conf) const {
    HeroDataId hero(Id.StringValue());
    // An id such as random4 gives an empty result unless a hero has that very id.
    return conf.HeroExists(hero) ? hero : HeroDataId();
}

static const EnumMember* ElementThatBegins(std::string_view text) {
    // Only the element's name is put in small letters, so the text must have them already: fire4
    // matches, Fire4 does not.
    for (const EnumMember& element : MembersOf<Elements>())
        if (text.starts_with(Str::ToLowerInvariant(element.Name))) return &element;
    return nullptr;
}

std::optional<Elements> HeroCraftData::Element() const {
    auto element = ElementThatBegins(Id.StringValue());
    return element ? std::optional(Elements(element->Value)) : std::nullopt;
}

std::optional<int32_t> HeroCraftData::StarLevel() const {
    static constexpr std::string_view random = "random";
    std::string_view id = Id.StringValue();
    // What follows the name must be the number: fire4 leaves 4.
    if (auto element = ElementThatBegins(id)) return TryParseNumber<int32_t>(id.substr(element->Name.size()));
    return id.starts_with(random) ? TryParseNumber<int32_t>(id.substr(random.size())) : std::nullopt;
}

std::string HeroCraftData::HeroName(const QorConfig& conf) const {
    auto hero = HeroId(conf);
    return hero.IsEmpty() ? "" : GetLocalization(HeroData::GetNameLocKey(hero));
}

SuperiorHeroData::SuperiorHeroData(const Pb::Config::SuperiorHeroData& row) {
    ReadRow(row);
    for (auto [material, count] : ReadCountedTexts("SuperiorHeroData", "MaterialId", row.MaterialIds))
        Materials.push_back(HeroSacrificeData::ParseFromSheetValue(material, count));
}

std::string SuperiorHeroData::HeroName(const QorConfig& conf) const {
    auto hero = conf.heroes.Find(Id);
    return hero ? hero->Name() : "";
}

// --- tables ---

HeroGlobalData::HeroGlobalData(const Pb::Config::HeroGlobals& row) { ReadRow(row); }
HeroLevelProgressionData::HeroLevelProgressionData(const Pb::Config::HeroLevelProgressionData& row) { ReadRow(row); }
PlayerLevelProgressionData::PlayerLevelProgressionData(const Pb::Config::PlayerLevelProgressionData& row) { ReadRow(row); }
HeroSellTrackData::HeroSellTrackData(const Pb::Config::HeroSellTrackData& row) { ReadRow(row); }
HeroCustomSellTrackData::HeroCustomSellTrackData(const Pb::Config::HeroCustomSellTrackData& row) { ReadRow(row); }
EvolveCostTrackData::EvolveCostTrackData(const Pb::Config::EvolveCostTrackData& row) { ReadRow(row); }
HeroCaptureLootData::HeroCaptureLootData(const Pb::Config::HeroCaptureLootData& row) { ReadRow(row); }

}
