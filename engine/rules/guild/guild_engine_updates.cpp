/*
 * Takes in what the server tells about guilds and passes it on as events. The handlers are
 * routines that store the news before they yield, so whoever gets the event and asks the engine
 * finds the new state. Records of the own guild go through SetGuildState, those of others into the
 * caches with a fresh term. Answers to the player's requests also settle what was pending, and
 * tell him of those refusals that have a text.
 */
#include "core/log.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- the own guild ---

Routine GuildEngine::GuildStateUpdated(const GuildStateChangedAction& action) {
    SetGuildState(action.State);
    co_yield std::make_shared<GuildStateReceivedEvent>();
}

Routine GuildEngine::GuildCreated(const GuildCreatedAction& action) {
    using enum Pb::Messages::S2C_GuildCreateResponse::ResultCode;
    if (action.Result != int32_t(Success)) Refuse("Guild.Join.AlreadyMember");
    // On failure askedForGuildAt stays set, so GuildCreate goes on returning false, and after 20
    // seconds IsGuildOverdue reports it.
    if (action.Result != int32_t(Success) || !action.State) co_return;      // he has one that isn't known here, and founds no other
    SetGuildState(action.State);
    // Has to follow SetGuildState, because TrackGuild reads id and member count from the record.
    TrackGuild("create_guild", "");
    co_yield std::make_shared<GuildStateReceivedEvent>();
}

Routine GuildEngine::GuildUpdated(const GuildUpdateAction& action) {
    SetGuildState(action.State);
    // Drops an emblem that is being edited and starts again from the one in the new record.
    ResetGuildIconPreviews();
    co_yield std::make_shared<GuildStateReceivedEvent>();
}

Routine GuildEngine::GuildKickedPlayer(const GuildKickAction& action) {
    SetGuildState(action.State);
    co_yield std::make_shared<GuildStateReceivedEvent>();
}

Routine GuildEngine::GuildLeft(const GuildLeaveAction& action) {
    // After LeaveGuild the record is already gone, so the id comes from the action and the count
    // is given as -1, where TrackGuild would report an empty guild.
    callbacks.Metrics().TrackSocialGuild("leave_guild", action.GuildId, -1, "");
    ForgetGuild();
    co_return;
}

Routine GuildEngine::GuildKickedFrom(const GuildKickedFromAction&) {
    // Here the player hasn't called LeaveGuild, so guild and helpers both have to be cleared.
    ForgetGuild();
    ForgetHelpers();
    co_return;
}

Routine GuildEngine::GuildPresenceUpdated(const GuildPresenceAction& action) {
    GuildOnlineMembers = action.MembersOnline;
    auto event = std::make_shared<GuildPresenceEvent>();
    event->MembersOnline = action.MembersOnline;
    co_yield event;
}

Routine GuildEngine::GuildFeedInitialized(const GuildInitFeedAction& action) {
    feed = action.Entries;
    auto event = std::make_shared<GuildFeedInitEvent>();
    event->Entries = feed;
    co_yield event;
}

Routine GuildEngine::GuildFeedUpdated(const GuildFeedUpdateAction& action) {
    using enum Pb::Game::GuildFeedEntryType;
    // The action is a reference and isn't copied into the routine, so it has to live until the
    // last yield below is done.
    feed.insert(feed.end(), action.NewEntries.begin(), action.NewEntries.end());
    // Who asks anew may be answered anew. If his id stayed in the set, approving or denying him
    // would do nothing.
    for (auto& entry : action.NewEntries)
        if (entry->EntryType == join_request) answeredJoinRequests.erase(entry->PlayerId.Get());
    auto event = std::make_shared<GuildFeedUpdatedEvent>();
    event->NewEntries = action.NewEntries;
    co_yield event;
    // Comes after the event for the whole feed, so the entries are known when the departures are
    // told one by one. A join request, a leave by another and a kick naming the player himself
    // give one GuildAnotherLeaveEvent, for the second.
    for (auto& entry : action.NewEntries) {
        PlayerId who(entry->PlayerId.Get());
        if (who == player.Id() || (entry->EntryType != leave && entry->EntryType != kick)) continue;
        auto left = std::make_shared<GuildAnotherLeaveEvent>();
        left->PlayerId = who;
        co_yield left;
    }
}

