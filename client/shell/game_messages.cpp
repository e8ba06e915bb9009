/*
 * Turns messages from the server into actions for the game. OnMessage wraps the game in a Receiver
 * and lets Network::Deliver call the overload of Receive that fits the message. A typical overload
 * copies fields into an action through Send; results of purchases go straight to the store, and a
 * shutdown goes straight to the game. Nothing is kept here between two messages. A handler may
 * throw when a needed field is missing, which costs that one message.
 */
#include "client/shell/game_messages.h"

#include "core/log.h"
#include "engine/game/game_exts.h"
#include "engine/messages/actions.h"
#include "protocol/messages.h"

namespace Qor::Client {

using namespace Engine;
using namespace Pb::Messages;

namespace {

// For ids without which an action would have no meaning. An empty one throws, and OnMessage logs
// the message and drops it, so that handlers need no checks of their own.
template<class Id>
Id Required(const Pb::Text& id) {
    return id.Get().empty() ? throw std::invalid_argument("an id is missing") : Id(id.Get());
}

template<class Record>
const Record& Required(const std::shared_ptr<Record>& record) {
    // With a throw in the other branch the expression keeps the record itself, so the reference
    // returned points into the shared record and not to a temporary. It is good only while someone
    // holds that record.
    return record ? *record : throw std::invalid_argument("a record is missing");
}

ExternalAuthService FromProtoEnum(ExternalAuthenticationService service) {
    switch (service) {
    case ExternalAuthenticationService::GooglePlay:
        return ExternalAuthService::GooglePlay;
    case ExternalAuthenticationService::GameCenter:
        return ExternalAuthService::GameCenter;
    }
    // Reached by a number that has no name in the enum. The caller still gets a service to go on
    // with, and the log keeps the number that came. The switch has no default, so a compiler can
    // warn when a new service isn't handled.
    NetworkLog.Error("Unknown external service type {0}", service);
    return ExternalAuthService::GameCenter;
}

const char* FriendsAcceptErrorKey(S2C_FriendsAcceptError::ErrorReason reason) {
    using enum S2C_FriendsAcceptError::ErrorReason;
    switch (reason) {
    case NotRequester:
        return "friends_accept_error_not_requester";
    case SelfFriendsFull:
        return "friends_accept_error_self_friends_full";
    case OutOfSync:
        return "friends_accept_error_out_of_sync";
    case RequesterFriensdFull:
        return "friends_accept_error_requester_friends_full";
    }
    // A reason that isn't named above gets this key, so the action goes out with a key in any
    // case.
    return "friends_accept_error_generic";
}

// One overload of Receive for each type of message, chosen by the compiler from the argument's
// type. The helpers in between serve messages that share their fields and differ only in the
// action they lead to.
struct Receiver {
    QorGame& game;

    // Without a fill the action goes out with its defaults. The fills in this struct capture the
    // message by reference, so they may run only until Receive returns; an action that lives
    // longer must hold its own values.
    template<class Action, class... Fill>
    void Send(Fill... fill) {
        GameExts::Send<Action>(game, fill...);
    }
    template<class Action, class Message>
    void SendChangedGuild(const Message& m) { // refused changes and those without a guild say nothing new
        // ResultCode is looked up in the message's own type, so each reply can bring its own enum
        // as long as it has a Success.
        if (m.Result == Message::ResultCode::Success && m.GuildState) Send<Action>([&](auto& a) { a.State = m.GuildState; });
    }

