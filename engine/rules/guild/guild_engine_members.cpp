/*
 * Checks what the player may do about guilds, as an outsider, a member or a leader, and sends the
 * request if the checks pass. Founding and joining note the time in askedForGuildAt, which holds
 * back further attempts until the handlers in guild_engine_updates.cpp take the answer. Where the
 * player's own state changes, StateBefore is taken before the change and goes to SendChange with
 * the request. Kicking, promoting and demoting alter guildState at once, without waiting for the
 * server.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/options/account_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// Id and member count come from the present record, so it has to be set when this is called: after
// ForgetGuild they would be empty and 0.
void GuildEngine::TrackGuild(const std::string& action, const std::string& player) const {
    callbacks.Metrics().TrackSocialGuild(action, GetGuildId(), GetGuildMemberCount(), player);
}

// A place costs nothing, so whoever comes back may soon ask again.
bool GuildEngine::MayAskForGuild() const {
    // Milliseconds. Asked at 10'000, the answer is no up to 11'500 and yes from 11'501 on.
    constexpr int64_t patience = 1'500;
    return !askedForGuildAt || clock.Time() - *askedForGuildAt > patience;
}

bool GuildEngine::IsGuildOverdue() const {
    constexpr int64_t patience = 20'000;
    // Without a pending question nothing is overdue.
    return askedForGuildAt && clock.Time() - *askedForGuildAt > patience;
}

// --- founding ---

bool GuildEngine::CanCreateGuild() const {
    if (IsGuildMember()) return false;
    int32_t cost = conf.globals->GuildCreationGoldCost;
    // Exactly the cost is enough. A member was turned away above without a message.
    if (player.Gold() < cost) Refuse("NotEnoughGold", {cost, player.Gold()});
    return player.Gold() >= cost;
}

GuildNameValid GuildEngine::IsGuildNameValid(const std::string& name) const {
    if (name.empty()) return GuildNameValid::Empty;
    return metagame.AccountEngine->IsNameValid(name).Valid ? GuildNameValid::Valid : GuildNameValid::Invalid;
}

bool GuildEngine::GuildCreate(const NewGuild& guild) {
    if (guild.Name.empty()) return false;
    if (IsGuildMember()) {
        EngineLog.Error("Tried to create guild, but player is already guild member");
        return false;
    }
    // Founding costs gold, so a pending question blocks it however old it is, while JoinGuild may
    // ask again after a moment.
    if (IsAwaitingGuild() || IsGuildNameValid(guild.Name) != GuildNameValid::Valid) return false;

    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::create_guild);
    // The last check, because it takes the gold: a return after it would cost the player something
    // without a request being sent.
    if (!player.TryConsumeGold(conf.globals->GuildCreationGoldCost, {TrackingSource::guild, "create_guild"})) return false;
    Pb::Messages::C2S_GuildCreate request;
    request.Name = guild.Name;
    request.Description = guild.Description;
    request.Icons = guild.Icons;
    request.Location = guild.Location;
    request.GuildType = guild.Type;
    request.RankRequirement = guild.RankRequirement;
    SendChange(std::move(before), std::move(request));
    // From here on IsAwaitingGuild holds, until a record of the guild comes or an answer to
    // joining clears it.
    askedForGuildAt = clock.Time();
    callbacks.TrackJoinGuild();
    return true;
}

// --- joining ---

void GuildEngine::JoinGuild(std::string guild) {
    struct { int32_t Members, Rank; Pb::Game::GuildType Type; } joined;
    // The public record is tried first. If neither is known, both lookups have asked the server
    // and this call ends without a message; a later one finds the record.
    if (auto known = TryGetPublicGuildInfo(guild)) joined = {known->MemberCount, known->RankRequirement, known->Type};
    else if (auto full = TryGetGuildInfo(guild)) joined = {int32_t(full->Members.size()), full->RankRequirement, full->Type};
    else return;                                                            // the server has been asked

    if (IsGuildMember()) return Refuse("Guild.Join.AlreadyMember");
    if (joined.Members >= conf.globals->GuildMaxMemberCount) {
        // The id is this method's own copy, because a reference into GuildSuggestions would not
        // survive the erasing. The event goes out only if the guild was really among the
        // suggestions.
        if (std::erase(GuildSuggestions, guild) > 0) Post(std::make_shared<SuggestGuildsEvent>());
        return Refuse("Guild.Join.GuildFull");
    }
    if (joined.Type != Pb::Game::GuildType::open) return Refuse("Guild.Join.GuildNotOpen");
    if (player.Level() < joined.Rank) return Refuse("Guild.Join.RequiredRankNotMet");
    // A second press within the time that MayAskForGuild allows is ignored without a message.
    if (!MayAskForGuild()) return;

    // Has to come before the donation count is reset, or the state handed over would already
    // contain the change.
    auto before = player.StateBefore();
    player.SetGuildDonationCount(0);
    SendChange(std::move(before), Pb::Messages::C2S_GuildJoin{.GuildId = guild});
    askedForGuildAt = clock.Time();
    Post(std::make_shared<GuildJoinEvent>());
    callbacks.TrackJoinGuild();
}

bool GuildEngine::TrySendGuildJoinRequest(const std::string& guild, const std::string& message) {
    if (IsGuildMember()) Refuse("Guild.Request.AlreadyInGuild");
    else if (guild.empty()) Refuse("Guild.Request.EmptyId");
    else if (message.empty()) Refuse("Guild.Request.EmptyMessage");
    else {
        // Unlike JoinGuild this leaves askedForGuildAt alone: a request waiting for a leader does
        // not keep the player from joining or founding elsewhere.
        SendChange(player.StateBefore(), Pb::Messages::C2S_GuildJoinRequest{.GuildId = guild, .Message = message});
        return true;
    }
    return false;
}

// One answer is enough, unless the server refuses it.
void GuildEngine::ApproveGuildJoinRequest(const std::string& player) {
    // Approving and denying share the set, so after an approval a denial of the same player isn't
    // sent either. A refusal by the server or a new request from him takes him out again.
    if (!answeredJoinRequests.insert(player).second) return;
    dispatcher.Send(Pb::Messages::C2S_GuildJoinRequestApprove{.GuildId = GetGuildId(), .TargetPlayerId = player});
}
void GuildEngine::DenyGuildJoinRequest(const std::string& player) {
    if (!answeredJoinRequests.insert(player).second) return;
    dispatcher.Send(Pb::Messages::C2S_GuildJoinRequestDeny{.GuildId = GetGuildId(), .TargetPlayerId = player});
}

// --- members ---

void GuildEngine::LeaveGuild() {
    if (!IsGuildMember()) return EngineLog.Error("Tried to leave guild, but player wasn't guild member");
    auto before = player.StateBefore();
    // Kept before ForgetGuild, after which GetGuildId is empty and the request would name no
    // guild.
    auto guild = GetGuildId();
    ForgetGuild();
    ForgetHelpers();
    player.SetGuildDonationCount(0);
    SendChange(std::move(before), Pb::Messages::C2S_GuildLeave{.GuildId = guild});
    Post(std::make_shared<GuildLeaveEvent>());
}

static int32_t CountLetters(std::string_view text) {
    // Counts characters of UTF-8 rather than bytes by skipping continuation bytes, those whose top
    // two bits are 10. An e with an acute accent is C3 A9: C3 masked gives C0 and counts, A9 gives
    // 80 and doesn't, so the result is 1.
    return int32_t(std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }));
}

void GuildEngine::GuildChat(const std::string& message) {
    if (!IsGuildMember()) return;
    dispatcher.Send(Pb::Messages::C2S_GuildChat{.GuildId = GetGuildId(), .Message = message});
    Post(std::make_shared<GuildChatEvent>());
    callbacks.Metrics().TrackSocialChat(GetGuildId(), GetGuildMemberCount(), CountLetters(message));
}

// --- leaders ---

bool GuildEngine::RequireLeader() const {
    // Without a guild nobody is a leader, so callers that get true may use guildState without
    // looking for null.
    if (!IsGuildLeader()) Refuse("Guild.NotLeader");
    return IsGuildLeader();
}

void GuildEngine::KickPlayer(std::string player) {
    if (!RequireLeader()) return;
    // Comes before the tracking, which therefore reports the count without the kicked member: 19
    // after a kick from 20.
    EraseRecords(guildState->Members, &Pb::Game::GuildMember::PlayerId, player);
    dispatcher.Send(Pb::Messages::C2S_GuildKick{.GuildId = GetGuildId(), .KickedPlayerId = player});
    Post(std::make_shared<GuildKickEvent>());
    TrackGuild("kick_guild_member", player);
}

void GuildEngine::PromotePlayer(std::string player) {
    int32_t maxLeaders = conf.globals->GuildMaxLeaderCount;
    if (!RequireLeader()) return;
    if (IsGuildLeader(player)) return Refuse("Guild.Promote.AlreadyLeader");
    // The limit is the largest number allowed: with 3, a guild of two leaders may promote one
    // more, and one of three may not.
    if (int32_t(guildState->Leaders.size()) >= maxLeaders) return Refuse("Guild.Promote.TooManyLeaders", {maxLeaders});
    guildState->Leaders.push_back(player);
    dispatcher.Send(Pb::Messages::C2S_GuildPromote{.GuildId = GetGuildId(), .PromotedPlayerId = player});
    TrackGuild("promote_guild_member", player);
}

void GuildEngine::DemotePlayer(std::string player) {
    if (!RequireLeader()) return;
    if (!IsGuildLeader(player)) return Refuse("Guild.Demote.TargetNotLeader");
    // A leader may name himself, and then fails RequireLeader from here on without waiting for the
    // server.
    std::erase(guildState->Leaders, player);
    dispatcher.Send(Pb::Messages::C2S_GuildDemote{.GuildId = GetGuildId(), .DemotedPlayerId = player});
    TrackGuild("demote_guild_member", player);
}

}