// --- other guilds ---

static std::shared_ptr<GuildInfoReceivedEvent> InfoReceived(const std::string& guild) {
    auto event = std::make_shared<GuildInfoReceivedEvent>();
    event->GuildId = guild;
    return event;
}

Routine GuildEngine::GuildInfoReceived(const GuildInfoReceivedAction& action) {
    // A failed answer leaves the cache as it is. The short term set on asking runs out, and the
    // next lookup after that tries again.
    if (action.Result != 0 || !action.State) co_return;
    guildStates[action.State->Id.Get()] = {action.State, clock.Time() + validOnceReceived};
    // TryGetGuildInfo answers for the own guild from guildState and not from the cache, so the
    // record has to go there too.
    if (guildState && guildState->Id == action.State->Id.Get()) SetGuildState(action.State);
    co_yield InfoReceived(action.State->Id);
}

Routine GuildEngine::GuildPublicInfoReceived(const GuildPublicInfoReceivedAction& action) {
    if (action.Result != 0 || !action.State) co_return;
    UpdatePublicGuildState(action.State);
    co_yield InfoReceived(action.State->GuildId);
}

Routine GuildEngine::GuildSuggestionsUpdate(const GuildSuggestionsAction& action) {
    // The records go into the cache and only their ids are kept here, in the server's order.
    // Looking them up needs no further request while the entries are valid.
    GuildSuggestions = UpdatePublicGuildStates(action.Guilds);
    co_yield std::make_shared<SuggestGuildsEvent>();
}

Routine GuildEngine::GuildLeaderboardUpdated(const GuildLeaderboardUpdatedAction& action) {
    GuildLeaderboard = {UpdatePublicGuildStates(action.Guilds), action.OwnGuildRank};
    co_yield std::make_shared<GuildLeaderboardUpdatedEvent>();
}

Routine GuildEngine::GuildPvPLeaderboardUpdated(const GuildPvPLeaderboardUpdatedAction& action) {
    // Each guild gets a full new term, in place of the short one that LoadGuildPvPLeaderboard gave
    // to those it expected.
    GuildPvPLeaderboard = {UpdatePublicGuildStates(action.Guilds), action.OwnGuildRank};
    co_yield std::make_shared<GuildPvPLeaderboardUpdatedEvent>();
}

// --- answers to the player's requests ---

// Results are texts of the game by their names: Guild.Join.GuildFull. Those that the player can do nothing about have none.
template<class Result>
void GuildEngine::RefuseAny(std::string_view family, Result result, std::initializer_list<Result> told) const {
    // A result outside the list passes without a word. Success is in none of the lists, so
    // handlers can call this whatever the outcome.
    if (std::ranges::find(told, result) != told.end()) Refuse(Format("Guild.{0}.{1}", family, result));
}

// Works for any action that has GuildId and Result. The result is passed on as the server's plain
// number.
template<class Event, class Action>
static std::shared_ptr<Event> Answer(const Action& action) {
    auto event = std::make_shared<Event>();
    event->GuildId = action.GuildId;
    event->Result = action.Result;
    return event;
}