    // --- start and connection ---
    void Receive(const S2C_GameStartedResponse&) { Send<GameStartedResponseAction>(); }
    void Receive(const S2C_VerifyConnectionResponse& m) {
        Send<VerifyServerConnectionResponse>([&](auto& a) { a.Index = m.Index; });
    }
    void Receive(const S2C_ShutdownNotification& m) { game.ServerShutdown(m); }
    void Receive(const S2C_ExternalAuthenticated& m) {
        // This answer and the next two translate the service alike, so a service without a name
        // reaches the game as GameCenter in each of them.
        Send<ExternalAuthenticationConfirmedAction>([&](auto& a) {
            a.ExternalId = m.ExternalId;
            a.ExternalName = m.ExternalName;
            a.Service = FromProtoEnum(m.Service);
        });
    }
    void Receive(const S2C_ExternalAuthenticationFailed& m) {
        Send<ExternalAuthenticationFailedAction>([&](auto& a) {
            a.ExternalId = m.ExternalId;
            a.Service = FromProtoEnum(m.Service);
        });
    }
    void Receive(const S2C_ExternalContinueExistingGame& m) {
        Send<ExternalContinueExistingGameAction>([&](auto& a) {
            a.ExternalId = m.ExternalId;
            a.Service = FromProtoEnum(m.Service);
            a.PlayerName = m.PlayerName;
            a.PlayerRank = m.PlayerRank;
        });
    }

    // --- friends and other players ---
    void Receive(const S2C_FriendsRefreshed& m) {
        // The four lists travel in one action, so the game doesn't get new friends with old
        // invitations in between.
        Send<FriendsRefreshedAction>([&](auto& a) {
            a.Friends = m.Friends;
            a.Reinforcements = m.Reinforcements;
            a.ReceivedInvites = m.FriendReceivedInvites;
            a.SentRequests = m.FriendSentRequests;
        });
    }
    void Receive(const S2C_FriendsInviteResult& m) {
        Send<FriendsInviteResultAction>([&](auto& a) {
            a.FriendId = Required<FriendId>(m.FriendId);
            // The action carries the bare number, here and wherever a result is cast like this
            // below. A result without a name in the enum passes unchanged, so whoever reads the
            // action must expect numbers it doesn't know.
            a.Result = int32_t(m.Result);
        });
    }
    void Receive(const S2C_FriendsAcceptError& m) {
        Send<FriendsAcceptErrorAction>([&](auto& a) {
            a.FriendId = Required<FriendId>(m.FriendId);
            a.LocalizationKey = FriendsAcceptErrorKey(m.Reason);
            // A full list of one's own is the one reason that gives false, since the player can
            // make room and accept again. A reason without a name gives true.
            a.Remove = m.Reason != S2C_FriendsAcceptError::ErrorReason::SelfFriendsFull;
        });
    }
    void Receive(const S2C_FriendsRemoveError& m) {
        Send<FriendsRemoveErrorAction>([&](auto& a) {
            a.FriendId = Required<FriendId>(m.FriendId);
            // No reason is read from the message, so one key serves every failure.
            a.LocalizationKey = "friends_remove_error";
        });
    }
    void Receive(const S2C_GetPlayerInfo& m) {
        Send<PlayerInfoUpdateAction>([&](auto& a) { a.Players = m.Players; });
    }

