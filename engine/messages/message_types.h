#pragma once

#include "core/dispatch.h"

// Every message of the rules, bases before the classes that derive from them. Dispatch walks these lists; naming a message
// here also declares it, so that headers can mention it.
namespace Qor::Engine {

// the player's moves in a battle
using AllBattleActions = TypeList<
    struct GiveUpDungeonAction, struct DealAction, struct ContinueAction, struct ForfeitAction, struct HitAction, struct StandAction,
    struct CheatBlackjackAction, struct CheatAceAction, struct CheatWinRoomAction, struct UseSpecialAbilityAction,
    struct UseComboAbilityAction, struct UseItemAction>;

// what happens in a battle
using AllBattleEvents = TypeList<
    struct BattleEvent, struct BattleActorEvent, struct BattleHeroEvent, struct BattleMonsterEvent, struct BattleSkillEvent,
    struct BattleInfoEvent, struct BattleSlideEvent, struct HitCardEvent, struct StandEvent, struct CardDrawnEvent,
    struct AwakenHandCondSkillActivatedEvent, struct HandChangedEvent, struct MonsterDiedEvent, struct DungeonRewardsChangeEvent,
    struct ContinueDungeonEvent, struct GuildBossContinueDungeonEvent, struct RoomFinishedEvent, struct HeroHealedBetweenRoomsEvent,
    struct PreRoomEnteredEvent, struct HeroesRevivedEvent, struct RoomTransitionEvent, struct RoomEnteredEvent,
    struct OverchargeEvent, struct PlayerTurnEvent, struct CardsDealtEvent, struct PostCardsDealtEvent, struct BattleActionEvent,
    struct PlayerActionEvent, struct OpponentTurnEvent, struct OpponentTurnUpdateActorStatusesEvent,
    struct OpponentTurnUpdateShieldsEvent, struct PostOpponentTurnEvent, struct MonsterPlayTurnEvent, struct MonsterPreTurnEvent,
    struct MonsterAttackEvent, struct PeriodicDamageEvent, struct MonsterUseAbilityDamage, struct PlayerStatusEffectsEvent,
    struct MonsterUseSpecialSkillEvent, struct MonsterUseSpecialAbilityEvent, struct SetCombinedHealthEvent, struct HeroHealedEvent,
    struct HeroResistedDeathEvent, struct MonsterResistedDeathEvent, struct HeroActivatedEvent, struct HeroDeactivatedEvent,
    struct HeroStrengthsUpdatedEventNew, struct HeroAreaAttackActivatedEvent, struct PlayerShieldChangedEvent,
    struct MonsterShieldChangedEvent, struct UseMeleeEvent, struct SpellCastEvent, struct SuperCastEvent, struct MeleeAttackEvent,
    struct TestAbilityEffectEvent, struct DeactivateEvent, struct ComboCastEvent, struct HeroStatusChangeEvent,
    struct MonsterStatusChangeEvent, struct MonsterDamagedEvent, struct MonsterHealthChangeEvent, struct MonsterHealedEvent,
    struct MonsterElementsChangedEvent, struct MonsterResistedEvent, struct ItemUsedEvent, struct ItemAppliedToHeroEvent,
    struct HeroTokensAddedEvent, struct HeroComboTokensAddedEvent, struct MonsterTokensAddedEvent,
    struct MonsterComboTokensAddedEvent, struct MonsterTurnsChangedEvent, struct MonsterAttemptAbilityOnNextAttackEvent,
    struct MonsterEnteredEvent, struct MonsterSetDamageFlagEvent, struct MonsterChildSpawnedEvent, struct MonsterSummonedEvent,
    struct MonsterSetHasSpawnedEvent, struct MonsterSetWasKilledWithStateDamageEvent, struct MonsterUseAbilitiesAtSpawnEvent,
    struct BattleHeroEnteredEvent, struct DungeonEnteredEvent, struct GuildBossDungeonEnteredEvent, struct MazeDungeonEnteredEvent>;

// what the client and the server ask of the rules
using AllActions = TypeList<
    struct ReconnectAction, struct ServerAuthenticatedAction, struct ServerReconnectedAction, struct StartAction,
    struct GameStartedResponseAction, struct VerifyServerConnectionResponse, struct CreatePlayerAction, struct CheckPlayerNameAction,
    struct SelectInitialHeroAction, struct VouchersUpdatedAction, struct VoucherClaimResponse, struct UpdateProductsAction,
    struct GlobalInboxUpdatedAction, struct LiveopsEventsAction, struct ConfigEventsAction, struct HighlightedRareSummonsAction,
    struct TargetGroupsAction, struct ShopElementsAction, struct HeroCardOffersAction, struct GuildStateChangedAction,
    struct GuildCreatedAction, struct GuildJoinAction, struct GuildLeaveAction, struct GuildUpdateAction, struct GuildKickAction,
    struct LoadGuildInfoAction, struct GuildInfoReceivedAction, struct GuildPublicInfoReceivedAction, struct GuildPresenceAction,
    struct GuildSuggestionsAction, struct GuildKickedFromAction, struct GuildInitFeedAction, struct GuildFeedUpdateAction,
    struct GuildFuseRequestsInitAction, struct GuildFuseRequestUpdateAction, struct GuildLeaderboardUpdatedAction,
    struct GuildPvPLeaderboardUpdatedAction, struct GuildJoinRequestAction, struct GuildJoinRequestApproveAction,
    struct GuildJoinRequestDenyAction, struct GuildShopAction, struct GuildShopBuyHeroAction, struct GuildShopElementSummonAction,
    struct GuildShopBuyRuneAction, struct GuildShopBuyItemAction, struct GuildBossInfoUpdatedAction,
    struct GuildBossUnclaimedRewardsUpdatedAction, struct GuildBossLeaderboardUpdatedAction, struct PlayerInfoUpdateAction,
    struct FriendsRefreshedAction, struct RemoveFriendAction, struct FriendsInviteResultAction, struct FriendsAcceptErrorAction,
    struct FriendsRemoveErrorAction, struct FollowPlayerAction, struct SimulateDungeonResponse, struct SetPartyAction,
    struct CreateNewPartyAction, struct AddReinforcementAction, struct RemoveReinforcementAction, struct FusionAction,
    struct ClearFusionAction, struct TryFusionAction, struct AwakenHeroResponse, struct ShopAction, struct ShopBuyFullEnergyAction,
    struct ShopBuyLootTicketsAction, struct ShopBuyGuildBossEnergyAction, struct ShopBuyPvPEnergyAction, struct ShopBuyChestAction,
    struct ShopBuyIncreaseHeroLimitAction, struct ShopCheckSubscriptionsAction, struct InAppPurchaseProductAction,
    struct InAppPurchaseCompleteAction, struct ShopBuyPvPOpponentsRefreshAction, struct ShopBuyDailyRewardAction,
    struct ShopBuyEventEntryAction, struct SummonAction, struct SummonResponse, struct CraftHeroResponse,
    struct CraftRandomHeroResponse, struct CraftSuperiorHeroResponse, struct InventoryAction, struct CraftRuneResponse,
    struct ResetRuneBonusResponse, struct ResetRuneResponse, struct RuneAction, struct TryEquipRuneAction,
    struct TryUnequipRuneAction, struct OpenTimerChestResponse, struct OpenFreeChestResponse, struct OpenGrandChestResponse,
    struct StartTutorialAction, struct DynamicEventAction, struct DynamicEventInitAction, struct DynamicEventUpdateAction,
    struct DynamicEventBuyItemResponse, struct RefreshEventDungeonLocksAction, struct PvPSeasonUpdatedAction,
    struct PvPSeasonFinishAction, struct PvPSeasonRewardsClaimedAction, struct PvPHistoryUpdatedAction,
    struct PvPLeaderboardUpdatedAction, struct PvPOpponentsUpdatedAction, struct PvPAttackedNotificationAction,
    struct PvPBattleStartResponseAction, struct PvPBattleResultResponseAction, struct PvPCheatTrophiesResponseAction,
    struct MazeAction, struct MazeReviveRequestsInitAction, struct MazeReviveRequestUpdateAction,
    struct MazeReviveRequestResultAction, struct MazeGuildRewardsInitAction, struct MazeGuildRewardUpdateAction,
    struct MazeLeaderboardUpdateAction, struct MazeStatsUpdateAction, struct MazeShopAction, struct MazeBuyItemResponse,
    struct DailyQuestsInit, struct DailyQuestStatesUpdated, struct DailyQuestClaimResponse, struct DailyBoostClaimResponse,
    struct ExternalAuthenticationAction, struct ExternalLocalAuthenticatedAction, struct ExternalAuthenticationConfirmedAction,
    struct ExternalAuthenticationFailedAction, struct ExternalContinueExistingGameAction, struct ExternalLogoutAction,
    struct RegisterForApplePushNotificationsAction, struct RegisterForGooglePushNotificationsAction>;

// what the rules tell the client
using AllGameEvents = TypeList<
    struct InfoEvent, struct TutorialEvent, struct GoToMainMenuEvent, struct GoToShopEvent, struct GoToDynamicEventShopEvent,
    struct GoToArenaEvent, struct GoToGuildEvent, struct GoToMapEvent, struct GoToGuildBossEvent, struct GoToMazeEvent,
    struct GoToPortalEvent, struct GoToChestEvent, struct AssetDownloadProgressEvent, struct AssetPreloadProgressEvent,
    struct GuildStateReceivedEvent, struct GuildInfoReceivedEvent, struct GuildPresenceEvent, struct SuggestGuildsEvent,
    struct GuildFeedInitEvent, struct GuildFeedUpdatedEvent, struct GuildFuseRequestsInitializedEvent,
    struct GuildFuseRequestUpdatedEvent, struct GuildJoinEvent, struct GuildKickEvent, struct GuildLeaveEvent,
    struct GuildAnotherLeaveEvent, struct GuildChatEvent, struct GuildFuseRequestEvent, struct GuildFuseDonateEvent,
    struct GuildLeaderboardUpdatedEvent, struct GuildPvPLeaderboardUpdatedEvent, struct AcceptFriendEvent,
    struct RetryConnectionEvent, struct GameStartedResponseEvent, struct AreaUnlockedEvent, struct DungeonUnlockedEvent,
    struct ShopResetRefillPriceEvent, struct ShopClaimSubscriptionEvent, struct InAppNotEnoughGemsEvent,
    struct PlayerEnergyChangedEvent, struct PlayerGuildBossEnergyChangedEvent, struct PlayerPvPEnergyChangedEvent,
    struct HeroCollectionUpdatedEvent, struct VouchersUpdatedEvent, struct ProductsUpdatedEvent, struct LiveopsEventsUpdatedEvent,
    struct ConfigEventsUpdatedEvent, struct GlobalInboxUpdatedEvent, struct SummonsUpdatedEvent, struct DynamicEventsInitEvent,
    struct DynamicEventsUpdateEvent, struct RuneTuningInProgressEvent, struct PlayerInfoReceivedEvent, struct FriendListUpdatedEvent,
    struct FriendInviteSentEvent, struct FriendRemovedEvent, struct FriendInviteDeniedEvent, struct FriendInviteDeclineCanceledEvent,
    struct UnfollowPlayerEvent, struct GuildJoinResponseEvent, struct GuildJoinRequestResponseEvent,
    struct GuildJoinRequestApproveEvent, struct GuildJoinRequestDenyEvent, struct GuildBossInfoUpdatedEvent,
    struct GuildBossUnclaimedRewardsUpdatedEvent, struct AchievementProgressionEvent, struct AchievementProgressedEvent,
    struct AchievementRefreshDailyEvent, struct AchievementRefreshWeeklyEvent, struct AchievementRefreshMonthlyEvent,
    struct AchievementRefreshPvpEvent, struct DailyQuestProgressedEvent, struct DailyRewardAvailableEvent, struct ShowModalInboxEvent,
    struct ExternalAuthenticationConfirmedEvent, struct ExternalContinueExistingGameDismissedEvent, struct PortalEventLockedEvent,
    struct PvPSeasonInfoUpdatedEvent, struct PvPRefreshOpponentsEvent, struct PvPOpponentsUpdatedEvent, struct PvPEnteringBattleEvent,
    struct PvPFailedToEnterBattleEvent, struct VideoAdRewardedEvent, struct MazeLeaderboardUpdatedEvent, struct MazeStatsUpdatedEvent,
    struct GameStateChangeEvent, struct InternalResultEvent, struct ResultEvent, struct CheckNameEvent, struct GameStartedEvent,
    struct BaseDungeonFinishedEvent, struct NormalDungeonFinishedEvent, struct ShopResultEvent, struct ShopBuyFullEnergyEvent,
    struct ShopBuyGuildBossEnergyEvent, struct ShopBuyPvPEnergyEvent, struct ShopBuyIncreaseHeroLimitEvent, struct ShopBuyChestEvent,
    struct ShopBuyDailyRewardEvent, struct ShopBuyExtraEntryEvent, struct InAppPurchaseFinishedEvent, struct ChangeNameEvent,
    struct CheckPlayerNameEvent, struct SelectInitialHeroEvent, struct SellHeroesEvent, struct AddToPartyEvent,
    struct RemoveFromPartyEvent, struct ConfirmPartyEvent, struct CreateNewPartyEvent, struct SkillUpgradeEvent, struct SummonEvent,
    struct EquipRuneEvent, struct UnequipRuneEvent, struct UpgradeRuneEvent, struct DisenchantRuneEvent, struct OpenChestEvent,
    struct OpenFreeChestEvent, struct OpenTimerChestEvent, struct OpenStarChestEvent, struct OpenGrandChestEvent,
    struct OpenShopChestEvent, struct OpenRewardChestEvent, struct UnlockChestEvent, struct UnlockTimerChestEvent,
    struct UnlockFreeChestEvent, struct FollowPlayerEvent, struct GuildBossDungeonFinishedEvent, struct AddToPvPPartyEvent,
    struct RemoveFromPvPPartyEvent, struct PvPDungeonFinishedEvent, struct MazeDungeonFinishedEvent>;

}
