/*
 * Ranks guilds, players and leagues in scrolling lists of one shape: Init and Populate are the
 * entry points, and rows pairs an item type with the row type that Show fills. Two of the lists
 * use the data itself as their item. The other three use a string and keep an ordered map from
 * string to data beside the rows. Row types are only forward declared, so includers need none of
 * their details.
 */
#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "core/ordered_map.h"
#include "engine/foundation/ids.h"
#include "protocol/fwd.h"

namespace Qor::Client {

struct GuildRankRow;
struct GuildBossRankRow;
struct MazeRankRow;
struct SeasonRankRow;
struct LeagueRow;

void RegisterLeaderboardLists(Platform::Types& types);

// Each opens where the player, or the player's guild, stands.
class LeaderboardList : public DynamicScrollList {                          // guilds by PvP trophies
public:
    LeaderboardList();
    // Defined out of line because deleting rows can need the complete GuildRankRow, which is
    // unknown here; the same holds for the other lists.
    ~LeaderboardList() override;
    void Init();
    bool Populate() override;
private:
    using Guild = std::shared_ptr<Pb::Game::PublicGuildState>;
    void Show(const Guild& guild, GuildRankRow& row, int32_t index);
    // The const unique_ptr cannot be reseated, and it keeps the list from being copied or moved.
    const std::unique_ptr<TemplateRows<Guild, GuildRankRow>> rows;
    ClientHandler* hub = nullptr;
};

class GuildBossLeaderboardList : public DynamicScrollList {                 // guilds by boss kills
public:
    GuildBossLeaderboardList();
    ~GuildBossLeaderboardList() override;
    void Init(bool allowGuildInfo);
    bool Populate() override;
private:
    void Show(const std::string& guild, GuildBossRankRow& row, int32_t index);
    const std::unique_ptr<TemplateRows<std::string, GuildBossRankRow>> rows;
    // Items are plain strings, so a guild's state has to be found by key: a string without an
    // entry here has no state to show.
    OrderedMap<std::string, std::shared_ptr<Pb::Game::PublicGuildState>> guilds;
    ClientHandler* hub = nullptr;
    bool allowGuildInfo = false;
};

class MazeLeaderboardList : public DynamicScrollList {                      // players in the maze
public:
    MazeLeaderboardList();
    ~MazeLeaderboardList() override;
    void Init();
    bool Populate() override;
private:
    void Show(const std::string& player, MazeRankRow& row, int32_t index);
    const std::unique_ptr<TemplateRows<std::string, MazeRankRow>> rows;
    OrderedMap<std::string, std::shared_ptr<Pb::Game::MazeLeaderboardEntry>> entries;
    ClientHandler* hub = nullptr;
};

class TournamentLeaderboardList : public DynamicScrollList {                // players of the PvP season
public:
    TournamentLeaderboardList();
    ~TournamentLeaderboardList() override;
    void Init(bool allowPlayerInfo);
    bool Populate() override;
private:
    void Show(const std::string& player, SeasonRankRow& row, int32_t index);
    const std::unique_ptr<TemplateRows<std::string, SeasonRankRow>> rows;
    OrderedMap<std::string, std::shared_ptr<Pb::Game::PvPPlayerInfo>> players;
    ClientHandler* hub = nullptr;
    bool allowPlayerInfo = false;
};

class TournamentRewardsList : public DynamicScrollList {                    // the leagues themselves, the highest first
public:
    TournamentRewardsList();
    ~TournamentRewardsList() override;
    void Init();
    bool Populate() override;
private:
    using League = const Engine::PvPLeagueData*;
    // League is a raw pointer that owns nothing, so the league data must outlive the items that
    // point to it.
    void Show(const League& league, LeagueRow& row);
    const std::unique_ptr<TemplateRows<League, LeagueRow>> rows;
    ClientHandler* hub = nullptr;
};

}