    // --- guilds ---
    void Receive(const S2C_GuildInfoResponse& m) {
        Send<GuildInfoReceivedAction>([&](auto& a) {
            a.Result = int32_t(m.Result);
            // Passed on whatever the result is, unlike in SendChangedGuild. The reader of the
            // action has to look at Result and be ready for a missing state.
            a.State = m.GuildState;
        });
    }
    void Receive(const S2C_GuildPublicInfo& m) {
        Send<GuildPublicInfoReceivedAction>([&](auto& a) {
            a.Result = int32_t(m.Result);
            a.State = m.GuildPublicState;
        });
    }
    void Receive(const S2C_GuildStateChanged& m) {
        // There is no result to look at here, and a state that isn't set is passed on as such.
        Send<GuildStateChangedAction>([&](auto& a) { a.State = m.GuildState; });
    }
    void Receive(const S2C_GuildCreateResponse& m) {
        Send<GuildCreatedAction>([&](auto& a) {
            a.State = m.GuildState;
            a.Result = int32_t(m.Result);
        });
    }
    void Receive(const S2C_GuildUpdateResponse& m) { SendChangedGuild<GuildUpdateAction>(m); }
    void Receive(const S2C_GuildKickResponse& m) { SendChangedGuild<GuildKickAction>(m); }
    void Receive(const S2C_GuildPromoteResponse&) {} // the new state follows by itself
    // These empty overloads take the reply and send nothing, so the game doesn't learn of a
    // refusal through them.
    void Receive(const S2C_GuildDemoteResponse&) {}
    void Receive(const S2C_GuildChatResponse&) {}
    void Receive(const S2C_GuildJoinResponse& m) {
        Send<GuildJoinAction>([&](auto& a) {
            a.GuildId = m.GuildId;
            a.State = m.GuildState;
            // Sent for refusals too, so the game can tell the player why joining failed; the state
            // may then be missing.
            a.Result = int32_t(m.Result);
        });
    }
    void Receive(const S2C_GuildLeaveResponse& m) {
        Send<GuildLeaveAction>([&](auto& a) { a.GuildId = m.GuildId; });
    }
    void Receive(const S2C_GuildKickedFrom& m) {
        // The same field as for leaving, but with its own action, so the game can tell being
        // thrown out from going.
        Send<GuildKickedFromAction>([&](auto& a) { a.GuildId = m.GuildId; });
    }
    void Receive(const S2C_GuildJoinRequestResponse& m) {
        Send<GuildJoinRequestAction>([&](auto& a) {
            a.GuildId = m.GuildId;
            a.Result = int32_t(m.Result);
        });
    }
    // The helper is declared further down. That works because the bodies of member functions are
    // compiled as if the whole struct were known.
    void Receive(const S2C_GuildJoinRequestApproveResponse& m) { SendJoinRequestResult<GuildJoinRequestApproveAction>(m); }
    void Receive(const S2C_GuildJoinRequestDenyResponse& m) { SendJoinRequestResult<GuildJoinRequestDenyAction>(m); }
    template<class Action, class Message>
    void SendJoinRequestResult(const Message& m) {
        Send<Action>([&](auto& a) {
            a.GuildId = m.GuildId;
            // The message names the player whose request was answered, so the game can match the
            // reply to one of several open requests.
            a.TargetPlayerId = m.TargetPlayerId;
            a.Result = int32_t(m.Result);
        });
    }
    void Receive(const S2C_GuildSuggestions& m) {
        Send<GuildSuggestionsAction>([&](auto& a) { a.Guilds = m.SuggestedGuilds; });
    }
    void Receive(const S2C_GuildFeedInit& m) {
        Send<GuildInitFeedAction>([&](auto& a) { a.Entries = m.Entries; });
    }
    void Receive(const S2C_GuildFeedUpdate& m) {
        Send<GuildFeedUpdateAction>([&](auto& a) { a.NewEntries = m.NewEntries; });
    }
    void Receive(const S2C_GuildPresenceNotification& m) {
        Send<GuildPresenceAction>([&](auto& a) { a.MembersOnline = m.MembersOnline; });
    }
    void Receive(const S2C_GuildFuseRequestsInit& m) {
        Send<GuildFuseRequestsInitAction>([&](auto& a) { a.FuseRequests = m.Requests; });
    }
    void Receive(const S2C_GuildFuseRequestUpdate& m) {
        // An update brings a single request where the init above brings a list, so the two need
        // different actions. The revive requests of the maze are split in the same way.
        Send<GuildFuseRequestUpdateAction>([&](auto& a) { a.FuseRequest = m.Request; });
    }
    void Receive(const S2C_GuildLeaderboard& m) { SendGuilds<GuildLeaderboardUpdatedAction>(m); }
    void Receive(const S2C_PvPGuildLeaderboardResponse& m) { SendGuilds<GuildPvPLeaderboardUpdatedAction>(m); }
    // Fits any message with Guilds and OwnGuildRank. S2C_GuildBossInfo keeps its list in
    // Leaderboard, so it fills its action by itself.
    template<class Action, class Message>
    void SendGuilds(const Message& m) {
        Send<Action>([&](auto& a) {
            a.Guilds = m.Guilds;
            a.OwnGuildRank = m.OwnGuildRank;
        });
    }
    void Receive(const S2C_GuildBossUnclaimedRewards& m) {
        Send<GuildBossUnclaimedRewardsUpdatedAction>([&](auto& a) {
            a.Unclaimed = m.Unclaimed;
            a.Result = int32_t(m.Result);
        });
    }
    void Receive(const S2C_GuildBossInfo& m) {
        Send<GuildBossInfoUpdatedAction>([&](auto& a) {
            // Names change on the way: the message's own kill count, state and rank become the
            // player's kills, the public state and the guild's rank.
            a.PlayerKillCount = m.OwnKillCount;
            a.PublicGuildState = m.OwnGuildState;
            a.GuildRank = m.OwnGuildRank;
            a.Guilds = m.Leaderboard;
        });
    }

