/*
 * Defines the messages that bring requests and server answers into the rules. The type of an
 * action says what is asked or has happened, and its fields carry the data; there is no logic
 * beyond constructors that set a default. FIELDS lists the members as a type in parentheses
 * followed by a name. Empty bases such as ShopAction or FusionAction join related actions, so that
 * code can take a whole group by its base type. Server records are held through shared pointers,
 * so handing an action on doesn't copy the record behind them.
 */
#pragma once

#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/messages/event.h"

#include <functional>

// What the client asks of the rules, and what the server tells them. Results are numbers of the ResultCode of the server's message.
namespace Qor::Engine {

// Start, connection and sign-in.
struct ServerAuthenticatedAction : OOBAction {
    // Reply, configuration and texts come in one action, so a handler has the three at hand
    // together. They are pointers, and the type itself doesn't rule out null.
    FIELDS((std::shared_ptr<Pb::Messages::S2C_Authenticated>) AuthReply, (std::shared_ptr<Pb::Config::GameConfig>) Config,
           (std::shared_ptr<Pb::Config::L10N>) L10N)
};
struct ServerReconnectedAction : OOBAction { FIELDS((std::shared_ptr<Pb::Messages::S2C_Reconnected>) Msg) };
// Derives from GameAction directly, while the other actions here lead back to OOBAction. Code that
// picks out actions by OOBAction therefore doesn't match this one.
struct ReconnectAction : GameAction {};
struct StartAction : OOBAction {};
struct GameStartedResponseAction : OOBAction {};
struct VerifyServerConnectionResponse : OOBAction { FIELDS((int32_t) Index) };
struct StartTutorialAction : OOBAction {};
// Has no data of its own. It is the common type of the external sign-in and logout actions below,
// so a new one should derive from it to be matched along with them.
struct ExternalAuthenticationAction : OOBAction {};
struct ExternalLocalAuthenticatedAction : ExternalAuthenticationAction {
    FIELDS((std::string) ExternalId, (std::string) ExternalName, (ExternalAuthService) Service)
};
// Has the same fields as ExternalLocalAuthenticatedAction, so the type alone tells the two stages
// apart. Neither derives from the other: a handler for one doesn't get the other.
struct ExternalAuthenticationConfirmedAction : ExternalAuthenticationAction {
    FIELDS((std::string) ExternalId, (std::string) ExternalName, (ExternalAuthService) Service)
};
struct ExternalAuthenticationFailedAction : ExternalAuthenticationAction {
    FIELDS((std::string) ExternalId, (ExternalAuthService) Service)
};
struct ExternalContinueExistingGameAction : ExternalAuthenticationAction {
    FIELDS((std::string) ExternalId, (ExternalAuthService) Service, (std::string) PlayerName, (int32_t) PlayerRank)
};
struct ExternalLogoutAction : ExternalAuthenticationAction {};
// The token is a bare string that doesn't say which push service it belongs to. The type says it,
// so the two registrations must not be merged without adding a field for that.
struct RegisterForApplePushNotificationsAction : OOBAction { FIELDS((std::string) DeviceToken) };
struct RegisterForGooglePushNotificationsAction : OOBAction { FIELDS((std::string) DeviceToken) };

// The player.
struct CreatePlayerAction : OOBAction { FIELDS((std::string) Name) };
struct CheckPlayerNameAction : OOBAction { FIELDS((std::string) Name) };
// The type is written with Engine:: because the field has the same name: inside the struct the
// plain name would mean the field. Where the names differ, as with EventDataId and EventId, no
// qualifier is needed.
struct SelectInitialHeroAction : OOBAction { FIELDS((Engine::HeroDataId) HeroDataId) };
struct VouchersUpdatedAction : OOBAction { FIELDS((SharedList<Pb::Game::Voucher>) Vouchers) };
struct VoucherClaimResponse : OOBAction { FIELDS((std::string) VoucherId) };
struct GlobalInboxUpdatedAction : OOBAction { FIELDS((SharedList<Pb::Game::InboxMessage>) InboxMessages) };

// Heroes and parties.
struct SetPartyAction : OOBAction { FIELDS((int32_t) PartyIndex, (std::vector<HeroId>) Party, (HeroId) PartyFriend, (bool) Save) };
struct CreateNewPartyAction : OOBAction {};
struct AddReinforcementAction : OOBAction { FIELDS((Engine::FriendId) FriendId, (Engine::HeroId) HeroId) };
struct RemoveReinforcementAction : OOBAction {};
struct FusionAction : OOBAction {};
struct ClearFusionAction : FusionAction {
    // A ClearFusionAction made without further settings also removes the target hero. A sender who
    // wants to keep the hero has to set the field to false after construction.
    ClearFusionAction() { RemoveTargetHero = true; }
    FIELDS((bool) RemoveTargetHero)
};
// HeroId is a single hero, apart from the list of those to be consumed. Nothing here keeps the
// same id from standing in both or twice in the list, so that has to be checked where the action
// is handled.
struct TryFusionAction : FusionAction { FIELDS((Engine::HeroId) HeroId, (std::vector<Engine::HeroId>) ConsumeHeroIds) };
// Names no hero, so its handler must know from elsewhere which one was meant. The same holds for
// CraftHeroResponse and CraftSuperiorHeroResponse, while CraftRandomHeroResponse brings the
// HeroDataId with it.
struct AwakenHeroResponse : OOBAction {};
struct SummonAction : OOBAction {
    // A sender who says nothing about the amount gets one summon, not zero. For ten, Amount is set
    // to 10 after construction.
    SummonAction() { Amount = 1; }
    FIELDS((Engine::SummonType) SummonType, (bool) Free, (int32_t) Amount)
};
struct SummonResponse : OOBAction {};
struct CraftHeroResponse : OOBAction {};
struct CraftRandomHeroResponse : OOBAction { FIELDS((Engine::HeroDataId) HeroDataId) };
struct CraftSuperiorHeroResponse : OOBAction {};

// Runes and chests.
struct InventoryAction : OOBAction {};
// Carries both a single rune and a list, and the equip and unequip actions inherit the two. The
// type doesn't say which of them is filled, so sender and handler have to agree on it.
struct RuneAction : InventoryAction { FIELDS((Engine::RuneId) RuneId, (std::vector<Engine::RuneId>) RuneIds) };
struct TryEquipRuneAction : RuneAction { FIELDS((Engine::HeroId) HeroId) };
struct TryUnequipRuneAction : RuneAction {
    // Gold is required unless the sender clears this, so a forgotten field can't make the
    // unequipping free.
    TryUnequipRuneAction() { RequireGold = true; }
    FIELDS((Engine::HeroId) HeroId, (bool) RequireGold)
};
struct CraftRuneResponse : OOBAction { FIELDS((Engine::RuneId) RuneId) };
struct ResetRuneBonusResponse : OOBAction {};
struct ResetRuneResponse : OOBAction {};
// Names its chest, since a player has a list of timer chests. The free and grand chest responses
// below carry no id. All three are InventoryActions, unlike the rune responses above, which derive
// from OOBAction directly.
struct OpenTimerChestResponse : InventoryAction {
    FIELDS((Engine::ChestId) ChestId, (SharedList<Pb::Game::DynamicEventPointsReward>) DynamicEventPointsReward)
};
struct OpenFreeChestResponse : InventoryAction { FIELDS((SharedList<Pb::Game::DynamicEventPointsReward>) DynamicEventPointsReward) };
struct OpenGrandChestResponse : InventoryAction { FIELDS((SharedList<Pb::Game::DynamicEventPointsReward>) DynamicEventPointsReward) };

// Shop.
struct ShopAction : OOBAction {};
struct ShopBuyFullEnergyAction : ShopAction { FIELDS((Engine::DungeonId) DungeonId, (bool) Simulation) };
struct ShopBuyLootTicketsAction : ShopAction { FIELDS((Engine::DungeonId) DungeonId) };
struct ShopBuyGuildBossEnergyAction : ShopAction {
    FIELDS((Engine::ProductId) ProductId, (Engine::DungeonId) DungeonId, (bool) ShowFeedback)
};
struct ShopBuyPvPEnergyAction : ShopAction { FIELDS((Engine::ProductId) ProductId, (Engine::DungeonId) DungeonId, (bool) ShowFeedback) };
struct ShopBuyChestAction : ShopAction { FIELDS((Engine::ProductId) ProductId) };
// Success may be empty, and calling an empty std::function throws, so test it first. What it
// captures by reference must still exist when the purchase is through.
struct ShopBuyIncreaseHeroLimitAction : ShopAction { FIELDS((int32_t) Amount, (std::function<void()>) Success) };
struct ShopBuyPvPOpponentsRefreshAction : ShopAction { FIELDS((bool) UseGems) };
struct ShopBuyDailyRewardAction : ShopAction { FIELDS((int32_t) Day) };
struct ShopBuyEventEntryAction : ShopAction { FIELDS((EventDataId) EventId, (Engine::DungeonId) DungeonId, (bool) Simulation) };
struct ShopCheckSubscriptionsAction : ShopAction {};
struct InAppPurchaseProductAction : ShopAction { FIELDS((Engine::ProductId) ProductId) };
// Two ways to go on after a purchase: OnSuccessRoutine returns a Routine that has to be run,
// OnSuccessAction is a plain call. Either can be empty, so test before calling. If the first holds
// a coroutine lambda with captures, these live in the function object and not in the coroutine, so
// that object must be kept until the routine has ended.
struct InAppPurchaseCompleteAction : ShopAction {
    FIELDS((std::function<Routine()>) OnSuccessRoutine, (std::function<void()>) OnSuccessAction)
};
// This and the four lists after it derive from OOBAction, not from ShopAction. Code that takes
// shop actions by their base doesn't see them.
struct UpdateProductsAction : OOBAction { FIELDS((SharedList<Pb::Config::Product>) Products) };
struct ShopElementsAction : OOBAction { FIELDS((SharedList<Pb::Game::ShopElement>) ShopElements) };
struct HeroCardOffersAction : OOBAction { FIELDS((SharedList<Pb::Game::HeroCardOffer>) HeroCardOffers) };
struct HighlightedRareSummonsAction : OOBAction { FIELDS((SharedList<Pb::Game::HighlightedRareSummon>) Summons) };
struct TargetGroupsAction : OOBAction { FIELDS((SharedList<Pb::Game::TargetGroup>) TargetGroups) };

// Dungeons, events and quests.
struct SimulateDungeonResponse : OOBAction {};
struct RefreshEventDungeonLocksAction : OOBAction {};
struct LiveopsEventsAction : OOBAction { FIELDS((SharedList<Pb::Game::LiveopsEvent>) Events) };
struct ConfigEventsAction : OOBAction { FIELDS((SharedList<Pb::Game::ConfigEvent>) ConfigEvents) };
struct DynamicEventAction : OOBAction {};
struct DynamicEventInitAction : DynamicEventAction {
    FIELDS((SharedList<Pb::Game::DynamicEvent>) Events, (SharedList<Pb::Game::DynamicEventPoints>) PlayerEventPoints)
};
// Same fields as DynamicEventInitAction: whether the lists are a first filling or an update is
// told by the type alone, so don't treat the two as interchangeable.
struct DynamicEventUpdateAction : DynamicEventAction {
    FIELDS((SharedList<Pb::Game::DynamicEvent>) Events, (SharedList<Pb::Game::DynamicEventPoints>) PlayerEventPoints)
};
struct DynamicEventBuyItemResponse : DynamicEventAction {};
// Sets up the daily quests and the daily boost together, each with an index and a timestamp of its
// own. DailyQuestStatesUpdated later brings the states alone, so index and times have to be kept
// from here.
struct DailyQuestsInit : OOBAction {
    FIELDS((int32_t) DailyQuestBatchIndex, (SharedList<Pb::Game::DailyQuestState>) DailyQuestStates,
           (std::shared_ptr<Pb::Game::Timestamp>) DailyQuestsLastRefreshed, (int32_t) DailyBoostIndex,
           (std::shared_ptr<Pb::Game::Timestamp>) DailyBoostLastClaimed)
};
struct DailyQuestStatesUpdated : OOBAction { FIELDS((SharedList<Pb::Game::DailyQuestState>) DailyQuestStates) };
struct DailyQuestClaimResponse : OOBAction {
    FIELDS((DailyQuestDataId) DailyQuestId, (SharedList<Pb::Game::DynamicEventPointsReward>) DynamicEventPointsReward)
};
struct DailyBoostClaimResponse : OOBAction {
    FIELDS((DailyBoostDataId) DailyBoostId, (SharedList<Pb::Game::DynamicEventPointsReward>) DynamicEventPointsReward)
};

// The maze.
struct MazeAction : OOBAction {};
struct MazeReviveRequestsInitAction : MazeAction { FIELDS((SharedList<Pb::Game::MazeReviveRequest>) Requests) };
// Carries one request where the Init action carries a list, so it has to be worked into what is
// already known and can't replace it.
struct MazeReviveRequestUpdateAction : MazeAction { FIELDS((std::shared_ptr<Pb::Game::MazeReviveRequest>) Request) };
struct MazeReviveRequestResultAction : MazeAction { FIELDS((int32_t) Result) };
struct MazeGuildRewardsInitAction : MazeAction { FIELDS((std::string) GuildId, (SharedList<Pb::Game::MazeGuildReward>) Rewards) };
struct MazeGuildRewardUpdateAction : MazeAction { FIELDS((std::shared_ptr<Pb::Game::MazeGuildReward>) Reward) };
// OwnRank is a field of its own, so the player's rank can be given even if he isn't among the
// entries. Look at Result before using the pointer.
struct MazeLeaderboardUpdateAction : MazeAction {
    FIELDS((int32_t) Result, (int32_t) OwnRank, (std::shared_ptr<Pb::Game::MazeLeaderboard>) Leaderboard)
};
struct MazeStatsUpdateAction : MazeAction { FIELDS((int32_t) Result, (std::shared_ptr<Pb::Game::MazeStats>) Stats) };
// Stands beside MazeAction and not under it: a handler for MazeAction doesn't get
// MazeBuyItemResponse.
struct MazeShopAction : OOBAction {};
struct MazeBuyItemResponse : MazeShopAction {};

// Guilds.
struct GuildStateChangedAction : OOBAction { FIELDS((std::shared_ptr<Pb::Game::GuildState>) State) };
struct GuildCreatedAction : OOBAction { FIELDS((std::shared_ptr<Pb::Game::GuildState>) State, (int32_t) Result) };
struct GuildJoinAction : OOBAction { FIELDS((std::string) GuildId, (std::shared_ptr<Pb::Game::GuildState>) State, (int32_t) Result) };
struct GuildLeaveAction : OOBAction { FIELDS((std::string) GuildId) };
struct GuildUpdateAction : OOBAction { FIELDS((std::shared_ptr<Pb::Game::GuildState>) State) };
struct GuildKickAction : OOBAction { FIELDS((std::shared_ptr<Pb::Game::GuildState>) State) };
// Brings the guild's id and no state, in contrast to GuildKickAction, which brings a state and no
// separate id.
struct GuildKickedFromAction : OOBAction { FIELDS((std::string) GuildId) };
struct LoadGuildInfoAction : OOBAction { FIELDS((std::string) GuildId) };
struct GuildInfoReceivedAction : OOBAction { FIELDS((int32_t) Result, (std::shared_ptr<Pb::Game::GuildState>) State) };
// PublicGuildState is another type than the GuildState of the action above, so the two answers
// can't share a handler for their State.
struct GuildPublicInfoReceivedAction : OOBAction { FIELDS((int32_t) Result, (std::shared_ptr<Pb::Game::PublicGuildState>) State) };
struct GuildPresenceAction : OOBAction { FIELDS((int32_t) MembersOnline) };
struct GuildSuggestionsAction : OOBAction { FIELDS((SharedList<Pb::Game::PublicGuildState>) Guilds) };
struct GuildInitFeedAction : OOBAction { FIELDS((SharedList<Pb::Game::GuildFeedEntry>) Entries) };
struct GuildFeedUpdateAction : OOBAction { FIELDS((SharedList<Pb::Game::GuildFeedEntry>) NewEntries) };
struct GuildFuseRequestsInitAction : OOBAction { FIELDS((SharedList<Pb::Game::GuildFuseRequest>) FuseRequests) };
struct GuildFuseRequestUpdateAction : OOBAction { FIELDS((std::shared_ptr<Pb::Game::GuildFuseRequest>) FuseRequest) };
struct GuildLeaderboardUpdatedAction : OOBAction { FIELDS((SharedList<Pb::Game::PublicGuildState>) Guilds, (int32_t) OwnGuildRank) };
// Identical in its fields to GuildLeaderboardUpdatedAction. The type keeps the two boards apart,
// so their lists and ranks must be stored separately.
struct GuildPvPLeaderboardUpdatedAction : OOBAction { FIELDS((SharedList<Pb::Game::PublicGuildState>) Guilds, (int32_t) OwnGuildRank) };
struct GuildJoinRequestAction : OOBAction { FIELDS((std::string) GuildId, (int32_t) Result) };
struct GuildJoinRequestApproveAction : OOBAction { FIELDS((std::string) GuildId, (std::string) TargetPlayerId, (int32_t) Result) };
struct GuildJoinRequestDenyAction : OOBAction { FIELDS((std::string) GuildId, (std::string) TargetPlayerId, (int32_t) Result) };
struct GuildShopAction : OOBAction {};
// The guild shop actions name their goods by position, not by id. A position is good only as long
// as the list it was taken from keeps its order.
struct GuildShopBuyHeroAction : GuildShopAction { FIELDS((int32_t) HeroIndex) };
struct GuildShopElementSummonAction : GuildShopAction { FIELDS((int32_t) SummonIndex) };
struct GuildShopBuyRuneAction : GuildShopAction { FIELDS((int32_t) RuneIndex) };
struct GuildShopBuyItemAction : GuildShopAction { FIELDS((int32_t) ItemIndex) };
struct GuildBossInfoUpdatedAction : OOBAction {
    FIELDS((int32_t) PlayerKillCount, (std::shared_ptr<Pb::Game::PublicGuildState>) PublicGuildState, (int32_t) GuildRank,
           (SharedList<Pb::Game::PublicGuildState>) Guilds)
};
struct GuildBossUnclaimedRewardsUpdatedAction : OOBAction {
    FIELDS((int32_t) Result, (SharedList<Pb::Game::GuildBossEventProgress>) Unclaimed)
};
struct GuildBossLeaderboardUpdatedAction : OOBAction { FIELDS((SharedList<Pb::Game::PublicGuildState>) Guilds) };

// Other players.
struct PlayerInfoUpdateAction : OOBAction { FIELDS((SharedList<Pb::Game::PublicPlayerInfo>) Players) };
struct FollowPlayerAction : OOBAction { FIELDS((std::string) PlayerId) };
// Friends come as full records, the other three lists as plain strings. Those three have the same
// type, so mixing up their order when filling them in still compiles.
struct FriendsRefreshedAction : OOBAction {
    FIELDS((SharedList<Pb::Game::FriendState>) Friends, (std::vector<std::string>) Reinforcements,
           (std::vector<std::string>) ReceivedInvites, (std::vector<std::string>) SentRequests)
};
struct RemoveFriendAction : OOBAction { FIELDS((Engine::FriendId) FriendId) };
struct FriendsInviteResultAction : OOBAction { FIELDS((Engine::FriendId) FriendId, (int32_t) Result) };
// Gives the reason as a key for a text, where FriendsInviteResultAction gives a number. Remove is
// found here and not in FriendsRemoveErrorAction.
struct FriendsAcceptErrorAction : OOBAction { FIELDS((Engine::FriendId) FriendId, (std::string) LocalizationKey, (bool) Remove) };
struct FriendsRemoveErrorAction : OOBAction { FIELDS((Engine::FriendId) FriendId, (std::string) LocalizationKey) };
// Attacks and Defences have the same element type, so the compiler doesn't notice if they are
// swapped. PvPSeasonFinishAction brings seasons without history.
struct PvPSeasonUpdatedAction : OOBAction {
    FIELDS((SharedList<Pb::Game::PvPSeason>) Seasons, (SharedList<Pb::Game::PvPHistory>) Attacks,
           (SharedList<Pb::Game::PvPHistory>) Defences)
};
struct PvPSeasonFinishAction : OOBAction { FIELDS((SharedList<Pb::Game::PvPSeason>) Seasons) };
struct PvPSeasonRewardsClaimedAction : OOBAction { FIELDS((std::string) SeasonId) };
struct PvPHistoryUpdatedAction : OOBAction { FIELDS((SharedList<Pb::Game::PvPHistory>) Results) };
struct PvPLeaderboardUpdatedAction : OOBAction { FIELDS((SharedList<Pb::Game::PvPPlayerInfo>) Entries) };
struct PvPOpponentsUpdatedAction : OOBAction { FIELDS((std::shared_ptr<Pb::Game::PvPSeason>) Season) };
struct PvPAttackedNotificationAction : OOBAction {
    FIELDS((std::shared_ptr<Pb::Game::PvPSeason>) Season, (std::shared_ptr<Pb::Game::PvPHistory>) Result)
};
struct PvPBattleStartResponseAction : OOBAction {
    FIELDS((std::shared_ptr<Pb::Game::PvPBattle>) Battle, (std::shared_ptr<Pb::Game::PvPSeason>) Season)
};
// BattleId ties the result to its battle, as the battle itself came with
// PvPBattleStartResponseAction. Both answers also carry a Season, so the season can be brought up
// to date at the start and at the end.
struct PvPBattleResultResponseAction : OOBAction {
    FIELDS((std::string) BattleId, (std::shared_ptr<Pb::Game::PvPHistory>) History, (std::shared_ptr<Pb::Game::PvPSeason>) Season)
};
struct PvPCheatTrophiesResponseAction : OOBAction { FIELDS((std::shared_ptr<Pb::Game::PvPSeason>) Season) };

}
