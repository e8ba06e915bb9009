/*
 * Answers what can be done for a hero now and records what the player has looked at or likes. The
 * first part finds abilities, their level caps and the scrolls that raise them. The badge counts
 * build on it: HeroMarkerCount joins the two skill checks with the evolve check, and takes the
 * rule for valid sacrifices from its caller. The setters at the end copy the player's state,
 * change the hero, then hand the copy and a message to SendChange.
 */
#include "core/log.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// --- abilities ---

const AbilityData* HeroEngine::GetHeroComboAbility(const HeroId& id) const {
    auto& hero = GetHero(id);
    auto combo = hero.GetComboAbilityId();
    auto* ability = conf.abilities.Find(combo);
    // Having no combo ability is normal and stays silent; the log is for an id that the config
    // doesn't know.
    if (!ability && !combo.IsEmpty()) EngineLog.Debug("Couldn't find combo ability '{0}' for hero '{1}'", combo, hero.HeroDataId);
    return ability;
}

const AbilityData* HeroEngine::GetHeroComboAbility(const HeroDataId& kind) const {
    auto& combos = conf.heroes.At(kind).ComboAbilities;
    return combos.empty() ? nullptr : conf.abilities.Find(combos[0]);
}

// A missing ability, or the one named None, has a cap of 0. A hero at level 0 then already counts
// as maxed, so no upgrade is offered for it.
static int32_t LevelCap(const AbilityData* ability) { return !ability || ability->Id == AbilityDataId("None") ? 0 : ability->MaxLevel; }

bool HeroEngine::GetHeroAbilityIsMaxLevel(const HeroId& id) const {
    auto& hero = GetHero(id);
    return hero.AbilityLevel() >= LevelCap(&hero.Ability());
}
bool HeroEngine::GetHeroComboAbilityIsMaxLevel(const HeroId& id) const { return GetHero(id).ComboAbilityLevel() >= LevelCap(GetHeroComboAbility(id)); }

ScrollType HeroEngine::GetHeroAbilityScrollType(const HeroId& id) const {
    auto& hero = GetHero(id);
    // A scroll type set for the ability itself goes before the one that follows from rarity.
    if (auto type = hero.GetAbilityOverrideScrollType()) return *type;
    switch (hero.Rarity()) {
    case Rarity::Epic: return ScrollType::Royal;
    case Rarity::Legendary: return ScrollType::Divine;
    case Rarity::Deity: return ScrollType::Combo;
    default: return ScrollType::Skill;
    }
}

// --- badges ---

int32_t HeroEngine::GetHeroAvailableSkillUpgradeCount(const HeroId& id) const {
    // The result is 0 or 1, not the number of levels that the scrolls would pay for.
    if (id.IsEmpty() || GetHeroAbilityIsMaxLevel(id)) return 0;
    auto& hero = GetHero(id);
    return player.GetScrollCount(GetHeroAbilityScrollType(id), hero.Elements()) >= hero.GetAbilityUpgradeScrollRequirement();
}

int32_t HeroEngine::GetHeroAvailableComboSkillUpgradeCount(const HeroId& id) const {
    if (id.IsEmpty() || GetHeroComboAbilityIsMaxLevel(id)) return 0;
    auto& hero = GetHero(id);
    return player.GetScrollCount(ScrollType::Combo, hero.Elements()) >= hero.GetComboAbilityUpgradeScrollRequirement();
}

// Spirits are for feeding, and materials only for those who ask for them by name.
bool HeroEngine::IsValidSacrifice(const HeroId& hero, HeroSacrificeType type) const {
    auto& kind = GetHero(hero).HeroData();
    return !kind.IsExpMonster && (type == HeroSacrificeType::Hero || !kind.IsEvolveMaterial);
}