    // --- purchases and offers ---
    void Receive(const S2C_InAppValidatePurchaseResult& m) {
        using enum S2C_InAppValidatePurchaseResult::ResultCode;
        // Failed and Claimed both end the purchase as not validated. The last branch takes all
        // other values as a retry, so a new result that is final must be named before it, or the
        // store would go on trying.
        if (m.Result == Success)
            game.Store.OnPurchaseValidated(m.TransactionId);
        else if (m.Result == Failed || m.Result == Claimed)
            game.Store.OnPurchaseValidationFailed(m.TransactionId);
        else                                                                // or a result of a later server: what was paid isn't given up
            game.Store.OnPurchaseValidationRetry(m.TransactionId);
    }
    void Receive(const S2C_InAppPurchaseClaimResult& m) {
        // Anything but Success, a value without a name too, tells the store that the claim didn't
        // go through.
        game.Store.OnPurchaseClaimed(m.TransactionId, m.Result == S2C_InAppPurchaseClaimResult::ResultCode::Success);
    }
    void Receive(const S2C_ProductList& m) {
        Send<UpdateProductsAction>([&](auto& a) { a.Products = m.Products; });
    }
    void Receive(const S2C_ShopElements& m) {
        Send<ShopElementsAction>([&](auto& a) { a.ShopElements = m.Elements; });
    }
    void Receive(const S2C_HeroCardOffers& m) {
        Send<HeroCardOffersAction>([&](auto& a) { a.HeroCardOffers = m.HeroCardOffers; });
    }
    void Receive(const S2C_HighlightedRareSummons& m) {
        Send<HighlightedRareSummonsAction>([&](auto& a) { a.Summons = m.Summons; });
    }
    void Receive(const S2C_TargetGroups& m) {
        Send<TargetGroupsAction>([&](auto& a) { a.TargetGroups = m.TargetGroups; });
    }

    // --- the arena ---
    void Receive(const S2C_PvPInfo& m) {
        Send<PvPSeasonUpdatedAction>([&](auto& a) {
            a.Seasons = m.Seasons;
            a.Attacks = m.Attacks;
            a.Defences = m.Defences;
        });
    }
    void Receive(const S2C_PvPSeasonFinish& m) {
        // Carries seasons as S2C_PvPInfo does; only the type of the action tells the game that a
        // season is over.
        Send<PvPSeasonFinishAction>([&](auto& a) { a.Seasons = m.Seasons; });
    }
    void Receive(const S2C_PvPRefreshOpponents& m) {
        Send<PvPOpponentsUpdatedAction>([&](auto& a) { a.Season = m.Season; });
    }
    void Receive(const S2C_PvPAttackedNotification& m) {
        Send<PvPAttackedNotificationAction>([&](auto& a) {
            a.Season = m.Season;
            a.Result = m.Result;
        });
    }
    void Receive(const S2C_PvPBattleStartResponse& m) {
        Send<PvPBattleStartResponseAction>([&](auto& a) {
            a.Battle = m.Battle;
            a.Season = m.Season;
        });
    }
    void Receive(const S2C_PvPBattleResultResponse& m) {
        Send<PvPBattleResultResponseAction>([&](auto& a) {
            // The action's id is read out of the history, so a reply without one throws here and
            // is dropped as a whole. The next line can then rely on the record being there.
            a.BattleId = Required(m.History).BattleId;
            a.History = m.History;
            a.Season = m.Season;
        });
    }
    void Receive(const S2C_PvPLeaderboardResponse& m) {
        Send<PvPLeaderboardUpdatedAction>([&](auto& a) { a.Entries = m.Entries; });
    }
    void Receive(const S2C_PvPCheatTrophiesResponse& m) {
        Send<PvPCheatTrophiesResponseAction>([&](auto& a) { a.Season = m.Season; });
    }

