/*
 * Keeps the game's tuning values in one plain struct with public fields and no logic of its own.
 * Values arrive in one pass when the struct is built from a config row: first the fields declared
 * after the ROW_FIELDS list, which the constructor copies one by one, then the list itself through
 * ReadRow. A new setting goes into the list if the row spells its name in the same way. Otherwise
 * it needs a member below the list and an entry in the constructor in globals.cpp, or it keeps its
 * default.
 */
#pragma once

#include "engine/config/read.h"
#include "engine/foundation/localization.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// The numbers that tune the whole game.
struct Globals {
    // Gives an object before any row is read. The fields below the list then hold 0, an empty
    // vector and false, so check the size of DungeonContinueGemCostGB before indexing it.
    Globals() = default;
    // Being explicit, it keeps a row from turning into a Globals unnoticed, for example when a row
    // is passed to a function that takes a const Globals&. That would build a whole temporary set
    // with all its vectors.
    explicit Globals(const Pb::Config::Globals& row);
    // Each type stands in parentheses before its name, which also protects a comma inside a type
    // from splitting the macro's argument. Comments between the entries do no harm, since they are
    // gone before the macro expands, but an #if inside the list would be undefined behaviour. Mind
    // the units: the names speak of seconds, minutes and hours side by side, so 30 in a field of
    // minutes is 1800 in one of seconds. The percentages are whole numbers: 25 per cent of 200 is
    // 200 * 25 / 100 = 50, while 25 / 100 first gives 0.
    ROW_FIELDS(
        // the start of play, heroes and the collection
        (std::vector<HeroDataId>) InitialHeroSelection, (std::vector<HeroDataId>) InitialCollectedHeroes, (WorldDataId) InitialWorldId,
        (int32_t) CollectedHeroLimit, (int32_t) CollectionLimitIncrease, (int32_t) PartySize, (int32_t) MaxFusionSacrifices,
        (std::vector<HeroDataId>) AllHeroIds, (std::vector<HeroDataId>) WaterMaterialIds, (std::vector<HeroDataId>) FireMaterialIds,
        (std::vector<HeroDataId>) NatureMaterialIds, (std::vector<HeroDataId>) LightMaterialIds, (std::vector<HeroDataId>) DarkMaterialIds,
        (std::vector<HeroDataId>) WaterStarterPack, (std::vector<HeroDataId>) FireStarterPack, (std::vector<HeroDataId>) NatureStarterPack,
        (std::vector<HeroDataId>) LightStarterPack, (std::vector<HeroDataId>) DarkStarterPack, (bool) RandomizeHeroAlignment,
        (std::vector<HeroDataId>) AwakenMaterialIds, (std::vector<HeroDataId>) AwakenConvertIds,
        (std::vector<HeroDataId>) AwakenReinforceIds, (std::vector<HeroDataId>) AwakenReinforceSilverIds,
        (std::vector<HeroDataId>) AwakenReinforceGoldIds, (std::vector<int32_t>) AwakenRankChances, (std::vector<int32_t>) AwakenGoldCosts,
        (std::vector<int32_t>) ThreeStarRareSummonLevelRange, (std::vector<int32_t>) FourStarRareSummonLevelRange,
        (std::vector<int32_t>) FiveStarRareSummonLevelRange, (std::vector<int32_t>) SixStarRareSummonLevelRange,
        (std::vector<int32_t>) FirstTierLevelRatio, (std::vector<int32_t>) SecondTierLevelRatio,
        // kinds of summon
        (SummonDataId) SoftSummonId, (SummonDataId) HardSummonId, (SummonDataId) MaterialSummonId, (SummonDataId) ReinforcementSummonId,
        // battles
        (int32_t) FrozenTurns, (int32_t) PoisonedTurns, (int32_t) CursedTurns, (int32_t) SuperchargeMultiplier,
        (std::vector<int32_t>) ComboMultipliers, (std::vector<int32_t>) ElementMultipliers, (int32_t) ElementCardsForAreaAttack,
        (int32_t) ReshuffleLimit, (int32_t) InitialSkillTokensPct, (int32_t) InitialSkillTokens, (int32_t) GuildBossInitialSkillTokensPct,
        (int32_t) GuildBossInitialSkillTokens, (int32_t) GuildBossReinforcementAtkBoost, (std::vector<int32_t>) DungeonContinueGemCost,
        (int32_t) DeathrattleSpawnMaxDepth, (int32_t) SummonMaxDepth, (ActorStatus) CursePreventStatuses,
        (ActorStatus) BlessingPreventStatuses,
        // secondary stats: per cent of the damage for each side, in dungeons and in PvP; then the highest values
        (int32_t) ReflectStatDamagePercentagePlayer, (int32_t) DestroyStatDamagePercentagePlayer, (int32_t) LeechStatHealPercentagePlayer,
        (int32_t) ReflectStatDamagePercentageEnemy, (int32_t) DestroyStatDamagePercentageEnemy, (int32_t) LeechStatHealPercentageEnemy,
        (int32_t) ReflectStatDamagePercentagePlayerPvp, (int32_t) DestroyStatDamagePercentagePlayerPvp,
        (int32_t) LeechStatHealPercentagePlayerPvp, (int32_t) ReflectStatDamagePercentageEnemyPvp,
        (int32_t) DestroyStatDamagePercentageEnemyPvp, (int32_t) LeechStatHealPercentageEnemyPvp, (int32_t) PiercingStatMaxValue,
        (int32_t) CriticalChanceStatMaxValue, (int32_t) CriticalDamageStatMaxValue, (int32_t) DodgeStatMaxValue,
        (int32_t) AccuracyStatMaxValue, (int32_t) ReflectStatMaxValue, (int32_t) DestroyStatMaxValue, (int32_t) LeechStatMaxValue,
        // PvP: the defenders are fought as monsters
        (int32_t) PvpSeasonEndBattleTimeLimit, (float) PvpDefendingPartyHealthMultiplier, (float) PvpAttackingPartyHealthMultiplier,
        (float) PvpDefendingPartyInitialShieldMultiplier, (float) PvpDefendingPartyStrengthMultiplier,
        (int32_t) PvpDefendingPartyShieldRegenerationPctPerTurn, (int32_t) PvpDefendingPartyTokensPerTurn,
        (int32_t) PvpAttackingPartyTokensPerTurn, (float) PvpDefendingPartySkillDamageMultiplier,
        (float) PvpAttackingPartySkillDamageMultiplier, (float) PvpDefendingPartySkillHealMultiplier,
        (float) PvpDefendingPartySkillShieldMultiplier, (float) PvpDefendingPartyLeaderSkillCounterMultiplier,
        (int32_t) PvpAttackingPartyInitialSkillTokensPct, (int32_t) PvpAttackingPartyInitialSkillTokens,
        (int32_t) PvpDefendingPartyInitialSkillTokensPct, (int32_t) PvpDefendingPartyInitialSkillTokens,
        (std::vector<int32_t>) PvpWinStreakSeasonPointBonuses, (int32_t) PvpBonusThresholdPercentage,
        (std::vector<int32_t>) PvpRefreshOpponentsGemCost, (std::vector<int32_t>) PvpRefreshOpponentsGoldCost,
        // friends and guilds
        (std::vector<std::string>) RandomFriendNames, (std::vector<HeroDataId>) DummyReinforcementHeroIds, (int32_t) FriendCooldownMinutes,
        (int32_t) FollowMaxCount, (int32_t) GuildCreationGoldCost, (int32_t) GuildFuseRequestCooldownMinutes,
        (int32_t) GuildFuseRequestDailyDonations, (int32_t) GuildFuseRequestMaxDonationHeroes, (int32_t) GuildFuseGuildPointExpRequirement,
        (int32_t) GuildFuse1StarBaseGuildPoints, (int32_t) GuildFuse2StarBaseGuildPoints, (int32_t) GuildFuse3StarBaseGuildPoints,
        (int32_t) GuildFuse4StarBaseGuildPoints, (int32_t) GuildMaxMemberCount, (int32_t) GuildSuggestionCount,
        (int32_t) GuildMaxLeaderCount, (int32_t) GuildBossHidingSeconds,
        // achievements
        (std::vector<std::string>) AchievementDailySlots, (std::vector<std::string>) AchievementWeeklySlots,
        (std::vector<std::string>) AchievementMonthlySlots, (std::vector<std::string>) AchievementPvpSlots,
        (AchievementDataId) AchievementDailyHighlight, (AchievementDataId) AchievementWeeklyHighlight,
        (AchievementDataId) AchievementMonthlyHighlight, (AchievementDataId) AchievementPvpHighlight,
        // chests, and the amounts from which a material has another star
        (std::vector<RuneSetStat>) AvailableRuneSets, (int32_t) GrandChestKeyRequirement, (ChestDataId) GrandChestDataId,
        (int32_t) FreeChestMax, (ChestDataId) FreeChestDataId, (int32_t) TimerChestMax, (std::vector<ChestDataId>) StarChestIds,
        (std::vector<int32_t>) StarChestRequirements, (std::vector<int32_t>) RuneShardRarityLimits,
        (std::vector<int32_t>) SoulShardRarityLimits, (std::vector<int32_t>) RuneEssenceRarityLimits,
        (std::vector<int32_t>) RuneSymbolRarityLimits, (std::vector<int32_t>) ChestRarityChances,
        (std::vector<int32_t>) VideoAdDungeonHeroChances,
        // energies and refills
        (int32_t) SecondsPerEnergy, (int32_t) SecondsPerGuildBossEnergy, (int32_t) SecondsPerPvpEnergy, (int32_t) SecondsPerFreeChest,
        (int32_t) EnergyRefillAmount, (int32_t) LootTicketsRefillAmount, (int32_t) EnergyRefillCap, (int32_t) LootTicketRefillCap,
        (bool) EnergyLootTicketsBundled, (int32_t) LootTicketEnergyCostPercentage, (int32_t) DungeonLootTicketCost,
        // the maze
        (bool) FeatureMazeEnabled, (int32_t) MazeUnlockRank, (int32_t) MazeStartTimeLimit, (int32_t) MazeEndBattleTimeLimit,
        (int32_t) MazeShopFreeRefreshInterval, (int32_t) MazeShopItemCount, (std::vector<int32_t>) MazeShopRefreshPrices,
        (std::vector<int32_t>) MazeResetPrices, (int32_t) MazeShopSpeechCount, (int32_t) MazeReviveRequestCooldownHours,
        // the client
        (std::vector<std::string>) InvalidStrings, (std::vector<int32_t>) ActivationNotificationHours, (std::string) IosRatingUrl,
        (std::string) AndroidRatingUrl, (std::vector<int32_t>) TinkererSpeechCounts, (std::vector<std::string>) EventCalendarImages,
        (int32_t) UtcOffset, (int32_t) LocalNotificationSpreadSeconds, (std::vector<ProductGroup>) ShopGroupOrder,
        (int32_t) OfferLinkedHeroCardsPopupCooldown, (bool) VideoAdEnabled, (std::vector<std::string>) FeatureFlags)
    int32_t DrainLifeConversionMH = 0, DrainLifeConversionHM = 0;
    // A list of its own beside DungeonContinueGemCost above, copied from the row. Nothing here
    // ties the two lengths together, so an index that is valid for one may be outside the other.
    // Members are initialized in the order of their declaration, whatever the constructor writes,
    // so keep both orders the same when adding one here.
    std::vector<int32_t> DungeonContinueGemCostGB;
    // Off until a row says otherwise. The row spells it FeaturePvpEnabled, and the PvP fields in
    // the list are written with Pvp too, so a search that minds capitals finds only one of the
    // spellings. FeatureMazeEnabled needs no such copy, because its name is the same on both
    // sides.
    bool FeaturePvPEnabled = false;
};

}