bool HeroEngine::HeroEvolveAvailable(const HeroId& id, const SacrificeTest& isValidSacrifice) const {
    if (id.IsEmpty()) return false;
    auto& hero = GetHero(id);
    // The cheap tests on form, level and currencies come first, as the materials need a pass over
    // the whole collection.
    if (!hero.TryGetNextFormData() || !hero.IsMaxLevel()) return false;
    if (player.Gold() < hero.EvolveCost() || player.EvolveCurrency() < hero.EvolveCurrencyCost() ||
        player.PremiumEvolveCurrency() < hero.PremiumEvolveCurrencyCost()) return false;
    // Each entry must find enough fitting heroes, by exact kind or by stars. With no entries this
    // holds at once, and level and currencies alone decide.
    return std::ranges::all_of(hero.HeroData().EvolveMaterials, [&](const HeroSacrificeData& material) {
        auto fits = [&](const HeroId& other) {
            auto& kind = GetHero(other).HeroData();
            bool wanted = material.Type == HeroSacrificeType::Hero ? kind.Id == material.HeroDataId : kind.Stars == material.Stars;
            return wanted && isValidSacrifice(other, material.Type);
        };
        return std::ranges::count_if(player.HeroCollection().CollectedHeroes(), fits) >= material.Count;
    });
}

int32_t HeroEngine::HeroMarkerCount(const HeroId& id, const SacrificeTest& isValidSacrifice) const {
    // Heroes outside the collection get no marker.
    if (id.IsEmpty() || !player.HeroCollection().HasHero(id)) return 0;
    auto& kind = GetHero(id).HeroData();
    if (kind.IsEvolveMaterial || kind.IsExpMonster || kind.IsSacrifice || HeroIsAwakenMaterial(kind.Id)) return 0;
    // Both skill upgrades together count as one, and evolving adds another, so the result runs
    // from 0 to 2. A hero with both skills ready and able to evolve gets 1 + 1 = 2.
    return std::min(1, GetHeroAvailableSkillUpgradeCount(id) + GetHeroAvailableComboSkillUpgradeCount(id)) + HeroEvolveAvailable(id, isValidSacrifice);
}

bool HeroEngine::HasFreeRune(int32_t slot) const {
    return std::ranges::any_of(player.Runes(), [&](auto& rune) { return rune->Slot == slot && !rune->IsEquipped(); });
}

int32_t HeroEngine::GetHeroAvailableRuneSlotCount(const HeroId& id, int32_t slot) const {
    if (id.IsEmpty()) return 0;
    auto runes = GetHero(id).Runes();
    // A slot counts if it's empty and some unequipped rune fits it. This counts slots, so five
    // free runes for one slot still give 1.
    auto isAvailable = [&](int32_t i) { return !runes[size_t(i)] && HasFreeRune(i); };
    // A slot in range is answered alone with 0 or 1; any other number, such as -1, asks for the
    // count over all slots.
    if (slot >= 0 && slot < Hero::RuneSlots) return isAvailable(slot);
    int32_t count = 0;
    for (int32_t i = 0; i < Hero::RuneSlots; i++) count += isAvailable(i);
    return count;
}

// --- what the player has looked at and likes ---

void HeroEngine::SetHeroSeen(const HeroId& id) {
    if (id.IsEmpty() || !GetHero(id).IsNew) return;
    // The copy has to be taken before the flag changes, or it would already hold the new state.
    auto before = player.StateBefore();
    GetHero(id).IsNew = false;
    Pb::Messages::C2S_HeroSeen request;
    request.HeroId = id.StringValue();
    SendChange(std::move(before), std::move(request));
}

void HeroEngine::SetAllHeroesSeen() {
    // Unseen heroes are gathered first, so that with none of them no state is copied and no
    // message sent.
    std::vector<Hero*> unseen;
    for (auto& id : player.HeroCollection().CollectedHeroes())
        if (!id.IsEmpty() && GetHero(id).IsNew) unseen.push_back(&GetHero(id));
    if (unseen.empty()) return;
    auto before = player.StateBefore();
    for (auto* hero : unseen) hero->IsNew = false;
    SendChange(std::move(before), Pb::Messages::C2S_AllHeroesSeen());
}

void HeroEngine::SetHeroFavorite(const HeroId& id) {
    if (id.IsEmpty()) return;
    auto before = player.StateBefore();
    auto& hero = GetHero(id);
    hero.IsFavorite = !hero.IsFavorite;
    Pb::Messages::C2S_HeroSetFavorite request;
    request.HeroId = id.StringValue();
    // Read after the flip, so the message names the resulting state rather than asking for a
    // toggle.
    request.Favorite = hero.IsFavorite;
    SendChange(std::move(before), std::move(request));
}

}
