/*
 * Declares the one object that holds the game's rules as public tables, with lookups for products
 * and a few derived queries. The constructor fills everything from the configuration message;
 * after that AddOffers and AddProduct are the methods that change it. Records refer to each other
 * by id, and the reader follows an id by looking it up in the table for its type. Most record
 * types are known here by name alone, so code that reads a record includes its own header too.
 */
#pragma once

#include "core/ordered_map.h"
#include "engine/config/fwd.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/ids.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

namespace Qor::Engine {

// The rules data of the whole game, built once from the configuration that the server sends at login. Tables keep the order
// of their rows. Include the header of the records that you use: hero_data.h, dungeon_data.h and so on.
class QorConfig {
public:
    explicit QorConfig(const Pb::Config::GameConfig& config);               // throws when the configuration is not sound
    // Declared here and defined in config.cpp, where the record types are complete. The
    // std::unique_ptr members rule out copying and this declaration suppresses the implicit move,
    // so a QorConfig stays where it was built and is passed by reference or pointer.
    ~QorConfig();

    // These six records are required: the constructor throws when the row for one of them is
    // missing, so they are set in every QorConfig that was built.
    std::unique_ptr<Globals> globals;
    std::unique_ptr<TutorialGlobals> tutorialGlobals;
    std::unique_ptr<HeroGlobalData> heroGlobals;
    std::unique_ptr<GuildShopData> guildShopData;
    std::unique_ptr<PvPShopData> pvpShopData;
    std::unique_ptr<RuneGlobalData> runeGlobals;

    // Holds Count copies for each row of deckdata, in the order of that table.
    std::vector<Card> cards;                                                // the whole deck
    // Single cards picked by number from deckdata, following TutorialDeck of tutorialGlobals.
    std::vector<Card> tutorialCards;                                        // in the order in which the tutorial deals them
    std::vector<PvPFortData> pvpFort;                                       // level by level
    std::vector<RecData> recDatas;
    // Sorted after the build, so the order of the rows doesn't matter here, unlike in the lists
    // above.
    std::vector<DailyQuestBatch> dailyQuestBatches;                         // by index
    OrderedMap<WorldDataId, WorldData> worlds;
    OrderedMap<AreaDataId, AreaData> areas;
    OrderedMap<DungeonId, DungeonData> dungeons;
    OrderedMap<RoomDataId, RoomData> rooms;
    OrderedMap<MazeDataId, MazeData> mazes;
    OrderedMap<MazeShopDataId, MazeShopData> mazeShopItems;
    OrderedMap<int32_t, MazeRewardData> mazeRewards;
    OrderedMap<int32_t, MazeMonsterMultiplierData> mazeMonsterMultipliers;
    OrderedMap<SectionDataId, SectionData> sections;
    OrderedMap<HeroDataId, HeroData> heroes;
    // Held by shared pointer, so other code can keep a monster's record without a copy of it.
    OrderedMap<MonsterDataId, std::shared_ptr<MonsterData>> monsters;
    OrderedMap<MonsterPoolDataId, MonsterPoolData> monsterPools;
    OrderedMap<AbilityDataId, AbilityData> abilities;
    OrderedMap<ItemDataId, ItemData> items;
    OrderedMap<SkillDataId, SkillData> skills;
    OrderedMap<Traits, TraitData> traits;
    OrderedMap<SpecialSkills, SpecialSkillData> specialSkills;
    OrderedMap<EvolveCostTrackDataId, EvolveCostTrackData> evolveTracks;
    OrderedMap<int32_t, DeckData> deckdata;
    OrderedMap<int32_t, PlayerLevelProgressionData> playerLevelProgression;
    OrderedMap<int32_t, HeroLevelProgressionData> heroLevelProgression;
    // The keys are in lower case; lower a name before looking it up.
    OrderedMap<NotificationDataId, std::shared_ptr<NotificationData>> notifications;
    OrderedMap<LocalNotificationDataId, LocalNotificationData> localNotifications;
    OrderedMap<int32_t, HeroSellTrackData> heroSellTracks;
    OrderedMap<HeroCustomSellTrackDataId, HeroCustomSellTrackData> heroCustomSellTracks;
    OrderedMap<ShopDataId, ShopData> shop;
    OrderedMap<SummonDataId, SummonData> summon;
    OrderedMap<SummonPoolDataId, SummonPoolData> summonPools;
    OrderedMap<LootChanceDataId, LootChanceData> lootChances;
    OrderedMap<RuneStat, RuneData> runes;
    OrderedMap<RuneRarity, RuneGlobalRarityData> runeRarityGlobals;
    OrderedMap<RuneQuality, RuneGlobalQualityData> runeQualityGlobals;
    OrderedMap<RuneMainBonusDataId, RuneMainBonusData> runeMainBonuses;
    OrderedMap<RuneSecondaryBonusDataId, RuneSecondaryBonusData> runeSecondaryBonuses;
    OrderedMap<RuneSetStat, RuneSetData> runeSets;
    OrderedMap<HeroAlignmentDataId, HeroAlignmentData> heroAlignmentDatas;
    OrderedMap<int32_t, PlayerDefenceData> playerDefenceDatas;
    // The key is the attack type, the source element and the target element, in that order.
    // Swapping the two elements asks for a different entry.
    OrderedMap<std::tuple<std::string, Elements, Elements>, AttackEffectiveness> effectivenessDatas;
    OrderedMap<TutorialSlideDataId, TutorialSlideData> tutorialSlideDatas;
    OrderedMap<AchievementDataId, AchievementData> achievements;
    // When a start or end date of an event can't be read, both are empty here. Guild boss events
    // are treated in the same way.
    OrderedMap<EventDataId, EventData> events;
    OrderedMap<InfoDataId, InfoData> infos;
    OrderedMap<TipDataId, TipData> tips;
    OrderedMap<ChestDataId, ChestData> chests;
    OrderedMap<ChestPoolDataId, ChestPoolData> chestPools;
    OrderedMap<GuildBossEventDataId, GuildBossEventData> guildBossEvents;
    OrderedMap<GuildBossRewardDataId, GuildBossRewardData> guildBossRewards;
    OrderedMap<PortalEventDataId, PortalEventData> portalEvents;
    OrderedMap<PortalKeyDataId, PortalKeyData> portalKeys;
    OrderedMap<PvPLeagueDataId, PvPLeagueData> pvpLeagues;
    // A season whose EndDate can't be read has it cleared.
    OrderedMap<PvPSeasonDataId, PvPSeasonData> pvpSeasons;
    OrderedMap<PvPRewardDataId, PvPRewardData> pvpRewards;
    OrderedMap<DailyRewardMonthDataId, DailyRewardMonthData> dailyRewardMonths;
    OrderedMap<int32_t, DailyRewardData> dailyRewards;
    OrderedMap<ScrollType, ScrollData> scrolls;
    OrderedMap<CraftDataId, HeroCraftData> heroCraftDatas;
    OrderedMap<HeroDataId, SuperiorHeroData> superiorHeroDatas;
    // The index into the array is the rank, 0 to 2. A rank that the configuration doesn't give is
    // a null pointer, so test before use.
    OrderedMap<AwakenSkillDataId, std::array<std::shared_ptr<const AwakenSkillData>, 3>> awakenSkillDatas;
    // Pool id to the ids of its skills, without repeats. Look an id up in awakenSkillDatas to get
    // its ranks.
    OrderedMap<std::string, std::vector<AwakenSkillDataId>> awakenSkillPools;
    OrderedMap<std::string, VideoAdData> videoAds;
    OrderedMap<DailyQuestDataId, DailyQuestData> dailyQuests;
    // Rewards of a quest by rising RewardRank; equal ranks keep the order of their rows.
    // dailyBoostRewards is ordered in the same way.
    OrderedMap<DailyQuestDataId, std::vector<DailyQuestReward>> dailyQuestRewards;
    OrderedMap<RewardDataId, RewardData> rewards;
    OrderedMap<DailyBoostDataId, DailyBoostData> dailyBoosts;
    OrderedMap<DailyBoostDataId, std::vector<DailyBoostReward>> dailyBoostRewards;
    OrderedMap<HeroCaptureLootDataId, HeroCaptureLootData> heroCaptureLootDatas;

