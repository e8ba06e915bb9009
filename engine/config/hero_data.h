#pragma once

#include "engine/config/read.h"
#include "engine/foundation/localization.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// What an evolution or an altar asks for: a hero of one kind, or any of a star count, or of an element and star count.
struct HeroSacrificeData {
    Engine::HeroDataId HeroDataId;
    HeroSacrificeType Type = HeroSacrificeType::Hero;
    int32_t Stars = 1;
    int32_t Count = 1;
    Elements Element = Elements::Fire;
    static HeroSacrificeData ParseFromSheetValue(std::string_view text, int32_t count);                // random3, fire4, or a hero's id
};

// A kind of hero.
struct HeroData {
    HeroData() = default;
    explicit HeroData(const Pb::Config::HeroData& row);
    ROW_FIELDS((HeroDataId) Id, (int32_t) Index, (int32_t) HealthMin, (int32_t) HealthMax, (int32_t) AttackMin, (int32_t) AttackMax,
        (int32_t) DefenceMin, (int32_t) DefenceMax, (int32_t) RecoveryMin, (int32_t) RecoveryMax, (SkillDataId) LeaderSkill,
        (Engine::Traits) Traits, (Engine::AttackType) AttackType, (Engine::Elements) Elements, (std::vector<AbilityDataId>) Abilities,
        (std::vector<AbilityDataId>) ComboAbilities, (int32_t) Cost, (int32_t) Stars, (HeroDataId) NextForm, (HeroDataId) PreviousForm,
        (EvolveCostTrackDataId) EvolveCostTrack, (HeroCustomSellTrackDataId) CustomSellTrackId, (HeroCaptureLootDataId) CaptureLootId,
        (bool) IsEvolveMaterial, (bool) IsExpMonster, (bool) IsSacrifice, (int32_t) PvpTurnDelay, (int32_t) CriticalChance,
        (int32_t) CriticalMult, (int32_t) DodgeChance, (int32_t) Accuracy, (int32_t) ReflectChance, (int32_t) DestroyChance,
        (int32_t) LeechChance, (HeroDataId) PortraitId, (std::string) AwakenSkillPoolSlot1, (std::string) AwakenSkillPoolSlot2,
        (std::string) AwakenSkillPoolSlot3, (std::string) Location)
    std::vector<HeroSacrificeData> EvolveMaterials;
    bool IsGoldMaterial = false;                                            // it has a sell price of its own

    static std::string GetNameLocKey(const HeroDataId& hero) { return Format("hero.{0}.name", hero); }
    std::string Name() const { return GetLocalization(GetNameLocKey(Id)); }
    std::string Description() const { return GetLocalization(Format("hero.{0}.desc", Id)); }
    const std::string& AwakenSkillPool(int32_t slot) const;                 // empty when the slot has none
};

// By star count: the highest level, the PvP points for beating a hero, the healing that revives one.
struct HeroGlobalData {
    HeroGlobalData() = default;
    explicit HeroGlobalData(const Pb::Config::HeroGlobals& row);
    ROW_FIELDS((int32_t) OneStarMaxLevel, (int32_t) TwoStarMaxLevel, (int32_t) ThreeStarMaxLevel, (int32_t) FourStarMaxLevel,
        (int32_t) FiveStarMaxLevel, (int32_t) SixStarMaxLevel, (int32_t) OneStarPvpPoints, (int32_t) TwoStarPvpPoints,
        (int32_t) ThreeStarPvpPoints, (int32_t) FourStarPvpPoints, (int32_t) FiveStarPvpPoints, (int32_t) SixStarPvpPoints,
        (int32_t) OneStarReviveHealRequired, (int32_t) TwoStarReviveHealRequired, (int32_t) ThreeStarReviveHealRequired,
        (int32_t) FourStarReviveHealRequired, (int32_t) FiveStarReviveHealRequired, (int32_t) SixStarReviveHealRequired)
};

// A hero level: what it takes to reach, and the experience that a hero of this level gives when it is fed to another.
struct HeroLevelProgressionData {
    HeroLevelProgressionData() = default;
    explicit HeroLevelProgressionData(const Pb::Config::HeroLevelProgressionData& row);
    ROW_FIELDS((int32_t) Level, (int32_t) ExperienceRequired, (int32_t) GiveExpOneStar, (int32_t) GiveExpTwoStar,
        (int32_t) GiveExpThreeStar, (int32_t) GiveExpFourStar, (int32_t) GiveExpFiveStar, (int32_t) GiveExpSixStar,
        (int32_t) ExpGiveExpOneStar, (int32_t) ExpGiveExpTwoStar, (int32_t) ExpGiveExpThreeStar, (int32_t) ExpGiveExpFourStar,
        (int32_t) ExpGiveExpFiveStar, (int32_t) ExpGiveExpSixStar)
};

// A player level: what it takes to leave it, and what it allows.
struct PlayerLevelProgressionData {
    PlayerLevelProgressionData() = default;
    explicit PlayerLevelProgressionData(const Pb::Config::PlayerLevelProgressionData& row);
    ROW_FIELDS((int32_t) Level, (int32_t) MaxEnergy, (int32_t) MaxPartyCost, (int32_t) MaxFriendCount, (int32_t) ExperienceRequired,
        (int32_t) LevelUpEnergyGain, (ChestDataId) FreeChestId, (ChestDataId) GrandChestId, (int32_t) GuildFuseRequestExpLimit,
        (int32_t) MaxGuildBossEnergy)
};

