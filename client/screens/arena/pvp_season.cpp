/*
 * Fills the season screen: a head with name, description, time left and trophies, and below it the
 * page that belongs to the open tab. The constructor ties tab changes to OpenTab, which renews the
 * head first and then the page. The leaderboard is requested when the screen is opened, and
 * RefreshTimers starts its list again as long as that list is visible and empty. League rows are
 * made once, kept in Parts and refilled on later visits.
 */
#include "client/screens/arena/pvp_season.h"

#include "client/screens/arena/pvp_league_rewards_list.h"
#include "client/screens/guild/leaderboard_lists.h"
#include "client/screens/meta_client.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/texts.h"
#include "engine/config/config.h"
#include "engine/config/pvp_data.h"
#include "engine/game/metagame.h"
#include "engine/rules/arena/pvp_engine.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct PvPSeason::LeagueRow : ViewOf<PvPSeason::LeagueRow> {
    static inline const Strings Of{"Menu/PvPLeagueListLayout"};
    Link<Text> Name{*this, "LeagueName"}, Requirement{*this, "TrophyRequirement"};
    Link<Image> Icon{*this, "LeagueIcon"};
    Link<Object> Active{*this, "Active"}, Tiers{*this, "Active/Tiers"};
};

struct PvPSeason::Parts : ViewOf<PvPSeason::Parts> {
    static inline const Strings Of{"Screens/PvpSeason"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Text> Name{*this, "Name"}, Description{*this, "Description"}, EndTime{*this, "EndTime"}, League{*this, "LeaguesPage/LeagueName"};
    Links<Text> Trophies{*this, "Trophies"};
    Link<Image> Icon{*this, "LeaguesPage/LeagueIcon"};
    Link<ProgressBar> Bar{*this, "LeagueProgressBar"};
    Link<Object> LeagueList{*this, "LeagueList"};
    Link<TournamentLeaderboardList> Leaderboard{*this, "LeaderboardList"};
    Link<PvPLeagueRewardsList> Rewards{*this, "RewardsList"};
    std::vector<std::unique_ptr<LeagueRow>> Leagues;                        // the lowest first
};

void PvPSeason::RegisterTypes(Types& types) {
    PvPLeagueRewardsList::RegisterTypes(types);
}

PvPSeason::PvPSeason(MetaClient& client) : ClientBase(client, ScreenType::PvpSeason), parts(Bound<Parts>()) {
    OnBack(*parts->ScreenBackground, 100, [this] { screens.DisableWindow(); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) { OpenTab(tab.Id); });
}
PvPSeason::~PvPSeason() = default;

void PvPSeason::OpenPvPSeason(int32_t tab) {
    parts->Tabs->OpenTab(tab);
    metagame.PvPEngine->PvPLoadLeaderboard();
    screens.GoToScreen(ScreenType::PvpSeason);
}

std::string PvPSeason::TimeLeft(Str::TimeFormat format) const {
    auto& pvp = *metagame.PvPEngine;
    auto season = pvp.PvPSeasonId();
    if (season.IsEmpty()) return "";
    if (pvp.FinishingPvpSeason()) return Localized("pvp.finishingseason");
    // The remaining time is cut to INT32_MAX while it is still 64 bits wide; a larger value would
    // not survive the cast to int32_t.
    return FormatToTime(metagame, int32_t(std::min<int64_t>(pvp.GetPvPSeasonRemainingTime(season), INT32_MAX)), true, false, format);
}

void PvPSeason::RefreshTimers() {
    parts->EndTime->SetText(TimeLeft(Str::TimeFormat::TwoSignificant));
    if (parts->Leaderboard->Owner().Active() && parts->Leaderboard->GetElements().empty()) parts->Leaderboard->Init(true);     // it may have come
}

void PvPSeason::OpenTab(const std::string& tab) {
    auto& pvp = *metagame.PvPEngine;
    // The season can be missing from the configuration. Name and description are then emptied, so
    // that nothing of an earlier season stays on the screen.
    auto* season = conf.pvpSeasons.Find(pvp.PvPSeasonId());
    parts->Name->SetText(season ? season->Name() : "");
    parts->Description->SetText(season ? season->Description() : "");
    RefreshTimers();
    for (auto& text : parts->Trophies) text->SetText(pvp.PvPTrophies());
    if (tab == "Leagues") ShowLeagues();
    else if (tab == "Rewards") parts->Rewards->Init();
    else if (tab == "Leaderboard") parts->Leaderboard->Init(true);
}

// --- the way up: three leagues of one metal are one row, and each row reaches further than the one below ---

void PvPSeason::ShowLeagues() {
    auto& pvp = *metagame.PvPEngine;
    auto* current = pvp.GetCurrentPvPLeague();
    if (!current) return;
    parts->Icon->Sprite = current->LeagueIcon;
    parts->League->SetText(current->Name());
    parts->Bar->SetInstant(float(pvp.PvPTrophies()), float(current->Trophies), float(current->UnlockTrophies));

    constexpr size_t steps = 3;
    constexpr float narrowest = 330, margin = 50;
    // These are pointers into conf.pvpLeagues, not copies. The search for the player's step
    // compares addresses, so current has to point into the same table.
    std::vector<const PvPLeagueData*> leagues;
    for (auto& [id, league] : conf.pvpLeagues) leagues.push_back(&league);
    std::ranges::stable_sort(leagues, {}, &PvPLeagueData::UnlockTrophies);
    // Each row is wider than the one below by the same amount. With a parent 980 wide and nine
    // leagues this is (980 - 50 - 330) / 3 = 200, which gives rows of 330, 530 and 730. The max
    // keeps the divisor at 1 when there are fewer than three leagues.
    float widen = (parts->LeagueList->Parent()->Size().X - margin - narrowest) / float(std::max<size_t>(leagues.size() / steps, 1));
    for (size_t i = 0; i < leagues.size(); i += steps) {
        // own is the place of the current league within its group of three, or 3 if it is not
        // there; the size check lets the last group be incomplete. ShowLeague gets 3 - own: 3 for
        // the lowest step, 1 for the highest, 0 for a row without the current league.
        size_t place = i / steps, own = 0;
        while (own < steps && (i + own >= leagues.size() || leagues[i + own] != current)) own++;
        if (place == parts->Leagues.size()) {
            auto& row = *parts->Leagues.emplace_back(std::make_unique<LeagueRow>());
            row.Bind(world.The<Content>().Make(LeagueRow::Of.front(), *parts->LeagueList));
            // Rows are made from the lowest league upwards and each goes to the front, so the
            // highest ends up first among its siblings.
            row.Root().SetSiblingIndex(0);
        }
        ShowLeague(*leagues[i], *parts->Leagues[place], int32_t(steps - own), narrowest + float(place) * widen);
    }
}

void PvPSeason::ShowLeague(const PvPLeagueData& lowest, LeagueRow& row, int32_t currentTier, float width) {
    row.Name->SetText(lowest.MainLeagueName());
    row.Requirement->SetText(Format("{0}+", lowest.UnlockTrophies));
    row.Icon->Sprite = lowest.LeagueIcon;
    row.Active->SetActive(currentTier > 0);
    auto tiers = row.Tiers->Children();
    for (size_t i = 0; i < tiers.size(); i++) {
        // currentTier counts from the far end of the children: with three tiers, 3 marks index 0
        // and 1 marks index 2. For 0 nothing matches, because size - i is at least 1.
        bool isCurrent = int32_t(tiers.size() - i) == currentTier;
        tiers[i]->Search("Inactive")->SetActive(!isCurrent);
        tiers[i]->Search("Active")->SetActive(isCurrent);
    }
    row.Root().SetW(width);
}

}