    // --- products; offers are added as the server sends them ---
    std::vector<std::shared_ptr<ProductData>> Products;                     // in the order of their first addition
    // The way to add a product: pushing to Products directly would leave it out of the lookups.
    void AddProduct(std::shared_ptr<ProductData> product);                  // replaces one of the same id in lookups
    // Returns the offers that were added, which are shared with the tables. An offer with a known
    // id takes over the lookup of that id and a warning is logged.
    std::vector<std::shared_ptr<ProductData>> AddOffers(const std::vector<std::shared_ptr<Pb::Config::Product>>& products,
                                                        std::string_view locale);      // those that read
    // The reference is to the table's own pointer, which a later AddProduct can change. Copy the
    // pointer to hold on to a product.
    const std::shared_ptr<ProductData>& GetProduct(const ProductId& product) const { return productsById.At(product); }
    std::shared_ptr<ProductData> TryGetProduct(const ProductId& product) const;                        // null when there is none
    std::vector<std::shared_ptr<ProductData>> ProductsOrderedById() const;

    // --- queries ---
    bool HeroExists(const HeroDataId& hero) const;
    // Expects a hero of the table; use HeroExists first when the id may be unknown.
    int32_t GetMaxLevelForHero(const HeroDataId& hero) const;
    int32_t GetMaxLevelForHero(int32_t stars) const;
    // Stars outside 2 to 6 count as one star.
    int32_t GetPvpPointsForEnemyStars(int32_t stars) const;
    // Empty, with an error in the log, when the name is neither a monster nor a pool.
    std::vector<MonsterDataId> GetMonsterPoolMonsterIds(const MonsterDataId& monster) const;           // a monster, or the pool it names
    std::vector<MonsterDataId> GetMonsterPoolMonsterIds(const std::vector<MonsterDataId>& monsters) const;
private:
    void AddAwakenSkill(const Pb::Config::AwakenSkillData& row);

    // The newest product for each id. It can differ from the object in Products when an offer has
    // replaced a product.
    OrderedMap<ProductId, std::shared_ptr<ProductData>> productsById;
};

}
