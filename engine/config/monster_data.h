#pragma once

#include "engine/config/read.h"
#include "engine/foundation/localization.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// A kind of monster, or a hero of an opponent's party turned into one.
struct MonsterData {
    MonsterData() = default;
    explicit MonsterData(const Pb::Config::MonsterData& row);
    ROW_FIELDS((MonsterDataId) Id, (int32_t) Stars, (int32_t) Level, (int32_t) Size, (int32_t) Health, (int32_t) SpecialProb,
        (int32_t) AreaStrength, (int32_t) DrainStrength, (int32_t) Defence, (int32_t) Regeneration, (ActorStatus) StatusResistance,
        (Engine::SpecialSkills) SpecialSkills, (int32_t) TurnDelay, (int32_t) XPGain, (std::vector<Engine::Elements>) Elements,
        (Engine::Traits) Traits, (HeroDataId) LargePortraitId, (HeroDataId) PortraitId, (HeroDataId) CaptureId, (float) ChanceToCaptureNew,
        (std::vector<int32_t>) CaptureLevelRange, (int32_t) GoldDropMin, (int32_t) GoldDropMax, (MonsterType) Type,
        (std::vector<AchievementDataId>) AchievementIds, (std::vector<AbilityDataId>) Ability, (MonsterDataId) ChildId,
        (int32_t) CriticalChance, (int32_t) CriticalMult, (int32_t) DodgeChance, (int32_t) Accuracy, (int32_t) ReflectChance,
        (int32_t) DestroyChance, (int32_t) LeechChance)
    std::string NameKey;
    std::string Name() const { return GetLocalization(NameKey); }
    Engine::Elements GetElementsForHealth(int32_t health, int32_t maxHealth) const;     // of several one after the other, as it falls

    // of a hero fought in PvP
    int32_t PvpRecovery = 0, PvpAbilityLevel = 0, PvpComboAbilityLevel = 0, PvpArmorPenetration = 0;
    AbilityDataId PvpAbility, PvpComboAbility;
    SkillDataId PvpLeaderSkill;
    std::vector<std::shared_ptr<const AwakenSkillData>> PvpAwakenSkills;
    HeroId PvpHero;                                                         // empty for any other monster
    int32_t PvpPartyIndex = -1;
};

// Monsters from which a room or a maze section picks.
struct MonsterPoolData {
    MonsterPoolData() = default;
    explicit MonsterPoolData(const Pb::Config::MonsterPoolData& row);
    ROW_FIELDS((MonsterPoolDataId) Id, (std::vector<MonsterDataId>) MonsterIds)
};

// Stats that replace a monster's own, in the maze and for guild bosses.
struct OverrideMonsterData {
    int32_t Health = 0, AreaStrength = 0, Defence = 0;
};

// How much stronger monsters are in a section of the maze; entry i is for its dungeon i.
struct MazeMonsterMultiplierData {
    MazeMonsterMultiplierData() = default;
    explicit MazeMonsterMultiplierData(const Pb::Config::MazeMonsterMultiplierData& row);
    int32_t SectionIndex = 0;
    std::vector<float> HealthMultipliers, AreaStrengthMultipliers, DefenceMultipliers;
    std::vector<float> BossHealthMultipliers, BossAreaStrengthMultipliers, BossDefenceMultipliers;
};

// The share of damage that gets through a defence.
struct PlayerDefenceData {
    PlayerDefenceData() = default;
    explicit PlayerDefenceData(const Pb::Config::PlayerDefenceData& row);
    ROW_FIELDS((int32_t) Defence, (float) DamageTaken)
};

// A kind of card and how many of it are in the deck.
struct DeckData {
    DeckData() = default;
    explicit DeckData(const Pb::Config::DeckData& row);
    ROW_FIELDS((int32_t) Id, (int32_t) Value, (int32_t) AltValue, (Engine::Elements) Elements, (std::string) Label, (std::string) AltLabel,
        (int32_t) Count)
};

}