// A leaning that shifts a hero's stats; 100 leaves a stat as it is.
struct HeroAlignmentData {
    HeroAlignmentData() = default;
    explicit HeroAlignmentData(const Pb::Config::HeroAlignmentData& row);
    ROW_FIELDS((HeroAlignmentDataId) Id, (std::string) Type, (float) Health, (float) Attack, (float) Defence, (float) Recovery,
        (float) ArmorPenetration, (float) DrainLife, (float) Resistance, (float) CounterDamage, (float) Gold, (float) Berserk)
    std::string Name() const { return GetLocalization(Format("heroAlignment.{0}.name", Id)); }
    std::string Description() const;
};

// Gold for selling a hero of this level, by stars.
struct HeroSellTrackData {
    HeroSellTrackData() = default;
    explicit HeroSellTrackData(const Pb::Config::HeroSellTrackData& row);
    ROW_FIELDS((int32_t) Level, (int32_t) SellOneStar, (int32_t) SellTwoStar, (int32_t) SellThreeStar, (int32_t) SellFourStar,
        (int32_t) SellFiveStar, (int32_t) SellSixStar)
};

// Gold for selling a hero with a price of its own, by stars.
struct HeroCustomSellTrackData {
    HeroCustomSellTrackData() = default;
    explicit HeroCustomSellTrackData(const Pb::Config::HeroCustomSellTrackData& row);
    ROW_FIELDS((HeroCustomSellTrackDataId) Id, (int32_t) SellOneStar, (int32_t) SellTwoStar, (int32_t) SellThreeStar,
        (int32_t) SellFourStar, (int32_t) SellFiveStar, (int32_t) SellSixStar)
};

// What evolving costs, by the stars that the hero has.
struct EvolveCostTrackData {
    EvolveCostTrackData() = default;
    explicit EvolveCostTrackData(const Pb::Config::EvolveCostTrackData& row);
    ROW_FIELDS((EvolveCostTrackDataId) Id, (std::vector<int32_t>) EvolveCosts, (std::vector<int32_t>) EvolveCurrencyCosts,
        (std::vector<int32_t>) PremiumEvolveCurrencyCosts)
};

// What a captured hero brings besides itself.
struct HeroCaptureLootData {
    HeroCaptureLootData() = default;
    explicit HeroCaptureLootData(const Pb::Config::HeroCaptureLootData& row);
    ROW_FIELDS((HeroCaptureLootDataId) Id, (int32_t) EvolveCurrencyChance, (int32_t) EvolveCurrencyMin, (int32_t) EvolveCurrencyMax,
        (int32_t) PremiumEvolveCurrencyChance, (int32_t) PremiumEvolveCurrencyMin, (int32_t) PremiumEvolveCurrencyMax, (int32_t) GoldChance,
        (int32_t) GoldMin, (int32_t) GoldMax)
};

// A hero made from pieces. The id tells what: a hero's own id, random4, or fire4.
struct HeroCraftData {
    HeroCraftData() = default;
    explicit HeroCraftData(const Pb::Config::HeroCraftData& row);
    ROW_FIELDS((CraftDataId) Id, (int32_t) PieceCount, (int32_t) GoldCost, (std::vector<HeroDataId>) HeroIds)
    static CraftDataId GetIdForStarLevel(int32_t stars) { return CraftDataId(Format("random{0}", stars)); }
    static CraftDataId GetIdForElement(Elements element, int32_t stars);
    HeroDataId HeroId(const QorConfig& conf) const;                         // empty unless it makes one kind of hero
    bool IsSingleHeroCraft(const QorConfig& conf) const { return !HeroId(conf).IsEmpty(); }
    std::optional<Elements> Element() const;
    std::optional<int32_t> StarLevel() const;
    std::string HeroName(const QorConfig& conf) const;
    std::string Name(const QorConfig& conf) const { return Format(GetLocalization(Format("herocraft.{0}.name", Id)), HeroName(conf)); }
    std::string Description(const QorConfig& conf) const { return Format(GetLocalization(Format("herocraft.{0}.desc", Id)), HeroName(conf)); }
};

// A hero made at the altar from other heroes.
struct SuperiorHeroData {
    SuperiorHeroData() = default;
    explicit SuperiorHeroData(const Pb::Config::SuperiorHeroData& row);
    ROW_FIELDS((HeroDataId) Id, (int32_t) GoldCost, (bool) Active, (int32_t) EvolveCurrencyCost, (int32_t) PremiumEvolveCurrencyCost)
    std::vector<HeroSacrificeData> Materials;
    std::string HeroName(const QorConfig& conf) const;
    std::string Name(const QorConfig& conf) const { return Format(GetLocalization(Format("superiorhero.{0}.name", Id)), HeroName(conf)); }
    std::string Description(const QorConfig& conf) const { return Format(GetLocalization(Format("superiorhero.{0}.desc", Id)), HeroName(conf)); }
};

}
