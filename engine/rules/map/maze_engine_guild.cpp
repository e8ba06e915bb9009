/*
 * Keeps what the server reports about the maze beyond the player's own run: rewards that guild
 * members have earned for each other, the leaderboard and the statistics of sections. The Load
 * methods send a request and return at once; the answer comes later as an action, which
 * HandleMazeAction passes to the Handle overload for its type. That overload updates the stored
 * records and posts an event, upon which listeners can read them through the getters. Records are
 * held by shared pointer, so a getter hands out the stored object itself and not a copy.
 */
#include "core/dispatch.h"
#include "core/log.h"
#include "core/ordered_map.h"
#include "engine/config/dungeon_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

Routine MazeEngine::HandleMazeAction(const MazeAction& action) {
    // The trailing return type takes the lambda out of consideration for action types that no
    // Handle overload accepts, where a plain body would fail to compile.
    Dispatch(AllActions(), action, [&](const auto& own) -> decltype(Handle(own)) { Handle(own); });
    co_return;
}

// In place of the last one of the same key, else at the end. True for a new one.
template<class Record, class SameKey>
static bool Store(std::vector<std::shared_ptr<Record>>& list, const std::shared_ptr<Record>& record, SameKey sameKey) {
    // Searched from the end, so if a list from the server holds a key twice, the later record is
    // the one replaced.
    auto known = std::find_if(list.rbegin(), list.rend(), [&](auto& old) { return sameKey(*old, *record); });
    // Kept in a variable because push_back may move the elements, after which known must not be
    // compared any more.
    bool isNew = known == list.rend();
    if (isNew) list.push_back(record);
    else *known = record;
    return isNew;
}

// --- rewards that a member has earned for all ---

using Reward = Pb::Game::MazeGuildReward;

// Gives an empty list to a player without a guild, even while rewards are still stored. The rest
// must name a section that the configuration knows and list the player among those who have yet to
// claim.
std::vector<std::shared_ptr<Reward>> MazeEngine::GetGuildRewards() const {
    std::vector<std::shared_ptr<Reward>> claimable;
    if (metagame.GuildEngine->IsGuildMember())
        std::ranges::copy_if(guildRewards, std::back_inserter(claimable), [&](auto& reward) {
            int32_t section = GetSectionIndex(MazeDataId(reward->MazeId.Get()), SectionDataId(reward->SectionId.Get()));
            return section >= 0 && ContainsId(reward->MemberIds, player.Id());          // that of an older maze may be gone
        });
    return claimable;
}

std::vector<std::vector<std::shared_ptr<Reward>>> MazeEngine::GetBundledGuildRewards() const {
    OrderedMap<std::string, std::vector<std::shared_ptr<Reward>>> byRewarder;
    // A bundle comes into being with its first reward, so none is empty. Rewards of one member
    // from several mazes share a bundle.
    for (auto& reward : GetGuildRewards()) byRewarder[reward->RewarderId].push_back(reward);
    std::vector<std::vector<std::shared_ptr<Reward>>> bundles;
    for (auto& [rewarder, rewards] : byRewarder) bundles.push_back(rewards);
    return bundles;
}

bool MazeEngine::TryClaimMazeGuildReward(const PlayerId& rewarder, const MazeDataId& maze, const SectionDataId& section) {
    EngineLog.Debug("TryClaimMazeGuildReward. RewarderId: {0}, MazeId: {1}, SectionId: {2}", rewarder, maze, section);
    // Searching the claimable rewards and not the stored ones brings in the checks for guild,
    // section and player, so the index below is not -1.
    auto claimable = GetGuildRewards();
    auto found = std::ranges::find_if(claimable, [&](auto& reward) {
        return reward->RewarderId == rewarder.StringValue() && reward->MazeId == maze.StringValue() &&
               reward->SectionId == section.StringValue();
    });
    if (found == claimable.end()) return false;

    int32_t index = GetSectionIndex(maze, section);
    // Has to precede both gifts and the removal of the id, or the state sent as the one from
    // before would already contain the claim.
    auto before = player.StateBefore();
    auto& amounts = GetMazeRewards(maze, index);
    Econ econ{TrackingSource::maze, "maze_section_complete", Format("{0}", index), TargetCategory::maze_section};
    player.GiveMazePoints(amounts.SectionGuildMazePoints, econ);
    player.GiveFreeGems(amounts.SectionGuildGems, econ);
    // This changes the stored record, which the claimable list shares. The reward is thereby gone
    // from GetGuildRewards before the server answers, and a second claim returns false; for the
    // other members the record stays as it is.
    std::erase((*found)->MemberIds, player.Id().StringValue());
    Pb::Messages::C2S_MazeGuildRewardClaim request;
    request.RewarderId = rewarder.StringValue();
    request.MazeId = maze.StringValue();
    request.SectionId = section.StringValue();
    SendChange(std::move(before), std::move(request));
    return true;
}

