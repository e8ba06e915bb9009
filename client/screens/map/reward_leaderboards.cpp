/*
 * Turns the dungeon reward screen from one page to the next: to the guild boss's leaderboard, the
 * PvP leaderboard or the second PvP content. Each of these ends in Show, which swaps the two pages
 * and starts the cue and the sound. The leaderboards open at once, whereas ShowPvP only leaves a
 * function in DungeonReward's NextPage and waits.
 */
#include "client/screens/map/reward_leaderboards.h"

#include "client/screens/guild/leaderboard_lists.h"
#include "client/screens/map/dungeon_reward.h"
#include "client/screens/meta_client.h"
#include "engine/game/metagame.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct RewardLeaderboards::Parts : ViewOf<RewardLeaderboards::Parts> {
    static inline const Strings Of{"Screens/DungeonReward"};
    Link<Object> GuildLeaderboard{*this, "GuildLeaderboard"}, PvPContent02{*this, "PvPContent02"}, MilestoneRewards{*this, "MilestoneRewards"},
        PvPContent01{*this, "PvPContent01"}, PvPLeaderboard{*this, "PvPLeaderboard"}, Buttons{*this, "Buttons"};
    Link<GuildBossLeaderboardList> GuildList{*this, "GuildLeaderboardList"};
    Link<TournamentLeaderboardList> PvPList{*this, "PvPLeaderboardList"};
    Link<Text> GuildRank{*this, "GuildLeaderboard/Position"}, WayOn{*this, "HomeButton/WayOn"};
    Cue Leaderboard{*this, "ShowLeaderboard"}, PvPContent2{*this, "ShowPvPContent2"};
};
RewardLeaderboards::RewardLeaderboards(MetaClient& client) : ClientBase(client, ScreenType::DungeonReward), parts(Bound<Parts>()) {}
RewardLeaderboards::~RewardLeaderboards() = default;

void RewardLeaderboards::Init() { parts->GuildList->Init(false); }

void RewardLeaderboards::Show(Object& page, Object& before, Cue& appears) {
    before.SetActive(false);
    page.SetActive(true);
    appears.Go();
    world.The<Audio>().Play("UITransition", {.Variation = "Short"});
}

void RewardLeaderboards::ShowGuildBoss() {
    // Only a guild member's rank is looked up. Others get 0, and a rank below 1 is shown as a
    // dash.
    int32_t rank = metagame.GuildEngine->IsGuildMember() ? metagame.GuildBossEngine->GuildBossLeaderboardRank() : 0;
    parts->GuildRank->SetText(rank < 1 ? "-" : Format("{0}", rank));
    parts->WayOn->SetText(Localized("reward.toboss"));
    Show(*parts->GuildLeaderboard, *parts->MilestoneRewards, parts->Leaderboard);
}

void RewardLeaderboards::ShowPvPLeaderboard() {
    parts->PvPList->Init(false);
    Show(*parts->PvPLeaderboard, *parts->PvPContent02, parts->Leaderboard);
}

Routine RewardLeaderboards::ShowPvP() {
    // A reference to the field itself, because the loop below waits for it to become empty and a
    // copy would never change. The function doesn't empty it, so that is up to the one who calls
    // it.
    auto& next = meta.DungeonReward->NextPage;
    next = [this] {
        parts->Buttons->SetActive(false);
        Show(*parts->PvPContent02, *parts->PvPContent01, parts->PvPContent2);
    };
    while (next) co_yield Nothing;
}

}