Routine GuildEngine::GuildJoined(const GuildJoinAction& action) {
    using enum Pb::Messages::S2C_GuildJoinResponse::ResultCode;
    auto result = Pb::Messages::S2C_GuildJoinResponse::ResultCode(action.Result);
    EngineLog.Debug("GuildJoinResponse: {0}", result);
    // Made before the result is judged, because the event may have to report something else than
    // the server did.
    auto answer = Answer<GuildJoinResponseEvent>(action);
    if (result == Success && action.State) {
        SetGuildState(action.State);
        TrackGuild("join_guild", "");
        co_yield std::make_shared<GuildStateReceivedEvent>();
        Tell("Guild.Join.Success");
    } else if (result == Success) {
        EngineLog.Warning("The server took the player into guild {0} without telling of it", action.GuildId);
        // Only the event is changed. The local result remains Success, so RefuseAny below stays
        // silent, while the next check sees AlreadyMember and keeps the question pending.
        answer->Result = int32_t(AlreadyMember);                            // there, but not here
    }
    // A refusal such as GuildFull frees the player to found or join at once. With AlreadyMember
    // the wait goes on, so that GuildCreate stays blocked and IsGuildOverdue can notice that the
    // guild isn't known here.
    if (answer->Result != int32_t(AlreadyMember)) askedForGuildAt.reset();
    RefuseAny("Join", result, {AlreadyMember, GuildFull, RequiredRankNotMet, GuildNotOpen});
    co_yield answer;
}

Routine GuildEngine::GuildJoinRequestResponse(const GuildJoinRequestAction& action) {
    using enum Pb::Messages::S2C_GuildJoinRequestResponse::ResultCode;
    auto result = Pb::Messages::S2C_GuildJoinRequestResponse::ResultCode(action.Result);
    EngineLog.Debug("GuildJoinRequestResponse: {0}", result);
    if (result == Success) {
        callbacks.Metrics().TrackSocialGuild("send_guild_request", action.GuildId, -1, "");
        Tell("Guild.Request.Success");
    } else if (result == JoinRequestsNotAllowed) {                          // an open guild needs none
        // If the guild isn't known, this lookup has just asked for it, so a second try can
        // succeed. For an open guild JoinGuild makes its own checks and may still refuse with a
        // text of its own.
        auto guild = TryGetGuildInfo(action.GuildId);
        if (!guild) Refuse("Guild.Request.TryAgain");
        else if (guild->Type == Pb::Game::GuildType::open) JoinGuild(action.GuildId);
        else Refuse("Guild.Request.JoinRequestsNotAllowed");
    }
    // JoinRequestsNotAllowed is left out, since the branch above has dealt with it.
    RefuseAny("Request", result, {AlreadyMember, GuildFull, RequiredRankNotMet, RequestAlreadySent});
    co_yield Answer<GuildJoinRequestResponseEvent>(action);
}

Routine GuildEngine::GuildJoinRequestApproveResponse(const GuildJoinRequestApproveAction& action) {
    using enum Pb::Messages::S2C_GuildJoinRequestApproveResponse::ResultCode;
    auto result = Pb::Messages::S2C_GuildJoinRequestApproveResponse::ResultCode(action.Result);
    EngineLog.Debug("GuildJoinRequestApproveResponse: {0}", result);
    // Hence the added one: with 20 members known here, 21 are reported.
    if (result == Success)                                                  // the guild's next record has the new member
        callbacks.Metrics().TrackSocialGuild("accept_guild_request", action.GuildId, GetGuildMemberCount() + 1, action.TargetPlayerId);
    else answeredJoinRequests.erase(action.TargetPlayerId);
    RefuseAny("ApproveRequest", result, {AlreadyMember, RequestExpired, InAnotherGuild, GuildFull});
    co_yield Answer<GuildJoinRequestApproveEvent>(action);
}

Routine GuildEngine::GuildJoinRequestDenyResponse(const GuildJoinRequestDenyAction& action) {
    using enum Pb::Messages::S2C_GuildJoinRequestDenyResponse::ResultCode;
    auto result = Pb::Messages::S2C_GuildJoinRequestDenyResponse::ResultCode(action.Result);
    EngineLog.Debug("GuildJoinRequestDenyResponse: {0}", result);
    // After a success the id stays in the set, so pressing again sends nothing. After a refusal
    // the leader may answer once more.
    if (result != Success) answeredJoinRequests.erase(action.TargetPlayerId);
    RefuseAny("DenyRequest", result, {RequestExpired, AlreadyMember});
    co_yield Answer<GuildJoinRequestDenyEvent>(action);
}

}
