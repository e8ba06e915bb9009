#pragma once

#include "core/ordered_map.h"
#include "engine/foundation/enums.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

ENUM(HeroRecommended, int32_t, Negative = -1, Neutral = 0, Positive = 1, HighlyPositive = 2)

// Every hero that the rules know, by id: the player's, rewards not yet claimed, friends', opponents'. Stays to the end of the
// login; a sold hero too, since dialogs may still show it.
class HeroEngine : public RuleEngine {
public:
    explicit HeroEngine(Engine::Metagame& metagame);
    ~HeroEngine();

    Hero& GetHero(const HeroId& hero);                                      // throws for an id it does not know
    const Hero& GetHero(const HeroId& hero) const;
    Hero* TryGetHero(const HeroId& hero);                                   // null for an id it does not know
    bool HasHero(const HeroId& hero) const;
    Hero& Add(Hero hero);                                                   // in place of an older one of the same id

    // --- new heroes (hero_engine_creation.cpp) ---
    HeroId CreateHero(const HeroDataId& kind, int32_t level);               // the player's next one, not yet collected
    HeroId CreateRewardHero(const HeroDataId& kind, int32_t level);
    HeroId RewardHero(const HeroDataId& kind, int32_t level, HeroSource source, const Econ& econ);     // created and collected
    HeroId ClaimRewardedHero(const HeroId& reward, HeroSource source, const Econ& econ);               // its id in the collection

    // --- kinds of heroes (hero_engine_kinds.cpp) ---
    std::vector<HeroDataId> GetHeroAllForms(const HeroDataId& kind, bool sort) const;   // the kind, those before it, those after it
    std::vector<HeroDataId> GetHeroNextForms(const HeroDataId& kind) const;             // the kind, those after it
    HeroDataId GetMaxFormHeroDataId(const HeroDataId& kind) const;
    int32_t GetHeroMaxStars(const HeroDataId& kind) const;                  // of its last form
    std::string GetHeroCardType(const HeroDataId& kind) const;              // of a material; empty for a hero that fights
    bool HeroIsAwakenMaterial(const HeroDataId& kind) const;                // of any of the three sorts
    bool HeroIsAwakenNormalMaterial(const HeroDataId& kind) const;
    bool HeroIsAwakenReinforceMaterial(const HeroDataId& kind) const;
    bool HeroIsAwakenConvertMaterial(const HeroDataId& kind) const;
    bool HeroIsSummonOnly(const HeroDataId& kind);                          // no monster can be captured as it
    HeroDataId GetDummyHeroDataId() const;
    int32_t GetHeroCost(const HeroId& hero) const;                          // in a party
    int32_t GetMaxHeroCost();
    int32_t GetCodexHeroTotalCount() const;
    int32_t GetCodexHeroOwnedCount() const;

    // --- stats and power (hero_engine_power.cpp) ---
    struct BaseStats {
        int32_t Health, Attack, Defence, Recovery;
    };
    BaseStats GetHeroBaseStats(const HeroDataId& kind) const;               // at its highest level
    int32_t GetHeroPower(const HeroDataId& kind) const;
    int32_t GetHeroPower(const HeroId& hero, float attackMultiplier = 1) const;
    bool IsLent(const HeroId& hero) const;                                  // to the player's party
    int32_t GetPartyPower(const std::vector<HeroId>& heroes, bool guildBossEvent) const;
    // What a party has of health, attack, defence or recovery, with awakened skills and its leader's; without the lent hero.
    int32_t GetTotal(RuneStat stat, const std::vector<HeroId>& heroes, const SkillDataId& leaderSkill, bool isPvP,
                     std::optional<Elements> only = {}) const;
    int32_t GetTotalHealth(PartyType party, bool isPvP) const;
    int32_t GetTotalDefense(PartyType party, bool isPvP) const;
    int32_t GetTotalRecovery(PartyType party, bool isPvP) const;
    int32_t GetTotalAttack(PartyType party, Elements element, bool isPvP) const;
    HeroRecommended GetHeroRecommendedStatus(const HeroId& hero, const DungeonId& dungeon);
    HeroRecommended GetHeroRecommendedStatus(const HeroId& hero, bool isPvP) const;

    // --- abilities, scrolls, badges (hero_engine_skills.cpp) ---
    const AbilityData* GetHeroComboAbility(const HeroId& hero) const;       // null when it has none
    const AbilityData* GetHeroComboAbility(const HeroDataId& kind) const;
    bool GetHeroAbilityIsMaxLevel(const HeroId& hero) const;
    bool GetHeroComboAbilityIsMaxLevel(const HeroId& hero) const;           // also when it has none
    ScrollType GetHeroAbilityScrollType(const HeroId& hero) const;
    int32_t GetHeroAvailableSkillUpgradeCount(const HeroId& hero) const;
    int32_t GetHeroAvailableComboSkillUpgradeCount(const HeroId& hero) const;
    bool IsValidSacrifice(const HeroId& hero, HeroSacrificeType type) const;        // looks only at its kind
    using SacrificeTest = std::function<bool(const HeroId& hero, HeroSacrificeType type)>;
    bool HeroEvolveAvailable(const HeroId& hero, const SacrificeTest& isValidSacrifice) const;
    int32_t HeroMarkerCount(const HeroId& hero, const SacrificeTest& isValidSacrifice) const;          // its badge: 0 to 2
    int32_t GetHeroAvailableRuneSlotCount(const HeroId& hero, int32_t slot = -1) const;        // empty ones for which there is a rune

    void SetHeroSeen(const HeroId& hero);
    void SetAllHeroesSeen();
    void SetHeroFavorite(const HeroId& hero);                               // or no longer
private:
    bool HasFreeRune(int32_t slot) const;
    const std::vector<std::shared_ptr<const MonsterData>>& MonstersInMaze(const DungeonData& dungeon);

    OrderedMap<HeroId, Hero> heroes;
    std::vector<HeroDataId> captureHeroes;                                  // built when it is asked for
    int32_t maxHeroCost = -1;
    struct {
        MazeDataId Maze;
        DungeonId Dungeon;
        std::vector<std::shared_ptr<const MonsterData>> Monsters;
    } lastMazeDungeon;
};

}