    // --- the maze ---
    void Receive(const S2C_MazeSectionStats& m) {
        Send<MazeStatsUpdateAction>([&](auto& a) {
            a.Result = int32_t(m.Result);
            a.Stats = m.Stats;
        });
    }
    void Receive(const S2C_MazeLeaderboard& m) {
        Send<MazeLeaderboardUpdateAction>([&](auto& a) {
            a.Result = int32_t(m.Result);
            a.OwnRank = m.OwnRank;
            a.Leaderboard = m.Leaderboard;
        });
    }
    void Receive(const S2C_MazeReviveRequestsInit& m) {
        Send<MazeReviveRequestsInitAction>([&](auto& a) { a.Requests = m.Requests; });
    }
    void Receive(const S2C_MazeReviveRequestUpdate& m) {
        Send<MazeReviveRequestUpdateAction>([&](auto& a) { a.Request = m.Request; });
    }
    void Receive(const S2C_MazeReviveRequestResult& m) {
        Send<MazeReviveRequestResultAction>([&](auto& a) { a.Result = int32_t(m.Result); });
    }
    void Receive(const S2C_MazeGuildRewardsInit& m) {
        Send<MazeGuildRewardsInitAction>([&](auto& a) {
            a.GuildId = m.GuildId;
            a.Rewards = m.Rewards;
        });
    }
    void Receive(const S2C_MazeGuildRewardUpdate& m) {
        Send<MazeGuildRewardUpdateAction>([&](auto& a) { a.Reward = m.Reward; });
    }
    void Receive(const S2C_MazeShopBuyResponse&) { Send<MazeBuyItemResponse>(); }

    // --- heroes, runes, chests and dungeons ---
    void Receive(const S2C_SummonResponse&) { Send<SummonResponse>(); }
    void Receive(const S2C_CraftSuperiorHeroResponse&) { Send<CraftSuperiorHeroResponse>(); }
    void Receive(const S2C_CraftHeroResponse&) { Send<CraftHeroResponse>(); }
    void Receive(const S2C_CraftRandomHeroResponse& m) {
        // The reply is what tells the game which hero came out, so one without an id is dropped
        // instead of being sent on empty. The crafted rune below is treated alike.
        Send<CraftRandomHeroResponse>([&](auto& a) { a.HeroDataId = Required<HeroDataId>(m.HeroDataId); });
    }
    void Receive(const S2C_AwakenHeroSkillResponse&) { Send<AwakenHeroResponse>(); }
    void Receive(const S2C_CraftRuneResponse& m) {
        Send<CraftRuneResponse>([&](auto& a) { a.RuneId = Required<RuneId>(m.RuneId); });
    }
    void Receive(const S2C_ResetRuneBonusResponse&) { Send<ResetRuneBonusResponse>(); }
    void Receive(const S2C_ResetRuneResponse&) { Send<ResetRuneResponse>(); }
    void Receive(const S2C_TimerChestOpenResponse& m) {
        Send<OpenTimerChestResponse>([&](auto& a) {
            // Here the chest comes as a number and has to be turned into an id. The replies for
            // the free and the grand chest pass on no id, as their action types already say which
            // chest is meant.
            a.ChestId = ChestId::CreateFromInt(m.ChestId);
            a.DynamicEventPointsReward = m.DynamicEventPoints;
        });
    }
    void Receive(const S2C_FreeChestClaimResponse& m) {
        Send<OpenFreeChestResponse>([&](auto& a) { a.DynamicEventPointsReward = m.DynamicEventPoints; });
    }
    void Receive(const S2C_GrandChestClaimResponse& m) {
        Send<OpenGrandChestResponse>([&](auto& a) { a.DynamicEventPointsReward = m.DynamicEventPoints; });
    }
    void Receive(const S2C_SimulateDungeonResponse&) { Send<SimulateDungeonResponse>(); }

