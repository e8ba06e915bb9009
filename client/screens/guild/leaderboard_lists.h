#pragma once

#include "client/ui/lists/dynamic_scroll_list.h"

namespace Qor::Client {

class LeaderboardList : public DynamicScrollList {                          // guilds by PvP trophies
public:
    void Init();
    bool Populate() override;
};

class GuildBossLeaderboardList : public DynamicScrollList {                 // guilds by boss kills
public:
    void Init(bool allowGuildInfo);
    bool Populate() override;
};

class MazeLeaderboardList : public DynamicScrollList {                      // players in the maze
public:
    void Init();
    bool Populate() override;
};

class TournamentLeaderboardList : public DynamicScrollList {                // players of the PvP season
public:
    void Init(bool allowPlayerInfo);
    bool Populate() override;
};

}
