#pragma once

#include "engine/messages/message_types.h"
#include "protocol/fwd.h"

// Every class of the rules by name. Headers of the rules name what they refer to from here and include only what they hold.
namespace Qor::Engine {

// the game and what it owns
class QorGame;
class Metagame;
class Player;
class QorConfig;
class BattleEngine;
class HeroCollection;
class Hero;
class Rune;
class Chest;
class Friend;
class FuseRequest;
class Party;
class BattleState;

// battle
class Room;
class PlayerTurn;
class BattleHero;
class BattleMonster;
class Hand;
class Deck;
struct Card;
class DungeonRewards;
struct Blow;

// messages: engine/messages/message_types.h has them all
struct GameAction;
struct OOBAction;
struct BattleAction;
struct GameEvent;
class EventQueue;

// rule engines
class AccountEngine;
class AchievementEngine;
class AwakenEngine;
class ConfigEventEngine;
class CraftEngine;
class DailyQuestEngine;
class DailyRewardEngine;
class DungeonEngine;
class DynamicEventEngine;
class EventEngine;
class EvolutionEngine;
class FriendEngine;
class FusionEngine;
class GuildBossEngine;
class GuildEngine;
class GuildFuseEngine;
class GuildShopEngine;
class HeroEngine;
class HeroSearchEngine;
class InventoryEngine;
class LiveopsEventEngine;
class MazeEngine;
class MazeShopEngine;
class OfferEngine;
class PartyEngine;
class PvPEngine;
class PvPShopEngine;
class RewardEngine;
class RuneEngine;
class ShopEngine;
class SimulationEngine;
class SummonEngine;
class VideoAdEngine;
class VoucherEngine;

// configuration records
struct AbilityData;
struct AchievementData;
struct AreaData;
struct AwakenSkillData;
struct ChestData;
struct ChestPoolData;
struct ConfigEventData;
struct DailyBoostData;
struct DailyBoostReward;
struct DailyQuestBatch;
struct DailyQuestData;
struct DailyQuestReward;
struct DailyRewardData;
struct DailyRewardMonthData;
struct DeckData;
struct DungeonData;
struct DynamicEventData;
struct DynamicEventQuestData;
struct DynamicEventShopItemData;
struct EventData;
struct EvolveCostTrackData;
struct Globals;
struct GuildBossEventData;
struct GuildBossRewardData;
struct GuildShopData;
struct HeroAlignmentData;
struct HeroCaptureLootData;
struct HeroCardOfferData;
struct HeroCraftData;
struct HeroCustomSellTrackData;
struct HeroData;
struct HeroGlobalData;
struct HeroLevelProgressionData;
struct HeroPieceRewardData;
struct HeroSacrificeData;
struct HeroSellTrackData;
struct HighlightedSummonData;
struct InboxMessageData;
struct InfoData;
struct ItemData;
struct LiveopsEventData;
struct LocalNotificationData;
struct LootChanceData;
struct LTVTier;
struct MazeData;
struct MazeMonsterMultiplierData;
struct MazeRewardData;
struct MazeShopData;
struct MonsterData;
struct MonsterPoolData;
struct NotificationData;
struct OverrideMonsterData;
struct PlayerDefenceData;
struct PlayerLevelProgressionData;
struct PortalEventData;
struct PortalKeyData;
struct ProductData;
struct PvPFortData;
struct PvPLeagueData;
struct PvPRewardData;
struct PvPSeasonData;
struct PvPShopData;
struct RecData;
struct RewardData;
struct RewardItemData;
struct RoomData;
struct RuneData;
struct RuneGlobalData;
struct RuneGlobalQualityData;
struct RuneGlobalRarityData;
struct RuneMainBonusData;
struct RuneSecondaryBonusData;
struct RuneSetData;
struct ScrollData;
struct SectionData;
struct ShopData;
struct ShopElementData;
struct SkillData;
struct SpecialSkillData;
struct SummonData;
struct SummonPoolData;
struct SuperiorHeroData;
struct TargetGroupData;
struct TipData;
struct TraitData;
struct TutorialGlobals;
struct TutorialSlideData;
struct VideoAdData;
struct WorldData;

// what rules answer
struct Dungeon;
struct HeroFuseData;

// platform services
struct IInAppProduct;
struct IClock;

}
