/*
 * Plays the guilds of the neighbours and the one the player is in. Guild holds his own and is null
 * without one; the others are built from a table and from people when FindGuild is asked. Creating
 * and joining go through EnterGuild, and GuildBoard then tells the feed, the maze rewards and the
 * calls for help. Requests that change the guild alter Guild first and announce it afterwards,
 * since the answers are made from the changed state. Meet refreshes the members and notes the boss
 * rank that C2S_GuildBossHiding later writes into the reward.
 */
#include "sandbox/neighbours.h"

#include "core/format.h"

#include <algorithm>
#include <ctime>
#include <functional>
#include <iterator>
#include <utility>

namespace Qor::Sandbox {

using namespace Pb::Game;
using namespace Pb::Messages;

// The one that runs, by the calendar.
static const Pb::Config::GuildBossEventData* BossEvent(const Pb::Config::GameConfig& config) {
    auto now = AsDate(Now());
    // The dates are text with the year first, so comparing them as text compares the times. The
    // moment of the end no longer belongs to the event.
    auto running = std::ranges::find_if(config.GuildBossEvents, [&](auto& event) { return event->StartDate.Get() <= now && now < event->EndDate.Get(); });
    return running == config.GuildBossEvents.end() ? nullptr : running->get();
}
static Pb::Text BossEventId(const Pb::Config::GameConfig& config) {
    auto* event = BossEvent(config);
    return event ? event->Id : Pb::Text();
}

// The stronger somebody is, the more often he beats the titan: in a week once for every ten levels.
int32_t Neighbours::VictoriesOf(const Person& person) const {
    auto* event = BossEvent(*config);
    if (!event) return 0;
    // strptime sets just the fields it reads, hence the zeroed tm. timegm takes them as UTC.
    tm start{};
    strptime(event->StartDate.Get().c_str(), "%F %T", &start);
    // The divisor is ten weeks in seconds, 6,048,000. Rank 10 has 1 victory after a week; rank 45
    // has 259,200 * 45 / 6,048,000 = 1.9 after three days, cut to 1. Multiplying first keeps the
    // fraction until the end.
    return int32_t((Now() / 1000 - timegm(&start)) * person.Rank / (70 * Day / 1000));
}

std::shared_ptr<GuildMember> Neighbours::Member(const Person& person, int64_t joined, int32_t victories) const {
    return std::make_shared<GuildMember>(GuildMember{.PlayerId = person.PlayerId,
                                                     .Trophies = person.Trophies,
                                                     .LastActive = Now() / Minute * Minute,             // told anew each minute
                                                     .JoinedAt = joined,
                                                     .Rank = person.Rank,
                                                     .GuildBossEventId = BossEventId(*config),
                                                     .GuildBossEventScore = victories,
                                                     .PvpFortLevel = person.FortLevel,
                                                     .PvpTrophies = person.Trophies,
                                                     .PvpSeason = Season() ? Season()->SeasonId : Pb::Text()});
}

// The guilds that are there already. Their members are those of the neighbours who say so.
struct Founded { std::string_view Id, Words, Home; GuildType Type; int32_t Rank; };
// Name and icons don't stand here, because FindGuild takes them from the members. A neighbour
// belongs to one of these guilds when his GuildId equals its Id.
static constexpr Founded foundedGuilds[] = {
    {"emberwatch", "We keep the fire.", "europe", GuildType::open, 0},
    {"moonwell", "We fight in the evening and leave nobody behind.", "FI", GuildType::request_only, 10},
    {"saltgate", "Slow to speak, quick to help.", "northamerica", GuildType::open, 0},
};

// The player's guild is handed out as the living object, so changes to it stay. One from the table
// is made anew at each call, and changes to it are lost unless SetGuild keeps it. An unknown id
// gives null.
std::shared_ptr<GuildState> Neighbours::FindGuild(std::string_view id) const {
    if (Guild && Guild->Id == id) return Guild;
    auto founded = std::ranges::find(foundedGuilds, id, &Founded::Id);
    if (founded == std::end(foundedGuilds)) return nullptr;
    auto guild = std::make_shared<GuildState>(GuildState{.Id = std::string(id), .Description = founded->Words, .Location = founded->Home,
                                                         .Type = founded->Type, .RankRequirement = founded->Rank});
    for (auto& person : people) {
        if (person->GuildId != id || person->PlayerId == self) continue;
        guild->Name = person->GuildName;
        guild->Icons = person->GuildIcons;
        guild->Members.push_back(Member(*person, Now() - 90 * Day, VictoriesOf(*person)));
    }
    // The first member found leads. A guild without members has no leader until EnterGuild puts
    // the player there.
    if (!guild->Members.empty()) guild->Leaders = {guild->Members[0]->PlayerId};
    return guild;
}

std::shared_ptr<PublicGuildState> Neighbours::PublicGuild(const GuildState& guild) const {
    PublicGuildState known{.GuildId = guild.Id,
                           .Name = guild.Name,
                           .MemberCount = int32_t(guild.Members.size()),
                           .GuildBossEventId = BossEventId(*config),
                           .Location = guild.Location,
                           .Icons = guild.Icons,
                           .Type = guild.Type,
                           .RankRequirement = guild.RankRequirement,
                           .PvpSeason = Season() ? Season()->SeasonId : Pb::Text()};
    for (auto& member : guild.Members) {
        known.Score += member->Rank;
        known.PvpTrophies += member->PvpTrophies;
        known.GuildBossEventScore += member->GuildBossEventScore;
    }
    return std::make_shared<PublicGuildState>(known);
}

std::vector<std::shared_ptr<PublicGuildState>> Neighbours::AllGuilds() const {
    std::vector<std::shared_ptr<PublicGuildState>> guilds;
    // These ids stand in the table, so FindGuild doesn't return null. When the player is in one of
    // these guilds, his own copy takes its place, and the test below keeps it from being listed
    // twice.
    for (auto& founded : foundedGuilds) guilds.push_back(PublicGuild(*FindGuild(founded.Id)));
    if (Guild && std::ranges::find(foundedGuilds, Guild->Id.Get(), &Founded::Id) == std::end(foundedGuilds))
        guilds.push_back(PublicGuild(*Guild));
    return guilds;
}

// The best first. The own place counts from 0.
std::pair<std::vector<std::shared_ptr<PublicGuildState>>, int32_t> Neighbours::RankedBy(int32_t PublicGuildState::*score) const {
    // score picks the field to rank by, and guilds with equal scores keep the order of AllGuilds.
    // Without a guild the place is 0 as well, so 0 alone doesn't tell that the player's guild
    // leads.
    auto guilds = AllGuilds();
    std::ranges::stable_sort(guilds, std::greater(), [&](auto& guild) { return (*guild).*score; });
    auto own = std::ranges::find_if(guilds, [&](auto& guild) { return Guild && guild->GuildId == Guild->Id; });
    return {guilds, own == guilds.end() ? 0 : int32_t(own - guilds.begin())};
}

// All that members show changes with time; since when they belong to the guild doesn't.
Answers Neighbours::Meet(const PlayerState& player) {
    int32_t doors = player.CurrentMazeState ? player.CurrentMazeState->MaxDungeonsCompleted : 0;
    // exchange stores the new count and gives back the old one, so the time moves when they
    // differ. This stands before the test for a guild because it counts without one too.
    if (std::exchange(MazeDoors, doors) != doors) MazeDoorsSince = Now();
    if (!Guild) return {};
    bool isFighting = player.ActiveGuildBossEventId == BossEventId(*config), isNews = false;
    for (auto& member : Guild->Members)
        if (member->PlayerId == player.Id) {
            auto now = Member(Self(player), member->JoinedAt, isFighting ? player.GuildBossKillCount : 0);
            // Compared before the member is overwritten. LastActive moves by whole minutes, so
            // without new trophies the guild is told at most once a minute. The neighbours are
            // refreshed below without causing news of their own.
            isNews = now->PvpTrophies != member->PvpTrophies || now->LastActive != member->LastActive;
            *member = *now;
        } else if (auto* person = Find(member->PlayerId.Get())) *member = *Member(*person, member->JoinedAt, VictoriesOf(*person));
    // Comes after the loop, because the victories of the members make up the score. The rank is
    // kept for the time when the event is over.
    if (isFighting) BossRank = RankedBy(&PublicGuildState::GuildBossEventScore).second;
    return isNews ? Say(S2C_GuildStateChanged{.GuildState = Guild}) : Answers();
}

bool Neighbours::IsInGuild(std::string_view playerId) const {
    return Guild && std::ranges::any_of(Guild->Members, [&](auto& member) { return member->PlayerId == playerId; });
}

// The guild with all that has happened there, if it is told. Who has been helped there doesn't forget it.
void Neighbours::SetGuild(std::shared_ptr<GuildState> guild) {
    Guild = std::move(guild);
    // Guild has to be set by now: the told feed is taken if it belongs to this guild, otherwise
    // the feed starts empty.
    auto told = Find<S2C_GuildFeedInit>();
    Feed = told.GuildId == Guild->Id ? told.Entries : decltype(Feed)();
    // Loaded when there are none, so donations already given outlast a change of guild.
    if (FuseRequests.empty()) FuseRequests = Find<S2C_GuildFuseRequestsInit>().Requests;
    for (auto& entry : Feed) FromNow(entry->Timestamp);
    for (auto& request : FuseRequests) FromNow(request->CreatedAt);
}

// The order matters. SetGuild replaces Feed, so the announcement has to follow it. The new member
// has just an id and a date, and Meet fills in the rest but keeps JoinedAt. The answers of Meet
// and Announce are dropped, since the callers send the whole guild and its feed.
void Neighbours::EnterGuild(std::shared_ptr<GuildState> guild, const PlayerState& player) {
    SetGuild(std::move(guild));
    if (!IsInGuild(player.Id.Get()))
        Guild->Members.push_back(std::make_shared<GuildMember>(GuildMember{.PlayerId = player.Id, .JoinedAt = Now()}));
    if (Guild->Leaders.empty()) Guild->Leaders = {player.Id};
    Meet(player);
    Announce(GuildFeedEntryType::join, player);
}

// In each maze somebody falls.
void Neighbours::CallFromMaze() {
    auto maze = std::ranges::find_if(config->Mazes, [](auto& data) { return data->StartDateMs <= Now() && Now() < data->EndDateMs; });
    if (maze == config->Mazes.end()) return;
    for (auto& fallen : Find<S2C_MazeReviveRequestsInit>().Requests) {
        auto& known = FindOrAdd(ReviveRequests, &MazeReviveRequest::RequesterId, fallen->RequesterId);
        // A call that was already made in this maze stays, with what has happened to it since. In
        // another maze the told call replaces it, through the reference into ReviveRequests.
        if (known->MazeId == (*maze)->Id) continue;
        known = fallen;
        known->MazeId = (*maze)->Id;
        FromNow(known->CreatedAt);
    }
}

// Who has come far in the maze has something for the members of his guild.
Answers Neighbours::GuildBoard(const PlayerState& player) {
    // Needs a guild. The calls are added first, so that GuildCalls below finds them.
    CallFromMaze();
    S2C_MazeGuildRewardsInit rewards{.GuildId = Guild->Id};
    for (auto& reward : MazeRewards) {
        if (!IsInGuild(reward->RewarderId.Get())) continue;
        // A copy, since the guild and the receiver written into it belong to this answer and not
        // to MazeRewards.
        auto& own = rewards.Rewards.emplace_back(std::make_shared<MazeGuildReward>(*reward));
        own->GuildId = Guild->Id;
        own->MemberIds = {player.Id};
    }
    return First(Say(S2C_GuildFeedInit{.GuildId = Guild->Id, .Entries = Feed}, rewards), GuildCalls());
}

// Also told to whoever collects: the calls that were on their way to him still had his own.
Answers Neighbours::GuildCalls() const {
    if (!Guild) return {};
    // Takes the list by value, so the calls of people outside the guild are left out of the answer
    // but stay in the member lists, should their guild become the player's.
    auto ofMembers = [this](auto requests) {
        std::erase_if(requests, [this](auto& request) { return !IsInGuild(request->RequesterId.Get()); });
        return requests;
    };
    return Say(S2C_GuildFuseRequestsInit{.GuildId = Guild->Id, .Requests = ofMembers(FuseRequests)},
               S2C_MazeReviveRequestsInit{.GuildId = Guild->Id, .Requests = ofMembers(ReviveRequests)},
               S2C_GuildPresenceNotification{.GuildId = Guild->Id, .MembersOnline = int32_t(Guild->Members.size())});
}

// The player does something that the whole guild hears of.
Answers Neighbours::Announce(GuildFeedEntryType type, const PlayerState& player, const Pb::Text& other, const Pb::Text& message) {
    // Needs a guild. When Find knows nobody by this id, as with a chat line that has no target,
    // the name stays empty.
    auto* person = Find(other.Get());
    Add(Feed, std::make_shared<GuildFeedEntry>(GuildFeedEntry{.PlayerId = player.Id,
                                                                           .EntryType = type,
                                                                           .Timestamp = Now(),
                                                                           .Message = message,
                                                                           .PlayerName = player.Name,
                                                                           .TargetPlayerId = other,
                                                                           .TargetPlayerName = person ? person->Name : Pb::Text()}));
    // Relies on Add putting the new entry last.
    return Say(S2C_GuildFeedUpdate{.GuildId = Guild->Id, .NewEntries = {Feed.back()}});
}

// Somebody has come or gone, and his calls for help with him.
Answers Neighbours::AnnounceMember(GuildFeedEntryType type, const PlayerState& player, const Pb::Text& other) {
    // Members has to be changed before this is called, because GuildCalls leaves out the calls of
    // whoever isn't in it. The info about the other one is fetched as if the player had asked for
    // it.
    auto news = First(Announce(type, player, other), Take(C2S_GetPlayerInfo{.PlayerIds = {other}}, player));
    return First(std::move(news), GuildCalls());
}

// For an unknown guild the answer goes out with a null GuildState.
Answers Neighbours::Take(const C2S_GuildInfo& request, const PlayerState&) {
    return Say(S2C_GuildInfoResponse{.GuildId = request.GuildId,
                                     .GuildState = FindGuild(request.GuildId.Get())});
}

Answers Neighbours::Take(const C2S_GuildPublicInfo& request, const PlayerState&) {
    for (auto& guild : AllGuilds())
        if (guild->GuildId.Get() == request.GuildId.Get())
            return Say(S2C_GuildPublicInfo{.GuildId = guild->GuildId, .GuildPublicState = guild});
    return Say(S2C_GuildPublicInfo{.Result = S2C_GuildPublicInfo::ResultCode::NotFound, .GuildId = request.GuildId});
}

// This leaderboard and the next differ in the field they sort by: the sum of the members' ranks
// here, the sum of their trophies there.
Answers Neighbours::Take(const C2S_GuildLeaderboard&, const PlayerState&) {
    auto [guilds, own] = RankedBy(&PublicGuildState::Score);
    return Say(S2C_GuildLeaderboard{.Guilds = guilds, .OwnGuildRank = own});
}
Answers Neighbours::Take(const C2S_PvPGuildLeaderboard&, const PlayerState&) {
    auto [guilds, own] = RankedBy(&PublicGuildState::PvpTrophies);
    return Say(S2C_PvPGuildLeaderboardResponse{.Guilds = guilds, .OwnGuildRank = own});
}

Answers Neighbours::Take(const C2S_GuildCreate& request, const PlayerState& player) {
    // The id is made from the player's, so a guild he founds later gets the same one. Leaders is
    // left empty, and EnterGuild puts him in. guild and Guild are one object, so the answer shows
    // him as a member.
    auto guild = std::make_shared<GuildState>(GuildState{.Id = Format("guild-{0}", player.Id),
                                                         .Name = request.Name,
                                                         .Description = request.Description,
                                                         .Location = request.Location,
                                                         .Icons = request.Icons,
                                                         .Type = request.GuildType,
                                                         .RankRequirement = request.RankRequirement});
    EnterGuild(guild, player);
    return First(Say(S2C_GuildCreateResponse{.GuildState = guild}), GuildBoard(player));
}

Answers Neighbours::Take(const C2S_GuildJoin& request, const PlayerState& player) {
    auto guild = FindGuild(request.GuildId.Get());
    if (!guild) return Say(S2C_GuildJoinResponse{.GuildId = request.GuildId, .Result = S2C_GuildJoinResponse::ResultCode::GuildNotOpen});
    // The copy that FindGuild has made becomes Guild, and until the player leaves, changes are
    // made to it.
    EnterGuild(guild, player);
    return First(Say(S2C_GuildJoinResponse{.GuildId = request.GuildId, .GuildState = guild}), GuildBoard(player));
}

Answers Neighbours::Take(const C2S_GuildJoinRequest& request, const PlayerState&) {
    using enum S2C_GuildJoinRequestResponse::ResultCode;
    bool exists = FindGuild(request.GuildId.Get()) != nullptr;
    // One letter at a time: a new one replaces the last, while one to an unknown guild leaves the
    // last as it was. Nobody joins here.
    if (exists) LetterTo = request.GuildId, LetterSent = Now();
    return Say(S2C_GuildJoinRequestResponse{.GuildId = request.GuildId, .Result = exists ? Success : InvalidGuildId});
}

Answers Neighbours::Take(const C2S_GuildLeave& request, const PlayerState&) {
    // Has to come before AllGuilds. A guild from the table is then built anew without what the
    // player did to it, and one he founded is no longer among the suggestions.
    Guild = nullptr;
    return First(Say(S2C_GuildLeaveResponse{.GuildId = request.GuildId}, S2C_GuildSuggestions{.SuggestedGuilds = AllGuilds()}),
                 TellPeople());                                             // whom he has let in or sent away is where he was before
}

Answers Neighbours::Take(const C2S_GuildUpdate& request, const PlayerState&) {
    if (!Guild) return Say(S2C_GuildUpdateResponse{.GuildId = request.GuildId, .Result = S2C_GuildUpdateResponse::ResultCode::NotMember});
    // Empty values overwrite too, so the request has to carry all five, changed or not. The name
    // stays.
    Guild->Description = request.Description;
    Guild->Location = request.Location;
    Guild->Icons = request.Icons;
    Guild->Type = request.GuildType;
    Guild->RankRequirement = request.RequiredRank;
    return Say(S2C_GuildUpdateResponse{.GuildId = request.GuildId, .GuildState = Guild});
}

Answers Neighbours::Take(const C2S_GuildKick& request, const PlayerState& player) {
    if (!Guild) return Say(S2C_GuildKickResponse{.GuildId = request.GuildId, .Result = S2C_GuildKickResponse::ResultCode::NotLeader});
    // He leaves both lists before AnnounceMember, which tells the calls of those who remain. His
    // entry in people isn't touched here.
    std::erase_if(Guild->Members, [&](auto& member) { return member->PlayerId == request.KickedPlayerId.Get(); });
    std::erase(Guild->Leaders, request.KickedPlayerId.Get());
    return First(Say(S2C_GuildKickResponse{.GuildId = request.GuildId, .KickedPlayerId = request.KickedPlayerId, .GuildState = Guild}),
                 AnnounceMember(GuildFeedEntryType::kick, player, request.KickedPlayerId));
}

Answers Neighbours::Take(const C2S_GuildPromote& request, const PlayerState& player) {
    if (!Guild) return Say(S2C_GuildPromoteResponse{.GuildId = request.GuildId, .Result = S2C_GuildPromoteResponse::ResultCode::NotLeader});
    // Promoting a leader again adds nothing to the list, though it is announced once more.
    if (!std::ranges::count(Guild->Leaders, request.PromotedPlayerId.Get())) Guild->Leaders.push_back(request.PromotedPlayerId);
    return First(Say(S2C_GuildPromoteResponse{.GuildId = request.GuildId, .PromotedPlayerId = request.PromotedPlayerId},
                     S2C_GuildStateChanged{.GuildState = Guild}),
                 Announce(GuildFeedEntryType::promoted, player, request.PromotedPlayerId));
}

Answers Neighbours::Take(const C2S_GuildDemote& request, const PlayerState& player) {
    if (!Guild) return Say(S2C_GuildDemoteResponse{.GuildId = request.GuildId, .Result = S2C_GuildDemoteResponse::ResultCode::NotLeader});
    // For somebody who isn't a leader this changes nothing, and the answer is the same.
    std::erase(Guild->Leaders, request.DemotedPlayerId.Get());
    return First(Say(S2C_GuildDemoteResponse{.GuildId = request.GuildId, .DemotedPlayerId = request.DemotedPlayerId},
                     S2C_GuildStateChanged{.GuildState = Guild}),
                 Announce(GuildFeedEntryType::demoted, player, request.DemotedPlayerId));
}

Answers Neighbours::Take(const C2S_GuildJoinRequestApprove& request, const PlayerState& player) {
    using enum S2C_GuildJoinRequestApproveResponse::ResultCode;
    S2C_GuildJoinRequestApproveResponse answer{.GuildId = request.GuildId, .TargetPlayerId = request.TargetPlayerId};
    auto* person = Find(request.TargetPlayerId.Get());
    // The order of the tests counts: IsInGuild is false without a guild, so that is asked first,
    // and person has to be there before its id is read.
    answer.Result = !Guild ? NotMember : !person ? RequestExpired : IsInGuild(person->PlayerId.Get()) ? AlreadyMember : Success;
    if (answer.Result != Success) return Say(answer);
    Guild->Members.push_back(Member(*person, Now(), VictoriesOf(*person)));
    return First(Say(answer, S2C_GuildStateChanged{.GuildState = Guild}),
                 AnnounceMember(GuildFeedEntryType::join_request_approved, player, request.TargetPlayerId));
}

Answers Neighbours::Take(const C2S_GuildJoinRequestDeny& request, const PlayerState& player) {
    using enum S2C_GuildJoinRequestDenyResponse::ResultCode;
    S2C_GuildJoinRequestDenyResponse answer{.GuildId = request.GuildId, .TargetPlayerId = request.TargetPlayerId};
    // Turning somebody down changes no list of members and leaves just an entry in the feed.
    // Whether the person is known makes no difference.
    answer.Result = Guild ? Success : NotMember;
    return answer.Result == Success
               ? First(Say(answer), Announce(GuildFeedEntryType::join_request_denied, player, request.TargetPlayerId))
               : Say(answer);
}

Answers Neighbours::Take(const C2S_GuildChat& request, const PlayerState& player) {
    if (!Guild) return Say(S2C_GuildChatResponse{.GuildId = request.GuildId, .Result = S2C_GuildChatResponse::ResultCode::NotMember});
    // The words come back to the player through the feed update, not in the response.
    return First(Say(S2C_GuildChatResponse{.GuildId = request.GuildId}),
                 Announce(GuildFeedEntryType::chat, player, {}, request.Message));
}

Answers Neighbours::Take(const C2S_GuildFuseRequest& request, const PlayerState& player) {
    // A player has one call at a time: the new one replaces the old, along with the donations made
    // to it.
    std::erase_if(FuseRequests, [&](auto& old) { return old->RequesterId == player.Id; });
    FuseRequests.push_back(std::make_shared<GuildFuseRequest>(GuildFuseRequest{.RequesterId = player.Id,
                                                                                .CreatedAt = request.Time,
                                                                                .HeroId = request.HeroId,
                                                                                .HeroDataId = request.HeroDataId,
                                                                                .HeroLevel = request.HeroLevel,
                                                                                .RequiredExperience = request.RequiredExperience}));
    return Say(S2C_GuildFuseRequestUpdate{.GuildId = request.GuildId, .Request = FuseRequests.back()});
}

Answers Neighbours::Take(const C2S_GuildFuseDonate& request, const PlayerState&) {
    // The first call of the requester takes the gift. Donations and DonatedExperience have to
    // change together: gifts of 30 and 20 make two entries and raise the sum by 50. Without a
    // donation or a matching call there is no answer.
    for (auto& wanted : FuseRequests) {
        if (wanted->RequesterId.Get() != request.RequesterId.Get() || !request.Donation) continue;
        wanted->Donations.push_back(request.Donation);
        wanted->DonatedExperience += request.Donation->DonatedExperience;
        return Say(S2C_GuildFuseRequestUpdate{.GuildId = request.GuildId, .Request = wanted});
    }
    return {};
}

Answers Neighbours::Take(const C2S_GuildFuseCollect&, const PlayerState& player) {
    // Removed first, so that GuildCalls tells the list without it.
    std::erase_if(FuseRequests, [&](auto& request) { return request->RequesterId == player.Id.Get(); });
    return GuildCalls();
}

// The own kill count comes straight from the player, while the score of his guild holds what Meet
// last wrote into his member entry.
Answers Neighbours::Take(const C2S_GuildBossInfo&, const PlayerState& player) {
    auto [guilds, own] = RankedBy(&PublicGuildState::GuildBossEventScore);
    return Say(S2C_GuildBossInfo{.Leaderboard = guilds,
                                 .OwnGuildState = Guild ? PublicGuild(*Guild) : nullptr,
                                 .OwnGuildRank = own,
                                 .OwnKillCount = player.GuildBossKillCount});
}

// When another boss comes, the guild is rewarded for the last one.
Answers Neighbours::Take(const C2S_GuildBossHiding& request, const PlayerState&) {
    auto before = Pb::Read<PlayerState>(request.StateBefore.Get());
    // Without a guild or a kill there is no reward. Event and kills come from the state before the
    // change. The rank is the one Meet noted during the fight; ranking now would count the
    // neighbours' victories from the start of whichever event runs by the calendar.
    if (request.ResetKillCount && Guild && before.GuildBossKillCount > 0)
        BossRewards.push_back(std::make_shared<GuildBossEventProgress>(
            GuildBossEventProgress{.EventId = before.ActiveGuildBossEventId,
                                   .GuildId = Guild->Id,
                                   .GuildRank = BossRank,
                                   .Kills = before.GuildBossKillCount,
                                   .Status = GuildBossEventProgress::EventStatus::Finished}));
    return {};
}

Answers Neighbours::Take(const C2S_GuildBossGetUnclaimedRewards&, const PlayerState&) {
    return Say(S2C_GuildBossUnclaimedRewards{.Unclaimed = BossRewards});
}

// A reward waits in BossRewards until it is claimed here; entries with the same event id go
// together.
Answers Neighbours::Take(const C2S_GuildBossClaimReward& request, const PlayerState&) {
    std::erase_if(BossRewards, [&](auto& event) { return event->EventId == request.EventId.Get(); });
    return {};
}

}
