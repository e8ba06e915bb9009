/*
 * Decides whether the heroes offered for a list of materials will do, and turns groups of heroes
 * into records for the server. WhyNotSacrifices checks the ids in all groups first, then the
 * number and the kind of heroes group by group, and stops at the first refusal. Groups and
 * materials belong together by position, so both lists must have the same order. A refusal holds
 * the key of a notification and the values for its text; nothing is taken from the player here.
 */
#include "engine/rules/heroes/sacrifices.h"

#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"

#include <algorithm>

namespace Qor::Engine {

bool IsInAnyParty(Metagame& metagame, const HeroId& hero) {
    return metagame.PartyEngine->IsPartyMember(hero) || metagame.PvPEngine->IsPvPPartyMember(hero);
}

std::string LocalizedRarity(int32_t stars) { return GetLocalization(Format("rarity.{0}", Rarity(stars))); }
std::string LocalizedElement(Elements element) { return GetLocalization(Format("element.{0}", element)); }

// Counts over all groups together, so a hero offered for two materials gives 2 even if each group
// holds it once.
static int32_t TimesOffered(const SacrificeGroups& groups, const HeroId& hero) {
    int32_t times = 0;
    for (auto& group : groups) times += int32_t(std::ranges::count(group, hero));
    return times;
}

// A material that names a hero takes that kind alone, whatever its stars. Otherwise the stars must
// be equal, so a hero with more stars than asked doesn't fit either.
static bool Fits(const HeroData& kind, const HeroSacrificeData& material, SacrificeUse use) {
    if (material.Type == HeroSacrificeType::Hero) return kind.Id == material.HeroDataId;
    bool anyElement = material.Type == HeroSacrificeType::Random || use == SacrificeUse::Evolution;
    return kind.Stars == material.Stars && (anyElement || kind.Elements == material.Element);
}

// Looks at the hero itself, where Fits looks at its kind: a favourite or a member of a party is
// held back even when the kind is right.
static bool MayBeGivenUp(Metagame& metagame, const Hero& hero, const HeroSacrificeData& material, SacrificeUse use) {
    auto type = use == SacrificeUse::Evolution ? material.Type : HeroSacrificeType::Random;    // the altar takes no materials
    return !hero.IsFavorite && metagame.HeroEngine->IsValidSacrifice(hero.Id, type) && !IsInAnyParty(metagame, hero.Id);
}

static SacrificeRefusal WrongCount(const QorConfig& conf, const HeroSacrificeData& material, int32_t offered, SacrificeUse use) {
    if (material.Type == HeroSacrificeType::Hero)
        return {"SuperiorHeroes.NotEnoughSacrifices.Specific", {material.Count, conf.heroes.At(material.HeroDataId).Name(), offered}};
    auto rarity = LocalizedRarity(material.Stars);
    // An evolution doesn't compare elements, so its text names none, even for a material of type
    // Element.
    if (material.Type == HeroSacrificeType::Element && use == SacrificeUse::Altar)
        return {"SuperiorHeroes.NotEnoughSacrifices.Element", {material.Count, rarity, LocalizedElement(material.Element), offered}};
    return {"SuperiorHeroes.NotEnoughSacrifices.Random", {material.Count, rarity, offered}};
}

std::optional<SacrificeRefusal> WhyNotSacrifices(Metagame& metagame, const std::vector<HeroSacrificeData>& materials,
                                                 const SacrificeGroups& groups, SacrificeUse use, const HeroId& target) {
    // The loops below use the position of a group as index into the materials, so a mismatch is an
    // error of the caller and not a refusal for the player.
    if (groups.size() != materials.size())
        throw std::invalid_argument(Format("{0} groups of heroes are offered for {1} materials.", groups.size(), materials.size()));
    auto invalid = [](size_t group) { return SacrificeRefusal{"SuperiorHeroes.InvalidSacrifices", {int32_t(group) + 1}}; };
    auto& collection = metagame.Player.HeroCollection();
    // Ids are checked in every group before a hero is looked up. The refusal names the group
    // counted from 1: with the groups {a, b} and {b}, hero b is found twice and group 1 is
    // reported.
    for (size_t i = 0; i < groups.size(); i++)
        for (auto& id : groups[i])
            if (id == target || !collection.HasHero(id) || TimesOffered(groups, id) > 1) return invalid(i);

    for (size_t i = 0; i < groups.size(); i++) {
        auto& material = materials[i];
        // The number must match exactly, so too many heroes are refused as well. It comes before
        // the kinds, so an empty group is told that 0 were offered.
        if (int32_t(groups[i].size()) != material.Count) return WrongCount(metagame.Conf, material, int32_t(groups[i].size()), use);
        for (auto& id : groups[i]) {
            auto& hero = metagame.HeroEngine->GetHero(id);
            if (!Fits(hero.HeroData(), material, use) || !MayBeGivenUp(metagame, hero, material, use)) return invalid(i);
        }
    }
    return std::nullopt;
}

std::vector<std::shared_ptr<Pb::Messages::HeroSacrifices>> SacrificesForServer(const SacrificeGroups& groups) {
    std::vector<std::shared_ptr<Pb::Messages::HeroSacrifices>> sacrifices;
    for (auto& group : groups) {
        // An empty group gets a record too, which keeps the records in step with the groups.
        auto& record = *sacrifices.emplace_back(std::make_shared<Pb::Messages::HeroSacrifices>());
        for (auto& hero : group) record.SacrificeIds.push_back(hero.StringValue());
    }
    return sacrifices;
}

}
