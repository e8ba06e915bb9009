/*
 * Declares classes of the platform and the client by name alone, so that headers which mention
 * them by pointer or reference need not include one another. Behind such a declaration the type is
 * incomplete: code that calls its members, derives from it, creates it or lets a unique_ptr
 * destroy it needs the header that defines it. A declaration has to stand in the namespace of the
 * definition, or it names another type that is never defined.
 */
#pragma once

#include "engine/fwd.h"

#include <functional>
#include <memory>

namespace Qor::Platform {
class Animator;
class Button;
class Component;
class Content;
class Image;
class NetworkAccess;
class Object;
class PooledInstance;
class Preferences;
class Text;
class Types;
class View;
class World;
}

// Every class of the client that others name. Headers refer to them from here and include only what they hold.
namespace Qor::Client {

using Action = std::function<void()>;

// shell
class ActionBlocker;
class BackKeys;
class ClientHandler;
// ClientHandler has a member of the same name, which hides the class inside it; its code therefore
// writes Client::EventPump, and does likewise for its other helpers.
class EventPump;
class GameClient;
class Hold;
class Holds;
class LoadingBar;
class LocalNotifications;
class Notification;
class NotificationHandler;
class ScreenHandler;
class UIOverlay;
class UIScreen;
// The keyword should match the definition: the language accepts class or struct here, but some
// compilers encode it in linker names.
struct Showing;

// widgets
class ProgressBar;
class RollingNumber;
class SnapList;
class Tab;
class TabManager;
class UScrollList;

// cards, badges, effects
class EffectHandler;
class HeroElement;
class HeroFlipper;
class HeroHandler;
class HeroLayout;
class HeroPieceLayout;
class InfoButton;
class InfoClient;
class Marker;
class MarkerManager;
struct HeroLayoutCallbacks;

// controllers: members of MetaClient under the same name
class ClientBase;
class MetaClient;
class AchievementClient;
class Awakening;
class BattleLog;
class ChestInfo;
class ChestOpening;
class ChestSlots;
class ClientLinkHandler;
class DailyQuestsClient;
class DailyRewards;
class DeveloperOptions;
class Dialogs;
class DungeonClient;
class DungeonEntry;
class DungeonInfo;
class DungeonReward;
class DungeonSelector;
class DynamicEventClient;
class EventClient;
class EvolveClient;
class Fort;
class FriendsClient;
class FusionClient;
class GuildBossMenu;
class GuildBossMilestones;
class GuildCreation;
class GuildDonations;
class GuildInfo;
class GuildShop;
class HeroCodex;
class HeroCollection;
class HeroFindClient;
class HeroInfo;
class HeroRunes;
class HeroSkills;
class Inbox;
class Intro;
class ItemInventory;
class LeaderboardClient;
class Liveops;
class MainMenu;
class MazeClient;
class MazeShop;
class MenuQueue;
class Navigation;
class PartyEditor;
class PlayerBar;
class PlayerInfo;
class PortalKeyMenu;
class PvPMenu;
class PvPOpponents;
class PvPResult;
class PvPSeason;
class PvPShop;
class Reinforcements;
class RewardIconSelect;
class RewardLeaderboards;
class Rewards;
class RunePictures;
class RuneUpgrade;
class SettingsClient;
class ShopClient;
class ShopOffers;
class ShopPurchases;
class SummonClient;
class SummonTab;
class SuperiorHeroes;
class TutorialClient;
class VideoAdClient;
// The Workshop that dungeon.cpp reaches through World() is a member of the platform's world, not
// this class.
class Workshop;
class WorldMap;

// lists, filters and rows that several screens use
class AwakenSkillList;
class Filter;
class GuildFeedList;
class HeroCollectionList;
class HeroDataList;
class HeroFilter;
class HeroFindList;
class InventoryList;
class RuneElement;
class RuneFilter;
class RuneList;

// battle: members of BattleClient under the same name
class BattleClient;
class BattlePart;
class BattleScreenView;
class EventSchedule;
class AbilityMenu;
class AbilityScene;
class BattleChat;
class BattleControls;
class BattleHero;
class BattleItems;
class BattleMonster;
class BattleMusic;
class Board;
class DamagePreview;
class Deck;
// DungeonTester owns one and calls it in inline methods, so its header includes the definition.
class Dungeon;
class DungeonEvents;
class FieldRewards;
class FlyingEffect;
class GameCard;
class HeroEvents;
class HeroField;
class LootCounters;
class MonsterAttackEvents;
class MonsterDamageEvents;
class MonsterEvents;
class MonsterField;
class MonsterInfo;
class MonsterTurnEvents;
class PartyBars;
class PartyEvents;
class PauseMenu;
class PlayerTurnEvents;
class ProgressionMeter;
class RoomEvents;
class ShieldBar;
class SkillSounds;
class SpellEvents;
class StandEvents;

}
