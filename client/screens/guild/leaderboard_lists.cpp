#include "client/screens/guild/leaderboard_lists.h"

#include "client/missing.h"

namespace Qor::Client {

void LeaderboardList::Init() { Missing(); }
bool LeaderboardList::Populate() { return Missing(); }
void GuildBossLeaderboardList::Init(bool allowGuildInfo) { Missing(); }
bool GuildBossLeaderboardList::Populate() { return Missing(); }
void MazeLeaderboardList::Init() { Missing(); }
bool MazeLeaderboardList::Populate() { return Missing(); }
void TournamentLeaderboardList::Init(bool allowPlayerInfo) { Missing(); }
bool TournamentLeaderboardList::Populate() { return Missing(); }

}
