#include "sandbox/neighbours.h"

#include "core/format.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>

namespace Qor::Sandbox {

using namespace Pb::Game;
using namespace Pb::Messages;

static int64_t RealTime() { return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count(); }
std::function<int64_t()> Now = RealTime;
std::shared_ptr<Timestamp> At(int64_t time) { return std::make_shared<Timestamp>(Timestamp{.MillisecondsSinceEpoch = time}); }

static constexpr int64_t Minute = 60'000, Day = 24 * 60 * Minute;

Neighbours::Neighbours(std::string_view everybody, const Pb::Config::GameConfig& config)
    : people(Pb::Read<S2C_PvPLeaderboardResponse>(everybody).Entries), calendar(config.PvpSeasons) {
    for (auto& person : people)
        if (person->GuildId.Get().empty()) friends.push_back(person->PlayerId);
    if (!config.GuildBossEvents.empty()) bossEvent = config.GuildBossEvents[0]->Id;
    ChangeSeason();
}

Neighbours Neighbours::Copy() const {
    auto copy = [](auto& record) {
        if (record) record = std::make_shared<std::decay_t<decltype(*record)>>(Pb::Read<std::decay_t<decltype(*record)>>(Pb::Write(*record)));
    };
    Neighbours others = *this;
    copy(others.Guild);
    copy(others.season);
    copy(others.lastSeason);
    for (auto& request : others.fuseRequests) copy(request);
    return others;
}

const PvPPlayerInfo* Neighbours::Find(std::string_view id) const {
    auto found = std::ranges::find_if(people, [&](auto& person) { return person->PlayerId == id; });
    return found == people.end() ? nullptr : found->get();
}

Answers Neighbours::Take(const C2S_GameStarted&, const PlayerState&) {
    if (people.empty()) return {};
    ChangeSeason();
    auto answers = Say(Friendships(), S2C_GuildSuggestions{.SuggestedGuilds = AllGuilds()});
    if (!calendar.empty()) answers.push_back(Say(S2C_PvPInfo{.Seasons = Seasons()})[0]);
    if (Guild) answers.push_back(Say(S2C_GuildFuseRequestsInit{.GuildId = Guild->Id, .Requests = fuseRequests})[0]);
    return answers;
}

// --- friends ---

S2C_FriendsRefreshed Neighbours::Friendships() const {
    S2C_FriendsRefreshed list;
    for (auto& id : friends) {
        auto collected = honorCollected.find(id);
        bool isNew = collected == honorCollected.end() || collected->second + Day < Now();
        list.Friends.push_back(std::make_shared<FriendState>(FriendState{.PlayerId = id, .CollectableHonor = isNew ? 5 : 0}));
    }
    for (auto& person : people)
        if (!person->GuildId.Get().empty()) list.Reinforcements.push_back(person->PlayerId);
    return list;
}

Answers Neighbours::Take(const C2S_GetPlayerInfo& request, const PlayerState&) {
    S2C_GetPlayerInfo answer;
    for (auto& id : request.PlayerIds) {
        auto* person = Find(id);
        if (!person) continue;
        auto& leader = *person->Heroes.at(0);
        answer.Players.push_back(
            std::make_shared<PublicPlayerInfo>(PublicPlayerInfo{.PlayerId = person->PlayerId,
                                                                .Name = person->Name,
                                                                .LastActive = Now() - 5 * Minute,
                                                                .Rank = person->Rank,
                                                                .LeaderHeroDataId = leader.DataId,
                                                                .LeaderHeroLevel = leader.Level,
                                                                .LeaderHeroAbilityLevel = leader.AbilityLevel,
                                                                .LeaderHeroComboAbilityLevel = leader.ComboAbilityLevel,
                                                                .PvpFortLevel = person->FortLevel,
                                                                .GuildId = person->GuildId,
                                                                .GuildName = person->GuildName,
                                                                .GuildIcons = person->GuildIcons,
                                                                .LeaderHeroAlignmentId = leader.AlignmentId,
                                                                .PvpTrophies = person->Trophies,
                                                                .PvpAlltimeHighestTrophies = person->Trophies}));
    }
    return Say(answer);
}

Answers Neighbours::Take(const C2S_FriendsRefresh&, const PlayerState&) { return Say(Friendships()); }

Answers Neighbours::Take(const C2S_FriendsInvite& request, const PlayerState&) {
    if (std::ranges::count(friends, request.FriendId.Get()))
        return Say(S2C_FriendsInviteResult{.FriendId = request.FriendId, .Result = S2C_FriendsInviteResult::ResultCode::AlreadyFriend});
    friends.push_back(request.FriendId);
    return Say(S2C_FriendsInviteResult{.FriendId = request.FriendId, .Result = S2C_FriendsInviteResult::ResultCode::Success},
               Friendships());
}

Answers Neighbours::Take(const C2S_FriendsAccept& request, const PlayerState&) {
    if (!std::ranges::count(friends, request.FriendId.Get())) friends.push_back(request.FriendId);
    honorCollected[request.FriendId] = Now();
    return Say(Friendships());
}

Answers Neighbours::Take(const C2S_FriendsRemove& request, const PlayerState&) {
    std::erase(friends, request.FriendId.Get());
    return Say(Friendships());
}

Answers Neighbours::Take(const C2S_FriendsCollectHonor& request, const PlayerState&) {
    for (auto& id : request.FriendIds) honorCollected[id] = Now();
    return {};
}

// --- guilds ---

std::shared_ptr<GuildState> Neighbours::Emberwatch() const {
    auto guild = std::make_shared<GuildState>(GuildState{.Description = "We keep the fire.", .Location = "EU"});
    for (auto& person : people) {
        if (person->GuildId.Get().empty()) continue;
        guild->Id = person->GuildId;
        guild->Name = person->GuildName;
        guild->Icons = person->GuildIcons;
        guild->Members.push_back(std::make_shared<GuildMember>(GuildMember{.PlayerId = person->PlayerId,
                                                                           .Trophies = person->Trophies,
                                                                           .LastActive = Now() - Minute,
                                                                           .JoinedAt = Now() - 90 * Day,
                                                                           .Rank = person->Rank,
                                                                           .GuildBossEventId = bossEvent,
                                                                           .GuildBossEventScore = person->Rank,
                                                                           .PvpFortLevel = person->FortLevel,
                                                                           .PvpTrophies = person->Trophies,
                                                                           .PvpSeason = season ? season->SeasonId : Pb::Text()}));
    }
    if (!guild->Members.empty()) guild->Leaders = {guild->Members[0]->PlayerId};
    return guild;
}

std::shared_ptr<PublicGuildState> Neighbours::PublicGuild(const GuildState& guild) const {
    PublicGuildState known{.GuildId = guild.Id,
                           .Name = guild.Name,
                           .MemberCount = int32_t(guild.Members.size()),
                           .GuildBossEventId = bossEvent,
                           .Location = guild.Location,
                           .Icons = guild.Icons,
                           .Type = guild.Type,
                           .RankRequirement = guild.RankRequirement};
    for (auto& member : guild.Members) {
        known.Score += member->Trophies;
        known.PvpTrophies += member->PvpTrophies;
        known.GuildBossEventScore += member->GuildBossEventScore;
    }
    return std::make_shared<PublicGuildState>(known);
}

std::vector<std::shared_ptr<PublicGuildState>> Neighbours::AllGuilds() const {
    auto there = Emberwatch();
    std::vector guilds = {PublicGuild(Guild && Guild->Id.Get() == there->Id.Get() ? *Guild : *there)};
    if (Guild && Guild->Id.Get() != there->Id.Get()) guilds.push_back(PublicGuild(*Guild));
    return guilds;
}

std::shared_ptr<GuildFeedEntry> Neighbours::FeedEntry(GuildFeedEntryType type, std::string_view player, const std::string& name,
                                                      const std::string& message) const {
    return std::make_shared<GuildFeedEntry>(
        GuildFeedEntry{.PlayerId = player, .EntryType = type, .Timestamp = Now(), .Message = message, .PlayerName = name});
}

Answers Neighbours::EnterGuild(std::shared_ptr<GuildState> guild, const PlayerState& player) {
    Guild = std::move(guild);
    Guild->Members.push_back(std::make_shared<GuildMember>(GuildMember{
        .PlayerId = player.Id, .LastActive = Now(), .JoinedAt = Now(), .Rank = player.Rank, .PvpFortLevel = player.PvpFortLevel}));
    if (Guild->Leaders.empty()) Guild->Leaders = {player.Id};
    S2C_GuildFeedInit feed{.GuildId = Guild->Id, .Entries = {FeedEntry(GuildFeedEntryType::join, player.Id.Get(), player.Name)}};
    fuseRequests.clear();
    if (Guild->Members.size() > 1) {
        auto& host = *Guild->Members[0];
        feed.Entries.insert(feed.Entries.begin(), FeedEntry(GuildFeedEntryType::chat, host.PlayerId.Get(), Find(host.PlayerId.Get())->Name,
                                                            "Welcome to the fire!"));
        fuseRequests.push_back(
            std::make_shared<GuildFuseRequest>(GuildFuseRequest{.RequesterId = host.PlayerId,
                                                                .CreatedAt = At(Now()),
                                                                .HeroId = "wanted",
                                                                .HeroDataId = Find(host.PlayerId.Get())->Heroes.at(0)->DataId,
                                                                .HeroLevel = 20,
                                                                .RequiredExperience = 2000}));
    }
    return Say(feed, S2C_GuildFuseRequestsInit{.GuildId = Guild->Id, .Requests = fuseRequests},
               S2C_GuildPresenceNotification{.GuildId = Guild->Id, .MembersOnline = int32_t(Guild->Members.size())});
}

static Answers First(Answers first, Answers then) {
    std::ranges::move(then, std::back_inserter(first));
    return first;
}

Answers Neighbours::Take(const C2S_GuildInfo& request, const PlayerState&) {
    return Say(S2C_GuildInfoResponse{.GuildId = request.GuildId,
                                     .GuildState = Guild && Guild->Id.Get() == request.GuildId.Get() ? Guild : Emberwatch()});
}

Answers Neighbours::Take(const C2S_GuildPublicInfo& request, const PlayerState&) {
    for (auto& guild : AllGuilds())
        if (guild->GuildId.Get() == request.GuildId.Get())
            return Say(S2C_GuildPublicInfo{.GuildId = guild->GuildId, .GuildPublicState = guild});
    return Say(S2C_GuildPublicInfo{.Result = S2C_GuildPublicInfo::ResultCode::NotFound, .GuildId = request.GuildId});
}

// The player's own guild is the last one.
template<class Leaderboard>
static Answers Rank(std::vector<std::shared_ptr<PublicGuildState>> guilds, bool withOwn) {
    return Say(Leaderboard{.Guilds = guilds, .OwnGuildRank = withOwn ? int32_t(guilds.size()) : 0});
}
Answers Neighbours::Take(const C2S_GuildLeaderboard&, const PlayerState&) {
    return Rank<S2C_GuildLeaderboard>(AllGuilds(), Guild != nullptr);
}
Answers Neighbours::Take(const C2S_PvPGuildLeaderboard&, const PlayerState&) {
    return Rank<S2C_PvPGuildLeaderboardResponse>(AllGuilds(), Guild != nullptr);
}

Answers Neighbours::Take(const C2S_GuildCreate& request, const PlayerState& player) {
    auto guild = std::make_shared<GuildState>(GuildState{.Id = Format("guild-{0}", player.Id),
                                                         .Name = request.Name,
                                                         .Description = request.Description,
                                                         .Location = request.Location,
                                                         .Icons = request.Icons,
                                                         .Type = request.GuildType,
                                                         .RankRequirement = request.RankRequirement});
    auto news = EnterGuild(guild, player);
    return First(Say(S2C_GuildCreateResponse{.GuildState = guild}), std::move(news));
}

Answers Neighbours::Take(const C2S_GuildJoin& request, const PlayerState& player) {
    auto guild = Emberwatch();
    auto news = EnterGuild(guild, player);
    return First(Say(S2C_GuildJoinResponse{.GuildId = request.GuildId, .GuildState = guild}), std::move(news));
}

Answers Neighbours::Take(const C2S_GuildJoinRequest& request, const PlayerState&) {
    return Say(S2C_GuildJoinRequestResponse{.GuildId = request.GuildId});
}

Answers Neighbours::Take(const C2S_GuildLeave& request, const PlayerState&) {
    Guild = nullptr;
    return Say(S2C_GuildLeaveResponse{.GuildId = request.GuildId});
}

Answers Neighbours::Take(const C2S_GuildUpdate& request, const PlayerState&) {
    if (!Guild) return Say(S2C_GuildUpdateResponse{.GuildId = request.GuildId, .Result = S2C_GuildUpdateResponse::ResultCode::NotMember});
    Guild->Description = request.Description;
    Guild->Location = request.Location;
    Guild->Icons = request.Icons;
    Guild->Type = request.GuildType;
    Guild->RankRequirement = request.RequiredRank;
    return Say(S2C_GuildUpdateResponse{.GuildId = request.GuildId, .GuildState = Guild});
}

Answers Neighbours::Take(const C2S_GuildKick& request, const PlayerState&) {
    if (!Guild) return Say(S2C_GuildKickResponse{.GuildId = request.GuildId, .Result = S2C_GuildKickResponse::ResultCode::NotLeader});
    std::erase_if(Guild->Members, [&](auto& member) { return member->PlayerId == request.KickedPlayerId.Get(); });
    return Say(S2C_GuildKickResponse{.GuildId = request.GuildId, .KickedPlayerId = request.KickedPlayerId, .GuildState = Guild});
}

Answers Neighbours::Take(const C2S_GuildChat& request, const PlayerState& player) {
    auto said = FeedEntry(GuildFeedEntryType::chat, player.Id.Get(), player.Name, request.Message);
    return Say(S2C_GuildChatResponse{.GuildId = request.GuildId}, S2C_GuildFeedUpdate{.GuildId = request.GuildId, .NewEntries = {said}});
}

// Somebody gives all that is asked for.
Answers Neighbours::Take(const C2S_GuildFuseRequest& request, const PlayerState& player) {
    GuildFuseRequest own{.RequesterId = player.Id,
                         .CreatedAt = request.Time,
                         .HeroId = request.HeroId,
                         .HeroDataId = request.HeroDataId,
                         .HeroLevel = request.HeroLevel,
                         .RequiredExperience = request.RequiredExperience,
                         .DonatedExperience = request.RequiredExperience};
    own.Donations = {std::make_shared<GuildFuseDonation>(GuildFuseDonation{
        .DonatorId = people.empty() ? Pb::Text("somebody") : people[0]->PlayerId, .DonatedExperience = request.RequiredExperience})};
    fuseRequests.push_back(std::make_shared<GuildFuseRequest>(own));
    return Say(S2C_GuildFuseRequestUpdate{.GuildId = request.GuildId, .Request = fuseRequests.back()});
}

Answers Neighbours::Take(const C2S_GuildFuseDonate& request, const PlayerState&) {
    for (auto& wanted : fuseRequests) {
        if (wanted->RequesterId.Get() != request.RequesterId.Get() || !request.Donation) continue;
        wanted->Donations.push_back(request.Donation);
        wanted->DonatedExperience += request.Donation->DonatedExperience;
        return Say(S2C_GuildFuseRequestUpdate{.GuildId = request.GuildId, .Request = wanted});
    }
    return {};
}

Answers Neighbours::Take(const C2S_GuildFuseCollect&, const PlayerState& player) {
    std::erase_if(fuseRequests, [&](auto& request) { return request->RequesterId == player.Id.Get(); });
    return {};
}

Answers Neighbours::Take(const C2S_GuildBossInfo&, const PlayerState& player) {
    auto guilds = AllGuilds();
    return Say(S2C_GuildBossInfo{.Leaderboard = guilds,
                                 .OwnGuildState = Guild ? PublicGuild(*Guild) : nullptr,
                                 .OwnGuildRank = Guild ? int32_t(guilds.size()) - 1 : 0, // which counts from 0
                                 .OwnKillCount = player.GuildBossKillCount});
}

Answers Neighbours::Take(const C2S_GuildBossGetUnclaimedRewards&, const PlayerState&) { return Say(S2C_GuildBossUnclaimedRewards{}); }

// --- the arena ---

void Neighbours::ChangeSeason() {
    auto running = std::ranges::find_if(calendar, [](auto& data) { return data->StartDateMs <= Now() && Now() < data->EndDateMs; });
    if (season && running != calendar.end() && season->SeasonId == (*running)->Id.Get()) return;
    if (season) season->Status = PvPSeason::SeasonStatus::Finished;
    if (season) lastSeason = std::exchange(season, nullptr);
    if (running == calendar.end()) return;
    season = std::make_shared<PvPSeason>(PvPSeason{.SeasonId = (*running)->Id});
    season->NextOpponentRefreshReset = At(Now() + Day);
    FindOpponents();
}

std::vector<std::shared_ptr<PvPSeason>> Neighbours::Seasons() const {
    std::vector seasons = {lastSeason, season};
    std::erase(seasons, nullptr);
    return seasons;
}

void Neighbours::FindOpponents() {
    auto nearest = people;
    std::ranges::stable_sort(nearest, {}, [&](auto& person) { return std::abs(person->Trophies - season->Trophies); });
    nearest.resize(std::min<size_t>(nearest.size(), 5));
    season->Opponents.clear();
    for (auto& person : nearest) season->Opponents.push_back(std::make_shared<PvPOpponent>(PvPOpponent{.Player = person}));
}

Answers Neighbours::Take(const C2S_PvPRefreshOpponents&, const PlayerState&) {
    if (!season) return {};
    FindOpponents();
    return Say(S2C_PvPRefreshOpponents{.Season = season});
}

Answers Neighbours::Take(const C2S_PvPBattleStart& request, const PlayerState& player) {
    auto* opponent = Find(request.OpponentId.Get());
    if (!season || !opponent) return {};
    battle = std::make_shared<PvPBattle>(
        PvPBattle{.BattleId = Format("arena-battle-{0}", ++battles), .SeasonId = season->SeasonId, .EndTime = At(Now() + 15 * Minute)});
    battle->Attacker = std::make_shared<PvPPlayerInfo>(
        PvPPlayerInfo{.PlayerId = player.Id, .Name = player.Name, .Rank = player.Rank, .Trophies = season->Trophies});
    battle->Defender = std::make_shared<PvPPlayerInfo>(*opponent);
    return Say(S2C_PvPBattleStartResponse{.Battle = battle, .Season = season});
}

static std::shared_ptr<PvPHistoryPlayer> Remember(const PvPPlayerInfo& person) {
    return std::make_shared<PvPHistoryPlayer>(PvPHistoryPlayer{
        .PlayerId = person.PlayerId, .Name = person.Name, .Rank = person.Rank, .Trophies = person.Trophies, .FortLevel = person.FortLevel});
}

Answers Neighbours::Take(const C2S_PvPBattleResult& request, const PlayerState&) {
    if (!season || !battle) return {};
    bool won = request.Winner == PvPBattle::Winner::Attacker;
    int32_t change = won ? 25 : -std::min(15, season->Trophies);
    season->Trophies += change;
    season->HighestTrophyCount = std::max(season->HighestTrophyCount, season->Trophies);
    season->Winstreak = won ? season->Winstreak + 1 : 0;
    season->WinstreakLastUpdated = request.Time;
    for (auto& opponent : season->Opponents) opponent->Attacked |= opponent->Player->PlayerId == battle->Defender->PlayerId.Get();
    auto history =
        std::make_shared<PvPHistory>(PvPHistory{.BattleId = request.BattleId, .SeasonId = season->SeasonId, .EndTime = request.Time});
    history->winner = won ? PvPHistory::Winner::Attacker : PvPHistory::Winner::Defender;
    history->Attacker = Remember(*battle->Attacker);
    history->Defender = Remember(*battle->Defender);
    history->AttackerTrophyChange = change;
    history->DefenderTrophyChange = -change;
    history->AttackerPvpPointsAwarded = request.PvpPoints;
    return Say(S2C_PvPBattleResultResponse{.Season = season, .History = history});
}

Answers Neighbours::Take(const C2S_PvPLeaderboard&, const PlayerState&) {
    auto ranking = people;
    std::ranges::stable_sort(ranking, std::greater(), &PvPPlayerInfo::Trophies);
    return Say(S2C_PvPLeaderboardResponse{.Entries = ranking});
}

Answers Neighbours::Take(const C2S_PvPSeasonFinish&, const PlayerState&) {
    ChangeSeason();
    return Say(S2C_PvPSeasonFinish{.Seasons = Seasons()});
}

Answers Neighbours::Take(const C2S_PvPSeasonClaimRewards&, const PlayerState&) {
    if (lastSeason) lastSeason->Status = PvPSeason::SeasonStatus::Claimed;
    return {};
}

// --- the maze ---

Answers Neighbours::Take(const C2S_MazeLeaderboard& request, const PlayerState& player) {
    auto board = std::make_shared<MazeLeaderboard>(MazeLeaderboard{.MazeId = request.MazeId});
    board->Entries = {std::make_shared<MazeLeaderboardEntry>(MazeLeaderboardEntry{.Rank = 1, .PlayerId = player.Id})};
    return Say(S2C_MazeLeaderboard{.Leaderboard = board, .OwnRank = 1});
}

Answers Neighbours::Take(const C2S_MazeSectionStats& request, const PlayerState&) {
    return Say(
        S2C_MazeSectionStats{.Stats = std::make_shared<MazeStats>(MazeStats{.MazeId = request.MazeId, .SectionId = request.SectionId})});
}

Answers Neighbours::Take(const C2S_MazeReviveRequest& request, const PlayerState&) {
    return Say(S2C_MazeReviveRequestResult{}, S2C_MazeReviveRequestUpdate{.Request = request.Request});
}

}
