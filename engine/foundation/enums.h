#pragma once

#include "core/enumeration.h"

#include <cstdint>

namespace Qor::Engine {

// Named in the texts of the configuration: the names bind exactly as they stand here.
ENUM(AbilityDamageType, int32_t, PctAtk, PctHealth, Absolute, PctDef, PctRec)
ENUM(AbilityHealType, int32_t, PctRec, Absolute)
ENUM(AbilityShieldType, int32_t, PctDef, Absolute)
ENUM(AchievementType, int32_t, Daily, Persistent, Weekly, Monthly, Pvp)
FLAGS(ActorStatus, uint64_t, None = 0, Enraged = 1, Shielded = 2, Frozen = 4, Stunned = 8, Poisoned = 16, Cursed = 32, Delayed = 64,
     Corrupted = 128, Burning = 256, Taunting = 512, Protected = 0x400, AtkBoosted = 0x800, DefBoosted = 0x1000, RecBoosted = 0x2000,
     AtkDecreased = 0x4000, DefDecreased = 0x8000, RecDecreased = 0x10000, Hidden = 0x20000, DivineShield = 0x40000, Healing = 0x80000,
     DodgeBoosted = 0x100000, DodgeDecreased = 0x200000, AccuracyBoosted = 0x400000, AccuracyDecreased = 0x800000,
     StunResistant = 0x1000000, FreezeResistant = 0x2000000, Immune = 0x4000000, BuffPrevented = 0x8000000, DebuffPrevented = 0x10000000,
     Suicide = 0x20000000, CriticalChanceBoosted = 0x40000000, CriticalChanceDecreased = 0x80000000, CriticalBoosted = 0x100000000,
     CriticalDecreased = 0x200000000, ReflectBoosted = 0x400000000, ReflectDecreased = 0x800000000, DestroyBoosted = 0x1000000000,
     DestroyDecreased = 0x2000000000, LeechBoosted = 0x4000000000, LeechDecreased = 0x8000000000, All = 0xFFFFFFFFFF,
     StatModsBoost = 0x5540503800, StatModsDecrease = 0xAA80A1C000, StatMods = 0xFFC0F1F800, HiddenStatuses = 0x3000000,
     StatusStates = 0x200801BC)
ENUM(AttackEffectiveness, int32_t, Neutral, Good, Bad)
ENUM(AttackType, int32_t, Melee, Spell, Ranged, Custom)
ENUM(AwakenBoostType, int32_t, Pct, Absolute)
ENUM(AwakenRank, int32_t, Bronze, Silver, Gold)
ENUM(AwakenSkillEnergyType, int32_t, None, Initial, AfterRoom)
ENUM(AwakenSkillHandCondition, int32_t, None, AllElements, NOfSame, NOrMoreCards)
ENUM(AwakenSkillRange, int32_t, Self, Party)
ENUM(BoostModifier, int32_t, None, HpLinear, HpReverseLinear, HpCentering, Stack, Stack2)
ENUM(ChestUnlockType, int32_t, Free, Timer, Key, Star, Shop, Extra)
ENUM(DialogueCharacter, int32_t, None, Small, Large, Heimdall, DwarfUnderhill)
ENUM(DialogueCharacterExpression, int32_t, Default, Grim, Happy, Worried, Joy, Sad, Nuts, Wink, EyeRoll, Hmph)
ENUM(ElementSwapPosition, int32_t, Any, Left, Right)
FLAGS(Elements, int32_t, None = 0, Fire = 1, Water = 2, Nature = 4, Light = 8, Dark = 16, Chaos = 32, All = 63)
ENUM(EventButtonLayout, int32_t, TopLeft, TopRight)
ENUM(HighlightAreaAnchor, int32_t, LeaderHero, NewHero)
ENUM(InfoPosition, int32_t, Top, Bottom, Automatic)
ENUM(ItemType, int32_t, Single, Area)
ENUM(LiveopsPopupFrequency, int32_t, Once, Never, Daily, Weekly)
FLAGS(MonsterAbilityFlags, int32_t, None = 0, ActivateAtSpawn = 1, ActivateAtDeath = 2, SkipOnStateDamage = 4, TargetRandomElement = 8,
     RemoveOnDefend = 16, RemoveOnAttack = 32, SpawnAlly = 64, Multiattack = 128, NoAttack = 256, SpawnChild = 512, FirstStrike = 0x400)
ENUM(MonsterType, int32_t, None, Normal, EarlyBoss, MidBoss, Boss, FinalBoss, TutorialBoss, GuildBoss, PvP)
ENUM(NotificationHideSetting, int32_t, None, Cancel, Confirm, Both)
ENUM(NotificationPosition, int32_t, Top, Middle, Bottom)
ENUM(NotificationType, int32_t, Timed, RequireConfirmation, YesNo, YesNoCancel, GemConfirmation, GoldConfirmation, Ok, EnergyConfirmation,
     Toggle)
ENUM(ProductGroup, int32_t, Gems = 0, Coins = 1, Bundles = 2, Tests = 3, BossEnergy = 4, PvPEnergy = 5, Offer = 6, Chests = 7,
     ShopOffer = 9, Boost = 10, ShopOfferLarge = 11, HeroCardOffer = 12)
ENUM(ProductType, int32_t, Money, Gems, Test, Offerwall)
ENUM(RelativePartySize, int32_t, None, EnemySmaller, EnemyEqual, EnemyLarger)
ENUM(RoomType, int32_t, Boss, EarlyBoss, MidBoss, FinalBoss, ChaosBoss, TutorialDungeon1, TutorialDungeon2, TutorialBoss, EventStart,
     EventBoss, GuildStart, PvPStart, MazeStart, Area01, Area02, Area03, Area04, Area05, Area06Intro, Area06Lower, Area06Upper, Area06Outro,
     Area07, Area08, Area09, Area10, Area11, Area12Intro, Area12, Area12Outro, Area13, Area14, Area15, Area16, Area17, Area18)
ENUM(RuneEssence, int32_t, Red, Blue, Green, White, Black)
ENUM(RuneQuality, int32_t, InvalidQuality, Poor, Normal, Good, Superior, Excellent, Masterwork)
ENUM(RuneRarity, int32_t, None, Common, Uncommon, Rare, Epic, Legendary, Deity)
ENUM(RuneSetStat, int32_t, All = -1, Unknown = 0, Health = 1, Attack = 2, Defence = 3, Recovery = 4, Piercing = 5, CriticalChance = 6,
     CriticalDamage = 7, Dodge = 8, Accuracy = 9, Reflect = 10, Destroy = 11, Leech = 12)
ENUM(RuneShardType, int32_t, None, Rune, Soul)
ENUM(RuneStat, int32_t, All = -1, Unknown = 0, Health = 1, Attack = 2, Defence = 3, Recovery = 4, Piercing = 5, CriticalChance = 6,
     CriticalDamage = 7, Dodge = 8, Accuracy = 9, Reflect = 10, Destroy = 11, Leech = 12)
ENUM(RuneStone, int32_t, Alchemical, Spiritual)
ENUM(RuneType, int32_t, Absolute, Percentage)
ENUM(ScreenType, int32_t, None, BattlePreparation, Battle, BattlePause, DungeonSelection, End, Info, Loss, MainMenu, Result, Start,
     PlayerCreation, Player, Victory, World, HeroCollection, HeroInfo, HeroFusion, HeroFusionResult, HeroEvolve, HeroEvolveResult, Options,
     DungeonReward, DungeonDeath, HeroSell, Shop, Summon, SummonSoft, SummonHard, HeroRune, Loading, HeroMenu, HeroSummon, SummonResult,
     Reinforcements, Intro, InitialHeroSelection, Map, Friends, Achievements, Settings, Events, MainMenuNavigation, ChestOpening, ChestInfo,
     Leaderboard, GuildInfo, Inbox, GuildBossMenu, PortalKeyMenu, HeroCodex, PvpSeason, Fort, PvpOpponents, BattleLog, PlayerInfo,
     DailyRewards, Tinkerer, RuneUpgrade, SendGuildRequest, SuperiorHeroes, Liveops, SuperiorHeroesResult, AwakenResult, Maze,
     DynamicEvents, HeroFind, DailyQuests)
ENUM(ScrollType, int32_t, Skill = 1, Royal = 2, Divine = 3, Combo = 4)
FLAGS(SpecialFlags, int32_t, None = 0, OverdrawTokens = 1)
FLAGS(SpecialSkills, int32_t, None = 0, Stun = 1, Enrage = 2, Freeze = 4, Curse = 8, DrainLife = 16, Regeneration = 32, Poison = 64,
     Corrupt = 128, Burn = 256)
ENUM(SpeechBubbleAnchor, int32_t, None, LeaderHero, PartyLeader, BattleHero2, BattleHero3, BattleHero4, BattleHero5)
ENUM(SpellCondition, int32_t, None, NoStateOnEnemy, NoStateOnEnemyParty, NoStateOnSelf, NoStateOnParty, NoBuffDebuffOnSelf,
     NoBuffDebuffOnParty, NoBuffDebuffOnEnemy, NoBuffDebuffOnEnemyParty, YesStateOnEnemy, YesStateOnEnemyParty, YesStateOnSelf,
     YesStateOnParty, YesBuffDebuffOnSelf, YesBuffDebuffOnParty, YesBuffDebuffOnEnemy, YesBuffDebuffOnEnemyParty)
FLAGS(SpellFlags, int32_t, None = 0, CriticalOnCondition = 1, StateTransfer = 2)
ENUM(SpellType, int32_t, None, OffensiveSingle, OffensiveArea, DefensiveSingle, DefensiveArea, TransferringSingle, OffDefArea, Support)
ENUM(TraitDamageBlock, int32_t, None, Heal, Immune, Double)
FLAGS(Traits, uint64_t, None = 0, Armored = 1, Divine = 2, Flying = 4, Magical = 8, Mechanical = 16, Piercing = 32, Regeneration = 64,
     Undead = 128, SpellCaster = 256, GodHunter = 512, Melee = 0x400, Ranged = 0x800, Dragon = 0x1000, Healer = 0x2000, Raccoon = 0x4000,
     JellyBody = 0x8000, AcidBody = 0x10000, ElementPolarization = 0x20000, Shadow = 0x40000, Elemental = 0x80000, LivingElement = 0x100000,
     Totem = 0x200000, AttackTotem = 0x400000, DefenceTotem = 0x800000, HealingTotem = 0x1000000, BlockingTotem = 0x2000000,
     CursingTotem = 0x4000000, ElementBlind = 0x8000000, ElementEater = 0x10000000, Immune = 0x20000000, Summon = 0x40000000,
     SpellResistance = 0x80000000, All = 0xFFFFFFFF)
ENUM(TriggerCondition, int32_t, None, DrawCard, Draw21, MeleeWithElement)
ENUM(TutorialSlideActivationType, int32_t, OKButton, NextButton, GameAction)

// Known to the program alone.
ENUM(AbilityUseState, int32_t, NotAvailable, RoomFinished, NotAllHeroesAvailable, ReadyToUse, Cursed, Frozen, Stunned, NotEnoughTokens,
     NotAllHeroesReady, CannotManipulateCardsBeforeDeal, Already21, AlreadyUsedThisTurn)
ENUM(AchievementStage, int32_t, None, InProgress, Completed, Collected)
ENUM(AwakenSacrificeType, int32_t, InvalidRarity = -2, Invalid, Normal, Convert, ReinforceSilver, ReinforceGold, Reinforce)
ENUM(AwakenStatus, int32_t, None, Locked, Empty, Awakened, Unavailable, ComingSoon)
ENUM(ChestSource, int32_t, Internal, Dungeon, PvP)
ENUM(ChestStatus, int32_t, Locked, Unlocked, Unlocking)
ENUM(ClaimRewardResult, int32_t, Fail, Success, SuccessChest)
ENUM(DailyQuestStage, int32_t, InProgress, Completed, Claimed, RequirementsNotMet)
ENUM(DailyTaskType, int32_t, Invalid, CompleteAll, EnterDungeon, EnterArena, EnterTitan, EnterMaze, EnterPortal, LevelUpHero,
     RequestGuildFuse, OpenFreeChest, OpenTimerChest, HonorSummon, SimulateDungeon, LevelUpRune)
ENUM(DungeonDifficulty, int32_t, Normal, Nightmare, Hell)
ENUM(DungeonState, int32_t, Locked, Open, Completed, CompletedWGems)
ENUM(DynamicEventType, int32_t, Normal, Shop, GemShop)
ENUM(ExternalAuthService, int32_t, GameCenter, GooglePlay)
ENUM(FriendStatus, int32_t, Invited, Inviter, Friend, Dummy, Reinforcement, Removed)
ENUM(GuildNameValid, int32_t, Empty, Invalid, Valid)
ENUM(HeroPieceType, int32_t, Hero, Random, Universal, RandomElement)
ENUM(HeroSacrificeType, int32_t, Hero, Random, Element)
ENUM(HeroSource, int32_t, Unknown, Initial, Battle, Summon, Quest, Bundle, Chest, Shop, Craft = 14, GuildBossPersonal, PvPSeason, PvPPersonal,
     DailyReward, DailyQuest, DailyBoost, Voucher, MazeShop, Tutorial, Internal)
ENUM(InboxType, int32_t, Normal, Maintenance)
ENUM(ItemUseProhibitedReason, int32_t, None, HealthFull, DecreasedRec, TokensFull, StatusNotSet, NoElementMatch, NoSkill)
ENUM(LiveopsLayout, int32_t, Event, LargeOffers, SmallOffers)
ENUM(MonsterDamageSource, int32_t, PlayerMeleeAttack, PlayerAbility, MonsterAbility, CounterAttack, Reflect, Status)
ENUM(PartyType, int32_t, Normal, Maze, PvP, GuildBoss)
ENUM(Rarity, int32_t, None, Common, Uncommon, Rare, Epic, Legendary, Deity)
ENUM(RewardType, int32_t, Nothing, Monster, Gold, Rune, Item, Chest, PvPPoints, EvolveCurrency, PremiumEvolveCurrency)
ENUM(RuneCraftType, int32_t, Low, Mid, High, All)
ENUM(RuneModificationResult, int32_t, RequirementFail, Pending, Fail, Success)
ENUM(ShopTab, int32_t, Main, Guild, Pvp, Summon)
ENUM(SummonType, int32_t, Soft, Hard)
ENUM(TutorialStage, int32_t, Finished, Intro, PlayerCreation, InitialHeroSelection, TutorialDungeon, FirstDungeon, SecondDungeon)
ENUM(VideoAdResetType, int32_t, Timer, Daily)

}