void MazeEngine::Handle(const MazeGuildRewardsInitAction& action) {
    // Replaces the whole list, unlike the update below, which touches one record. No notice is
    // shown for rewards that come this way.
    guildRewards = action.Rewards;
    Post(std::make_shared<GuildFeedUpdatedEvent>());
}

void MazeEngine::Handle(const MazeGuildRewardUpdateAction& action) {
    auto& reward = action.Reward;
    if (!reward) return;
    bool isNew = Store(guildRewards, reward, [](auto& a, auto& b) {
        return a.RewarderId == b.RewarderId && a.MazeId == b.MazeId && a.SectionId == b.SectionId;
    });
    // An update to a known reward, such as one with fewer members left to claim it, stays silent.
    // So does a new one that the player has no share in.
    if (isNew && ContainsId(reward->MemberIds, player.Id())) Tell("Maze.GuildRewardReceived", {NameOfPlayer(reward->RewarderId)});
    Post(std::make_shared<GuildFeedUpdatedEvent>());
}

// --- leaderboard ---

bool MazeEngine::IsLeaderboardValid() const { return leaderboard && leaderboard->MazeId == GetCurrentMazeId().StringValue(); }

// Sends nothing between mazes. The answer arrives as a MazeLeaderboardUpdateAction.
void MazeEngine::LoadLeaderboard() {
    if (auto maze = GetCurrentMazeId(); !maze.IsEmpty()) dispatcher.Send(Pb::Messages::C2S_MazeLeaderboard{.MazeId = maze.StringValue()});
}

// One line for each entry, such as "Ann - 12", with the player's id where no info came along. The
// line break is put before an entry, so the text neither starts nor ends with one.
static std::string Describe(const Pb::Game::MazeLeaderboard& leaderboard) {
    std::string text;
    for (auto& entry : leaderboard.Entries)
        text +=
            Format("{0}{1} - {2}", text.empty() ? "" : "\n", entry->Info ? entry->Info->Name : entry->PlayerId, entry->DungeonsCompleted);
    return text;
}

void MazeEngine::Handle(const MazeLeaderboardUpdateAction& action) {
    using Result = Pb::Messages::S2C_MazeLeaderboard::ResultCode;
    // A failure leaves the last leaderboard and rank in place and posts no event.
    if (auto result = Result(action.Result); result != Result::Success)
        return EngineLog.Debug("MazeLeaderboardUpdate Failed, reason: {0}", result);
    leaderboardRank = action.OwnRank;
    // A success without a leaderboard is stored as an empty one, since the lines below dereference
    // it and the getter promises null just until the first has come.
    leaderboard = action.Leaderboard ? action.Leaderboard : std::make_shared<Pb::Game::MazeLeaderboard>();
    EngineLog.Debug("Leaderboard (rank: {0}) ({1}): {2}", leaderboardRank, leaderboard->Entries.size(), Describe(*leaderboard));
    Post(std::make_shared<MazeLeaderboardUpdatedEvent>());
}

// --- which heroes a section is won with ---

std::shared_ptr<Pb::Game::MazeStats> MazeEngine::GetStats(const SectionDataId& section) const {
    auto maze = GetCurrentMazeId();
    // Entries of earlier mazes stay in the list, so the section alone would not be enough to go
    // by.
    for (auto& entry : stats)
        if (entry->MazeId == maze.StringValue() && entry->SectionId == section.StringValue()) return entry;
    return nullptr;
}

void MazeEngine::LoadStats(const SectionDataId& section) {
    auto maze = GetCurrentMazeId();
    if (maze.IsEmpty() || section.IsEmpty()) return;
    dispatcher.Send(Pb::Messages::C2S_MazeSectionStats{.MazeId = maze.StringValue(), .SectionId = section.StringValue()});
}

void MazeEngine::Handle(const MazeStatsUpdateAction& action) {
    using Result = Pb::Messages::S2C_MazeSectionStats::ResultCode;
    if (auto result = Result(action.Result); result != Result::Success)
        return EngineLog.Debug("MazeStatsUpdate Failed, reason: {0}", result);
    if (!action.Stats) return;
    // Loading a section again replaces its entry, so the list holds one for each pair of maze and
    // section.
    Store(stats, action.Stats, [](auto& a, auto& b) { return a.MazeId == b.MazeId && a.SectionId == b.SectionId; });
    Post(std::make_shared<MazeStatsUpdatedEvent>());
}

}
