#pragma once

#include "engine/config/fwd.h"
#include "engine/messages/message_types.h"

// Every class of the rules by name. Headers of the rules name what they refer to from here and include only what they hold.
namespace Qor::Engine {

// the game and what it owns
class QorGame;
class Metagame;
class Player;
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

// what rules answer
struct Dungeon;
struct HeroFuseData;

// platform services
struct IInAppProduct;
struct IClock;

}