    // --- events, quests and what else there is to claim ---
    void Receive(const S2C_LiveopsEvents& m) {
        Send<LiveopsEventsAction>([&](auto& a) { a.Events = m.Events; });
    }
    void Receive(const S2C_ConfigEvents& m) {
        Send<ConfigEventsAction>([&](auto& a) { a.ConfigEvents = m.Events; });
    }
    void Receive(const S2C_DynamicEventInit& m) { SendDynamicEvents<DynamicEventInitAction>(m); }
    void Receive(const S2C_DynamicEventUpdate& m) { SendDynamicEvents<DynamicEventUpdateAction>(m); }
    // Init and update have the same fields, so the type of the action alone tells the game whether
    // to begin or to go on.
    template<class Action, class Message>
    void SendDynamicEvents(const Message& m) {
        Send<Action>([&](auto& a) {
            a.Events = m.Events;
            a.PlayerEventPoints = m.PlayerEventPoints;
        });
    }
    void Receive(const S2C_DynamicEventBuyItemResponse&) { Send<DynamicEventBuyItemResponse>(); }
    void Receive(const S2C_DailyQuestsInit& m) {
        // The batch index, the time of the refresh and both boost fields reach the game only
        // through this message. S2C_DailyQuestStatesUpdated brings nothing but the states.
        Send<DailyQuestsInit>([&](auto& a) {
            a.DailyQuestBatchIndex = m.DailyQuestBatchIndex;
            a.DailyQuestStates = m.DailyQuestStates;
            a.DailyQuestsLastRefreshed = m.DailyQuestsLastRefreshed;
            a.DailyBoostIndex = m.DailyBoostIndex;
            a.DailyBoostLastClaimed = m.DailyBoostLastClaimed;
        });
    }
    void Receive(const S2C_DailyQuestStatesUpdated& m) {
        Send<DailyQuestStatesUpdated>([&](auto& a) { a.DailyQuestStates = m.DailyQuestStates; });
    }
    void Receive(const S2C_DailyQuestClaimResponse& m) {
        Send<DailyQuestClaimResponse>([&](auto& a) {
            a.DailyQuestId = DailyQuestDataId(m.DailyQuestId);
            a.DynamicEventPointsReward = m.DynamicEventPoints;
        });
    }
    void Receive(const S2C_DailyBoostClaimResponse& m) {
        Send<DailyBoostClaimResponse>([&](auto& a) {
            a.DailyBoostId = DailyBoostDataId(m.DailyBoostId);
            a.DynamicEventPointsReward = m.DynamicEventPoints;
        });
    }
    void Receive(const S2C_Vouchers& m) {
        Send<VouchersUpdatedAction>([&](auto& a) { a.Vouchers = m.Vouchers; });
    }
    void Receive(const S2C_VoucherClaimResponse& m) {
        Send<VoucherClaimResponse>([&](auto& a) { a.VoucherId = m.VoucherId; });
    }
    void Receive(const S2C_GlobalInbox& m) {
        Send<GlobalInboxUpdatedAction>([&](auto& a) { a.InboxMessages = m.Inbox; });
    }
};

}

// Returns what Deliver answers, and true for a message that was dropped because of an error, so
// the caller doesn't see a difference between dropped and handled.
bool GameMessages::OnMessage(uint32_t id, std::string_view body) {
    Receiver receiver{game};
    try {
        return Network::Deliver(receiver, id, body);
    } catch (const std::exception& error) {
        // Errors thrown by the game or the store during the call end here as well, and what was
        // done before the throw isn't undone. The log names the message by its id. Anything thrown
        // that isn't a std::exception passes on to the caller.
        NetworkLog.Error("{0} is dropped: {1}", Network::S2C_MessageIdToName(id), error.what());
        return true;
    }
}

}
