/*
 * Keeps the record of the player's own guild and two caches of guild records by id, one of full
 * records and one of public ones. Questions about the own guild are worked out from its record on
 * each call. A cache lookup does not wait: it returns what is there, perhaps null or old, and
 * sends a request if the entry's time has run out. The answer comes later through the handlers,
 * which fill the same caches, so callers look again after the event.
 */
#include "engine/rules/guild/guild_engine.h"

#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

GuildEngine::GuildEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

GuildEngine::~GuildEngine() = default;

// --- the own guild ---

void GuildEngine::SetGuildState(std::shared_ptr<Pb::Game::GuildState> guild) {
    guildState = std::move(guild);
    // Another record may bring other members, so the next GetSortedGuildReinforcementIds has to go
    // through them again.
    reinforcementsRefreshed = false;
    // Only a real record ends the wait for an answer. ForgetGuild passes null, and a question
    // still under way stays pending.
    if (guildState) askedForGuildAt.reset();
}

void GuildEngine::ForgetGuild() {
    // The lent heroes are left alone here. Callers that must drop them as well call ForgetHelpers.
    SetGuildState(nullptr);
    feed.clear();
    answeredJoinRequests.clear();
    metagame.GuildFuseEngine->ForgetFuseRequests();
}

void GuildEngine::ForgetHelpers() {
    reinforcements.Clear();
    metagame.MazeEngine->ClearReviveRequests();
}

std::string GuildEngine::GetGuildId() const { return guildState ? guildState->Id.Get() : ""; }

bool GuildEngine::IsGuildMember(const std::string& player) const {
    return guildState && FindRecord(guildState->Members, &Pb::Game::GuildMember::PlayerId, player);
}

bool GuildEngine::IsGuildLeader() const { return IsGuildLeader(player.Id().StringValue()); }
bool GuildEngine::IsGuildLeader(const std::string& player) const {
    return guildState && std::ranges::find(guildState->Leaders, player) != guildState->Leaders.end();
}

std::vector<std::shared_ptr<Pb::Game::GuildMember>> GuildEngine::Members() const {
    return guildState ? guildState->Members : std::vector<std::shared_ptr<Pb::Game::GuildMember>>();
}

int32_t GuildEngine::GetGuildMemberCount() const { return int32_t(Members().size()); }

int32_t GuildEngine::GetGuildScore() const {
    int32_t score = 0;
    for (auto& member : Members()) score += member->Rank;
    return score;
}

int32_t GuildEngine::GetGuildTrophies() const {
    auto season = metagame.PvPEngine->PvPSeasonId().StringValue();
    int32_t trophies = 0;
    // Trophies won in another season count as none: members with 100, 50 and 30, the last from an
    // earlier season, give 150.
    for (auto& member : Members())
        if (member->PvpSeason == season) trophies += member->PvpTrophies;
    return trophies;
}

std::shared_ptr<Pb::Game::PublicGuildState> GuildEngine::GetGuildPublicState() {
    // Without a guild the id is empty, and LoadPublicGuildInfo sends nothing for that. The record
    // made below is not cached, so the server's own takes its place as soon as it arrives.
    if (auto known = TryGetPublicGuildInfo(GetGuildId())) return known;
    auto own = std::make_shared<Pb::Game::PublicGuildState>();
    own->GuildId = GetGuildId();
    if (guildState) {
        own->Location = guildState->Location;
        own->Name = guildState->Name;
    }
    own->MemberCount = GetGuildMemberCount();
    own->Score = GetGuildScore();
    return own;
}

// --- other guilds ---

std::shared_ptr<Pb::Game::GuildState> GuildEngine::TryGetGuildInfo(const std::string& guild) {
    if (guildState && guildState->Id == guild) return guildState;
    // An unknown id gets an empty entry with ValidUntil 0, which counts as run out and is asked
    // for at once. The reference stays good although LoadGuildInfo looks up the same map.
    auto& known = guildStates[guild];
    if (clock.Time() > known.ValidUntil) LoadGuildInfo(guild);
    return known.State;
}

void GuildEngine::LoadGuildInfo(const std::string& guild) {
    if (guild.empty()) return;
    // Set before the answer is there, so that repeated lookups don't each send a request. Asked at
    // 10'000, lookups up to 15'000 are silent, and one at 15'001 asks again if the answer got
    // lost.
    guildStates[guild].ValidUntil = clock.Time() + validWhileAsked;
    dispatcher.Send(Pb::Messages::C2S_GuildInfo{.GuildId = guild});
}

std::shared_ptr<Pb::Game::PublicGuildState> GuildEngine::TryGetPublicGuildInfo(const std::string& guild) {
    auto& known = publicGuildStates[guild];
    if (clock.Time() > known.ValidUntil) LoadPublicGuildInfo(guild);
    return known.State;
}

void GuildEngine::LoadPublicGuildInfo(const std::string& guild) {
    if (guild.empty()) return;
    publicGuildStates[guild].ValidUntil = clock.Time() + validWhileAsked;
    dispatcher.Send(Pb::Messages::C2S_GuildPublicInfo{.GuildId = guild});
}

void GuildEngine::UpdatePublicGuildState(std::shared_ptr<Pb::Game::PublicGuildState> guild) {
    // The id is read first, since the next line moves the record away.
    auto& known = publicGuildStates[guild->GuildId.Get()];
    known = {std::move(guild), clock.Time() + validOnceReceived};
}

std::vector<std::string> GuildEngine::UpdatePublicGuildStates(const std::vector<std::shared_ptr<Pb::Game::PublicGuildState>>& guilds) {
    std::vector<std::string> ids;
    for (auto& guild : guilds) {
        ids.push_back(guild->GuildId);
        UpdatePublicGuildState(guild);
    }
    return ids;
}

void GuildEngine::AwaitPublicGuildStates(const std::vector<std::string>& guilds) {
    for (auto& guild : guilds) {
        auto& validUntil = publicGuildStates[guild].ValidUntil;
        // The larger time wins, so a record received a minute ago keeps its remaining nine minutes
        // instead of being cut to five seconds.
        validUntil = std::max(validUntil, clock.Time() + validWhileAsked);
    }
}

void GuildEngine::LoadGuildLeaderBoard() { dispatcher.Send(Pb::Messages::C2S_GuildLeaderboard()); }
void GuildEngine::LoadGuildPvPLeaderboard() {
    // The guilds of the last board will probably be on the next, so lookups of them send nothing
    // while it is under way. Before the first board the list is empty.
    AwaitPublicGuildStates(GuildPvPLeaderboard.Guilds);
    dispatcher.Send(Pb::Messages::C2S_PvPGuildLeaderboard());
}

}
