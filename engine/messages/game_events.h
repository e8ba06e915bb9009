/*
 * Plain data records for what the client must learn outside battles: dialogs and ways to screens,
 * outcomes of requests, and news about the player, heroes, chests, the shop, guilds and other
 * players. The rules fill them and post them to an EventQueue; many have no fields, and then the
 * class is the whole message. Outcomes mostly derive from ResultEvent and share its success flag
 * and reason. A few override Priority, which puts them ahead of the rest while the game starts.
 * FIELDS makes members visible to Visit and so to the log text.
 */
#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/game/metrics.h"
#include "engine/messages/event.h"

#include <functional>
#include <optional>

// What the rules tell the client outside battles. Results are numbers of the ResultCode of the server message that brought them.
namespace Qor::Engine {

// Dialogs, tutorial slides and ways to other screens.
struct InfoEvent : GameEvent {
    // Dialogs can be cancelled unless the poster says otherwise. BattleInfoEvent sets the same
    // default but is an unrelated class, so a change here does not reach it.
    InfoEvent() { AllowCancel = true; }
    // HeroId and HeroIds are separate fields, and filling one leaves the other as it was. Calls
    // may run long after posting, so what they capture must live until then.
    FIELDS((NotificationDataId) NotificationId, (std::vector<Value>) DescriptionVariables, (NamedTexts) AdditionalDescriptions,
           (std::string) Title, (std::string) Text, (std::vector<std::function<void()>>) Calls, (Engine::HeroId) HeroId,
           (std::vector<RuneId>) RuneIds, (std::vector<Engine::HeroId>) HeroIds, (bool) AllowCancel,
           (std::shared_ptr<const IInAppProduct>) InAppProduct)
};
struct TutorialEvent : GameEvent {
    FIELDS((TutorialSlideDataId) TutorialId, (std::vector<std::function<void()>>) EnableCallbacks,
           (std::vector<std::function<void()>>) DisableCallbacks)
};
struct GoToMainMenuEvent : GameEvent {
    // The same starting number as TabIndex in OpenChestEvent. Each class sets its own, so keep
    // them in step if the tabs are reordered.
    GoToMainMenuEvent() { TabIndex = 2; }
    FIELDS((int32_t) TabIndex)
};
struct GoToShopEvent : GameEvent { FIELDS((std::string) TargetGroup, (Engine::ShopTab) ShopTab) };
// This EventId hides the one of GameEvent. Through a GameEvent pointer you reach the id of the
// message, through this class the one given here; the log shows both.
struct GoToDynamicEventShopEvent : GameEvent { FIELDS((std::string) EventId) };
struct GoToArenaEvent : GameEvent {};
struct GoToGuildEvent : GameEvent {};
struct GoToMapEvent : GameEvent { FIELDS((bool) OpenNextDungeon) };
struct GoToGuildBossEvent : GameEvent {};
struct GoToMazeEvent : GameEvent {};
struct GoToPortalEvent : GameEvent {};
struct GoToChestEvent : GameEvent {};
struct ShowModalInboxEvent : GameEvent {};

// What a request has led to; a failed one says why.
struct GameStateChangeEvent : GameEvent {};
// No constructor sets Success, so the poster must do so for good and bad outcomes alike. Derived
// events add what the request was about.
struct ResultEvent : GameStateChangeEvent { FIELDS((bool) Success, (std::string) Reason, (std::string) ReasonId) };
// Has the fields of ResultEvent but is not derived from it, nor from GameStateChangeEvent.
// Handlers that cast to either of them do not get these events.
struct InternalResultEvent : GameEvent { FIELDS((bool) Success, (std::string) Reason, (std::string) ReasonId) };

// Start, connection and sign-in. Progress goes from 0 to 1.
struct AssetDownloadProgressEvent : GameEvent { FIELDS((float) Progress) };
struct AssetPreloadProgressEvent : GameEvent { FIELDS((float) Progress) };
struct GameStartedEvent : GameStateChangeEvent {
    FIELDS((Engine::PlayerId) PlayerId, (Engine::TutorialStage) TutorialStage, (std::string) PlayerName)
};
struct GameStartedResponseEvent : GameEvent {};
struct RetryConnectionEvent : GameEvent {};
struct ExternalAuthenticationConfirmedEvent : GameEvent { FIELDS((std::string) ExternalName) };
struct ExternalContinueExistingGameDismissedEvent : GameEvent {};

// The player.
struct CheckNameEvent : GameStateChangeEvent { FIELDS((std::string) Name, (bool) IsValid, (bool) IsEmpty, (std::string) Reason) };
// Adds nothing but its type, by which a listener can tell it from other name checks. Its log text
// still shows the fields of CheckNameEvent.
struct CheckPlayerNameEvent : CheckNameEvent {};
struct ChangeNameEvent : ResultEvent {};
struct SelectInitialHeroEvent : ResultEvent { FIELDS((Engine::HeroId) HeroId) };
// NewEnergy is the result and EnergyGiven the step: 7 energy and 3 more give 10 and 3. The two
// events below have the same fields but no base in common with this one beyond GameEvent, so each
// needs its own handler.
struct PlayerEnergyChangedEvent : GameEvent { FIELDS((int32_t) NewEnergy, (int32_t) EnergyGiven) };
struct PlayerGuildBossEnergyChangedEvent : GameEvent { FIELDS((int32_t) NewEnergy, (int32_t) EnergyGiven) };
struct PlayerPvPEnergyChangedEvent : GameEvent { FIELDS((int32_t) NewEnergy, (int32_t) EnergyGiven) };
struct VouchersUpdatedEvent : GameEvent {
    // While the game starts, the events with a priority come in the order 3000, 2000, 1999, 1998,
    // 1997, so vouchers are the last of them, still ahead of those with the default 0.
    int32_t Priority() const override { return 1997; }
    FIELDS((SharedList<Pb::Game::Voucher>) Vouchers)
};
struct GlobalInboxUpdatedEvent : GameEvent { FIELDS((SharedList<Pb::Game::InboxMessage>) GlobalInbox) };

// Heroes and parties.
struct HeroCollectionUpdatedEvent : GameEvent { FIELDS((std::vector<HeroId>) NewCollection) };
struct SellHeroesEvent : ResultEvent {};
struct SkillUpgradeEvent : ResultEvent { FIELDS((Engine::HeroId) HeroId) };
// HeroId and HeroIds are independent. A reader has to look at both to cover a single summon and a
// multiple one.
struct SummonEvent : ResultEvent { FIELDS((Engine::HeroId) HeroId, (std::vector<Engine::HeroId>) HeroIds) };
// Derives from InternalResultEvent, like the other party edits, whereas ConfirmPartyEvent is a
// ResultEvent. A handler of ResultEvent therefore hears of the confirmation but not of the single
// edits.
struct AddToPartyEvent : InternalResultEvent { FIELDS((Engine::HeroId) HeroId, (int32_t) Index, (Engine::PartyType) PartyType) };
struct RemoveFromPartyEvent : InternalResultEvent { FIELDS((Engine::HeroId) HeroId, (int32_t) Index, (Engine::PartyType) PartyType) };
struct CreateNewPartyEvent : InternalResultEvent { FIELDS((int32_t) Index, (Engine::PartyType) PartyType) };
struct ConfirmPartyEvent : ResultEvent {
    // The lists and the index belong together: SelectedPartyIndex means nothing without PartyType.
    // The two state strings are declared outside FIELDS to keep them from Visit, so moving them in
    // would put them into each log line.
    FIELDS((SharedList<Pb::Game::PartyState>) Parties, (int32_t) SelectedPartyIndex, (Engine::PartyType) PartyType)
    std::string StateBefore, StateAfter;                                    // the player's record, too long for a log
};
// Has no PartyType, unlike AddToPartyEvent, because the class itself tells which party is meant.
struct AddToPvPPartyEvent : InternalResultEvent { FIELDS((Engine::HeroId) HeroId, (int32_t) Index) };
struct RemoveFromPvPPartyEvent : InternalResultEvent { FIELDS((Engine::HeroId) HeroId, (int32_t) Index) };

// Runes.
struct RuneTuningInProgressEvent : GameEvent {
    // The highest priority in use here, so that this comes before the other news at the start,
    // daily reward included.
    int32_t Priority() const override { return 3000; }
    FIELDS((std::vector<RuneId>) RuneIds)
};
struct EquipRuneEvent : ResultEvent { FIELDS((Engine::RuneId) RuneId, (bool) RuneSetActivated) };
struct UnequipRuneEvent : ResultEvent { FIELDS((Engine::RuneId) RuneId, (int32_t) Slot, (bool) Replace) };
struct UpgradeRuneEvent : ResultEvent {
    // IncreasedSecondaryIndices holds positions, not amounts. They are meaningful only against the
    // list of bonuses they were taken from.
    FIELDS((Engine::RuneId) RuneId, (bool) GotNewSecondaryBonus, (std::vector<int32_t>) IncreasedSecondaryIndices)
};
struct DisenchantRuneEvent : ResultEvent {
    // The maps keep one count for each kind of symbol and essence, while the two shard counts are
    // plain totals.
    FIELDS((bool) Multi, (int32_t) RuneShardCount, (int32_t) SoulShardCount, (OrderedMap<RuneSetStat, int32_t>) SymbolCounts,
           (OrderedMap<RuneEssence, int32_t>) EssenceCounts)
};

// Chests.
struct UnlockChestEvent : GameStateChangeEvent { FIELDS((Engine::ChestId) ChestId) };
struct UnlockTimerChestEvent : UnlockChestEvent {};
struct UnlockFreeChestEvent : UnlockChestEvent {};
struct OpenChestEvent : ResultEvent {
    // Sets two fields in one statement by means of the comma. The constructor also runs for the
    // derived chest events, so they start with the same way back unless the poster changes it.
    OpenChestEvent() { BackScreen = ScreenType::MainMenuNavigation, TabIndex = 2; }
    // ChestId is the chest this event is about; UnlockingChestIds is a separate list.
    FIELDS((Engine::ChestId) ChestId, (std::vector<Engine::ChestId>) UnlockingChestIds, (ScreenType) BackScreen, (int32_t) TabIndex,
           (SharedList<Pb::Game::DynamicEventPointsReward>) DynamicEventPointsReward, (bool) AdBoostAvailable)
};
// This and the next five add no fields: the class alone tells which kind of chest was opened. Code
// that treats them alike can cast to OpenChestEvent, but a std::type_index comparison needs the
// exact class.
struct OpenFreeChestEvent : OpenChestEvent {};
struct OpenTimerChestEvent : OpenChestEvent {};
struct OpenStarChestEvent : OpenChestEvent {};
struct OpenGrandChestEvent : OpenChestEvent {};
struct OpenShopChestEvent : OpenChestEvent {};
struct OpenRewardChestEvent : OpenChestEvent {};
struct VideoAdRewardedEvent : GameEvent {
    // One event serves several outcomes, each with fields of its own. BoostedChestRewards is null
    // unless set and must be tested before use.
    FIELDS((int32_t) GemsRewarded, (ChestId) SpeedUpChestId, (ChestId) BoostedChestId, (std::shared_ptr<const Chest>) BoostedChestRewards,
           (DungeonId) BoostedDungeonId, (HeroId) BoostedDungeonReward)
};

// The map and the end of every run.
struct AreaUnlockedEvent : GameEvent { FIELDS((AreaDataId) AreaId) };
struct DungeonUnlockedEvent : GameEvent { FIELDS((Engine::DungeonId) DungeonId) };
struct BaseDungeonFinishedEvent : GameEvent {
    // The tab starts at -1, which is no position in a list that counts from zero, so test it
    // before using it as an index. ExitScreen has the same default as in GiveUpDungeonAction.
    BaseDungeonFinishedEvent() { ExitScreen = ScreenType::MainMenuNavigation, ExitScreenTab = -1; }
    // The common part of what each kind of run reports. The derived classes below add their own
    // details, so code that needs only the outcome or the rewards can work with this base.
    FIELDS((Engine::DungeonId) DungeonId, (bool) Won, (bool) GiveUp, (bool) Restart, (int32_t) ContinuesUsed, (bool) IsTutorial,
           (Engine::TutorialStage) TutorialStage, (std::shared_ptr<Engine::DungeonRewards>) DungeonRewards,
           (TutorialSlideDataId) WinSlideId, (TutorialSlideDataId) DeathSlideId, (bool) WaitForFriendInvite, (ScreenType) ExitScreen,
           (int32_t) ExitScreenTab, (ChestId) RewardChest, (std::string) ChestGraphicId, (std::string) ChestIconId, (int32_t) BattleId,
           (bool) Simulation, (bool) AdBoostAvailable)
};
struct NormalDungeonFinishedEvent : BaseDungeonFinishedEvent {};
struct GuildBossDungeonFinishedEvent : BaseDungeonFinishedEvent {
    FIELDS((GuildBossEventDataId) GuildBossEventId, (int32_t) GuildBossHpLeft, (int32_t) GuildBossHpMax)
};
struct PvPDungeonFinishedEvent : BaseDungeonFinishedEvent {
    // PvPLeagueData is a plain pointer: the event neither owns the record nor keeps it alive, so
    // the record must outlive the event. It can be null.
    FIELDS((std::string) PvPBattleId, (const Engine::PvPLeagueData*) PvPLeagueData)
};
struct MazeDungeonFinishedEvent : BaseDungeonFinishedEvent {
    // SectionRewards needs the Engine:: prefix because the base has a field called DungeonRewards,
    // which hides the type here as well. The two hold separate rewards, so handling one does not
    // cover the other.
    FIELDS((MazeDataId) MazeId, (SharedList<Pb::Game::MazeMonsterState>) BossStates, (int32_t) PartyIndex, (int32_t) PartyHealth,
           (int32_t) PartyMaxHealth, (std::vector<HeroId>) PartyHeroes, (bool) ReceivedSectionRewards,
           (std::shared_ptr<Engine::DungeonRewards>) SectionRewards, (std::shared_ptr<const RewardData>) GuildRewards)
};

// Shop.
struct ShopResultEvent : ResultEvent {};
struct ShopBuyFullEnergyEvent : ShopResultEvent { FIELDS((Engine::DungeonId) DungeonId, (bool) Simulation) };
struct ShopBuyGuildBossEnergyEvent : ShopResultEvent {
    // TotalEnergy is the result and EnergyBought the step. ShowFeedback has no default in a
    // constructor, so the poster decides.
    FIELDS((Engine::ProductId) ProductId, (Engine::DungeonId) DungeonId, (int32_t) TotalEnergy, (int32_t) EnergyBought, (bool) ShowFeedback)
};
struct ShopBuyPvPEnergyEvent : ShopResultEvent {
    // Field for field the same as the guild boss version, but without a shared base for these
    // fields. A field added to one has to be added to the other by hand.
    FIELDS((Engine::ProductId) ProductId, (Engine::DungeonId) DungeonId, (int32_t) TotalEnergy, (int32_t) EnergyBought, (bool) ShowFeedback)
};
struct ShopBuyIncreaseHeroLimitEvent : ShopResultEvent {};
struct ShopBuyChestEvent : ShopResultEvent { FIELDS((Engine::ProductId) ProductId) };
struct ShopBuyDailyRewardEvent : ShopResultEvent { FIELDS((int32_t) Day) };
struct ShopBuyExtraEntryEvent : ShopResultEvent { FIELDS((Engine::DungeonId) DungeonId, (bool) Simulation) };
struct ShopResetRefillPriceEvent : GameEvent {};
struct ShopClaimSubscriptionEvent : GameEvent {
    // The effect is shown unless the poster clears the flag.
    ShopClaimSubscriptionEvent() { ShowFx = true; }
    FIELDS((bool) ShowFx)
};
struct InAppPurchaseFinishedEvent : ResultEvent {
    // Two ways to go on after a purchase: one function returns a Routine, the other returns
    // nothing. Calling an empty std::function throws, so test each of them before the call.
    FIELDS((std::function<Routine()>) OnSuccessRoutine, (std::function<void()>) OnSuccessAction,
           (std::shared_ptr<const Engine::ProductData>) ProductData, (int32_t) Gems)
};
struct InAppNotEnoughGemsEvent : GameEvent {};
struct ProductsUpdatedEvent : GameEvent {};
struct SummonsUpdatedEvent : GameEvent {};

// Achievements, quests and events.
struct AchievementProgressionEvent : GameEvent {
    // TrackingInstanceId is optional, so having none differs from the number 0; in a log the
    // former shows as empty text. Increase is a step, not the progress reached.
    FIELDS((Engine::AchievementDataId) AchievementDataId, (int32_t) Increase, (TrackingSource) Source, (std::string) Action,
           (std::optional<int32_t>) TrackingInstanceId)
};
// Easily mixed up with AchievementProgressionEvent: that one carries an increase and its source,
// this one names the achievement and whether it is complete.
struct AchievementProgressedEvent : GameEvent { FIELDS((Engine::AchievementDataId) AchievementDataId, (bool) Completed) };
struct AchievementRefreshDailyEvent : GameEvent { FIELDS((bool) NewDailyAchievementAvailable) };
struct AchievementRefreshWeeklyEvent : GameEvent { FIELDS((bool) NewWeeklyAchievementAvailable) };
struct AchievementRefreshMonthlyEvent : GameEvent { FIELDS((bool) NewMonthlyAchievementAvailable) };
struct AchievementRefreshPvpEvent : GameEvent { FIELDS((bool) NewPvpAchievementAvailable) };
struct DailyQuestProgressedEvent : GameEvent { FIELDS((DailyQuestDataId) DailyQuestId, (bool) Completed) };
// Comes after RuneTuningInProgressEvent with 3000 and just before PvPSeasonInfoUpdatedEvent with
// 1999.
struct DailyRewardAvailableEvent : GameEvent { int32_t Priority() const override { return 2000; } };
struct LiveopsEventsUpdatedEvent : GameEvent {};
struct ConfigEventsUpdatedEvent : GameEvent {};
struct DynamicEventsInitEvent : GameEvent {};
struct DynamicEventsUpdateEvent : GameEvent {};
struct PortalEventLockedEvent : GameEvent { FIELDS((Engine::PortalEventDataId) PortalEventDataId) };
struct MazeLeaderboardUpdatedEvent : GameEvent {};
struct MazeStatsUpdatedEvent : GameEvent {};

// Guilds.
struct GuildStateReceivedEvent : GameEvent {};
struct GuildInfoReceivedEvent : GameEvent { FIELDS((std::string) GuildId) };
struct GuildPresenceEvent : GameEvent { FIELDS((int32_t) MembersOnline) };
struct SuggestGuildsEvent : GameEvent {};
struct GuildFeedInitEvent : GameEvent { FIELDS((SharedList<Pb::Game::GuildFeedEntry>) Entries) };
// Carries NewEntries, whereas GuildFeedInitEvent carries Entries, so the two need different
// treatment in a listener that keeps the feed.
struct GuildFeedUpdatedEvent : GameEvent { FIELDS((SharedList<Pb::Game::GuildFeedEntry>) NewEntries) };
struct GuildFuseRequestsInitializedEvent : GameEvent { FIELDS((SharedList<FuseRequest>) FuseRequests) };
struct GuildFuseRequestUpdatedEvent : GameEvent { FIELDS((std::shared_ptr<Engine::FuseRequest>) FuseRequest) };
struct GuildFuseRequestEvent : GameEvent {};
struct GuildFuseDonateEvent : GameEvent { FIELDS((PlayerId) RequesterId, (int32_t) Gold, (int32_t) GuildPoints) };
struct GuildChatEvent : GameEvent {};
struct GuildJoinEvent : GameEvent {};
struct GuildKickEvent : GameEvent {};
struct GuildLeaveEvent : GameEvent {};
struct GuildAnotherLeaveEvent : GameEvent { FIELDS((Engine::PlayerId) PlayerId) };
struct GuildLeaderboardUpdatedEvent : GameEvent {};
struct GuildPvPLeaderboardUpdatedEvent : GameEvent {};
// Success is told by the number in Result, not by a flag as in ResultEvent. The three events below
// have the same two fields but share no base beyond GameEvent.
struct GuildJoinResponseEvent : GameEvent { FIELDS((std::string) GuildId, (int32_t) Result) };
struct GuildJoinRequestResponseEvent : GameEvent { FIELDS((std::string) GuildId, (int32_t) Result) };
struct GuildJoinRequestApproveEvent : GameEvent { FIELDS((std::string) GuildId, (int32_t) Result) };
struct GuildJoinRequestDenyEvent : GameEvent { FIELDS((std::string) GuildId, (int32_t) Result) };
struct GuildBossInfoUpdatedEvent : GameEvent {};
struct GuildBossUnclaimedRewardsUpdatedEvent : GameEvent {
    // One step behind the season info and one ahead of the vouchers; the numbers are adjacent, so
    // a new event between two of them would need renumbering.
    int32_t Priority() const override { return 1998; }
    // EventId has another type than the string in GameEvent and hides it: code that wants the id
    // of the message has to go through the base. Chests holds whole events as data, each with its
    // own chest and way back.
    FIELDS((SharedList<Pb::Game::GuildBossEventProgress>) UnclaimedGuildRewards, (GuildBossEventDataId) EventId,
           (std::vector<int32_t>) Milestones, (SharedList<OpenRewardChestEvent>) Chests)       // of that event; chests of both
};

// Other players.
struct PlayerInfoReceivedEvent : GameEvent {};
struct FriendListUpdatedEvent : GameEvent {};
struct FriendInviteSentEvent : GameEvent {};
struct AcceptFriendEvent : GameEvent {};
struct FriendRemovedEvent : GameEvent { FIELDS((Engine::FriendId) FriendId) };
struct FriendInviteDeniedEvent : GameEvent { FIELDS((Engine::FriendId) FriendId) };
struct FriendInviteDeclineCanceledEvent : GameEvent {};
// Following reports success or failure, while UnfollowPlayerEvent is a plain GameEvent and carries
// just the player.
struct FollowPlayerEvent : ResultEvent { FIELDS((Engine::PlayerId) PlayerId) };
struct UnfollowPlayerEvent : GameEvent { FIELDS((Engine::PlayerId) PlayerId) };
// The lowest number that still comes before the guild boss rewards at 1998.
struct PvPSeasonInfoUpdatedEvent : GameEvent { int32_t Priority() const override { return 1999; } };
struct PvPRefreshOpponentsEvent : GameEvent {};
struct PvPOpponentsUpdatedEvent : GameEvent {};
struct PvPEnteringBattleEvent : GameEvent {};
struct PvPFailedToEnterBattleEvent : GameEvent {};

}
