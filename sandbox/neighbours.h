#pragma once

#include "protocol/codec.h"
#include "protocol/config.h"
#include "protocol/messages.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Sandbox {

struct ServerMessage {
    uint32_t Id;
    std::string Record;
};
using Answers = std::vector<ServerMessage>;

template<class... Messages>
Answers Say(const Messages&... messages) { return {{Messages::MessageId, Pb::Write(messages)}...}; }

std::shared_ptr<Pb::Game::Timestamp> At(int64_t time);
extern std::function<int64_t()> Now;                                        // the server's clock; a test puts its own here

// The other players of the small game, and how one player stands with them: friends, a guild, the arena. They answer every
// request in the player's favour and forget everything when the server ends.
class Neighbours {
public:
    using PlayerState = Pb::Game::PlayerState;
    Neighbours(std::string_view people, const Pb::Config::GameConfig& config);      // people as S2C_PvPLeaderboardResponse; may be empty
    Neighbours Copy() const;                                                // with records of its own

    std::shared_ptr<Pb::Game::GuildState> Guild;                            // null without one

    Answers Take(const Pb::Messages::C2S_GameStarted&, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_GetPlayerInfo& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsRefresh&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsInvite& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsAccept& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsRemove& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsCollectHonor& request, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_GuildInfo& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildPublicInfo& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildLeaderboard&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPGuildLeaderboard&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildCreate& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildJoin& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildJoinRequest& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildLeave& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildUpdate& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildKick& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildChat& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildFuseRequest& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildFuseDonate& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildFuseCollect&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildBossInfo& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildBossGetUnclaimedRewards&, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_PvPRefreshOpponents&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPBattleStart& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPBattleResult& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPLeaderboard&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPSeasonFinish&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPSeasonClaimRewards&, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_MazeLeaderboard& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_MazeSectionStats& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_MazeReviveRequest& request, const PlayerState& player);
private:
    using Person = Pb::Game::PvPPlayerInfo;
    const Person* Find(std::string_view id) const;
    Pb::Messages::S2C_FriendsRefreshed Friendships() const;
    std::shared_ptr<Pb::Game::GuildState> Emberwatch() const;               // the guild that is there already
    std::shared_ptr<Pb::Game::PublicGuildState> PublicGuild(const Pb::Game::GuildState& guild) const;
    std::vector<std::shared_ptr<Pb::Game::PublicGuildState>> AllGuilds() const;
    Answers EnterGuild(std::shared_ptr<Pb::Game::GuildState> guild, const PlayerState& player);
    std::shared_ptr<Pb::Game::GuildFeedEntry> FeedEntry(Pb::Game::GuildFeedEntryType type, std::string_view player, const std::string& name,
                                                        const std::string& message = "") const;
    void ChangeSeason();
    std::vector<std::shared_ptr<Pb::Game::PvPSeason>> Seasons() const;
    void FindOpponents();

    std::vector<std::shared_ptr<Person>> people;
    std::vector<std::string> friends;
    std::map<std::string, int64_t> honorCollected;                          // when, by friend
    std::vector<std::shared_ptr<Pb::Game::GuildFuseRequest>> fuseRequests;
    std::vector<std::shared_ptr<Pb::Config::PvPSeasonData>> calendar;
    std::shared_ptr<Pb::Game::PvPSeason> season, lastSeason;                // null where the calendar has none
    std::shared_ptr<Pb::Game::PvPBattle> battle;                            // the last one
    std::string bossEvent;
    int32_t battles = 0;
};

}
