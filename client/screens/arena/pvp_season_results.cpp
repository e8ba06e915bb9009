/*
 * Finds out which season and league rewards are still unclaimed and hands them over one dialog at
 * a time. QueueResults puts ShowResults into the menu queue; ShowRewards then settles finished
 * seasons, or, if there are none, ShowLeagueRewards goes through the leagues of the running one.
 * The dialogs are sent through Ask, which claims on the player's answer and returns a routine that
 * lasts until the dialog closes, so the next one waits for it. The hold in results keeps the
 * sequence from being queued twice.
 */
#include "client/screens/arena/pvp_league_rewards_list.h"
#include "client/screens/arena/pvp_menu.h"
#include "client/screens/arena/pvp_season.h"
#include "client/screens/chests/rewards.h"
#include "client/screens/menu/menu_queue.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/pvp_data.h"
#include "engine/game/metagame.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// --- what waits ---

bool PvPSeason::IsOpen(const Pb::Game::PvPSeason& season) const {
    auto& id = season.SeasonId.Get();
    bool hasPrize = conf.pvpSeasons.Contains(PvPSeasonDataId(id));          // else nobody knows it any more
    return season.Status == Pb::Game::PvPSeason::SeasonStatus::Finished && hasPrize &&
           !std::ranges::count(metagame.PvPEngine->ClaimedPvPSeasons, id);
}

// Looks only at the player's league records of the running season; a league without a record was
// not reached and gives false. Leagues that unlock at 0 trophies count here, unlike in HasRewards.
bool PvPSeason::HasReward(const PvPLeagueDataId& id) const {
    auto& pvp = *metagame.PvPEngine;
    auto league = FindRecord(pvp.PvPLeagues(), &Pb::Game::PvPLeague::LeagueId, id);
    return league && !pvp.IsPvPLeagueClaimed(*league, pvp.PvPSeasonId());
}

bool PvPSeason::HasRewards() const {
    auto& pvp = *metagame.PvPEngine;
    auto isNoticed = [&](auto& league) {
        auto* data = conf.pvpLeagues.Find(PvPLeagueDataId(league->LeagueId.Get()));
        // A league that unlocks at 0 trophies is left out, because ShowLeagueRewards claims it
        // without a dialog and the player has nothing to see.
        return data && data->UnlockTrophies != 0 && !pvp.IsPvPLeagueClaimed(*league, pvp.PvPSeasonId());
    };
    return std::ranges::any_of(pvp.PvPLeagues(), isNoticed) || std::ranges::any_of(pvp.PvPSeasons(), [this](auto& season) { return IsOpen(*season); });
}

// Claims without a dialog whatever the season's record lists and is not claimed yet. A season or
// league that the configuration lacks is passed over. The stats are refreshed once, after the last
// claim.
void PvPSeason::ClaimLeagues(const Pb::Game::PvPSeason& season) {
    auto& pvp = *metagame.PvPEngine;
    auto* data = conf.pvpSeasons.Find(PvPSeasonDataId(season.SeasonId.Get()));
    for (auto& league : season.Leagues)
        if (auto* own = conf.pvpLeagues.Find(PvPLeagueDataId(league->LeagueId.Get())); data && own && !pvp.IsPvPLeagueClaimed(*league, data->Id))
            pvp.ClaimPvPLeagueUnlockRewards(*data, *own);
    hub.RefreshPlayerStats();
}

// --- one after the other ---

void PvPSeason::QueueResults() {
    // While a hold is out, further calls add nothing, so several changes in a row lead to one
    // showing.
    if (!results.Any()) meta.MenuQueue->Add(MainMenuPage::Arena, "PvPSeasonResultsUpdatedRoutine", ShowResults(results.Take()));
}

Routine PvPSeason::ShowResults(Hold queued) {
    // The hold is given back before the first wait. If it were kept to the end, a season change
    // during the dialogs would find results taken and would not be queued.
    queued = {};                                                            // what comes from now on is shown after this
    if (metagame.PvPEngine->PvPUnlocked()) co_await ShowRewards();
    meta.PvPMenu->RefreshMainMenuLeaderboards(false);
    hub.RefreshPlayerStats();
}

Routine PvPSeason::ShowRewards() {
    auto& pvp = *metagame.PvPEngine;
    auto seasons = pvp.PvPSeasons();                                        // answers of the server replace them meanwhile
    // Only the copy is thinned out; the engine's own list stays as it is.
    std::erase_if(seasons, [this](auto& season) { return !IsOpen(*season); });
    // The leagues of all finished seasons are claimed first and silently, so the dialogs that
    // follow are about the season's end alone.
    for (auto& season : seasons) ClaimLeagues(*season);
    if (seasons.empty()) {
        co_await ShowLeagueRewards();
        co_return;
    }
    co_yield Nothing;
    for (auto& season : seasons) {
        EngineLog.Debug("<color=orange>Claim Season End: {0}</color>", season->SeasonId);
        auto claim = SendPvPSeasonEndRewardsNotification(*season);
        co_yield claim.Wait();
    }
    // The list is read anew, since it may have been replaced while the dialogs were open, and
    // copied again because this loop waits too. Only the record of the running season passes the
    // check; its leagues are claimed before the start dialog, and the return ends the loop after
    // that one.
    for (auto& season : std::vector(pvp.PvPSeasons())) {
        auto* data = conf.pvpSeasons.Find(pvp.PvPSeasonId());
        if (!data || season->SeasonId != data->Id.StringValue()) continue;
        ClaimLeagues(*season);
        auto seen = SendPvPSeasonStartNotification(*data);
        co_yield seen.Wait();
        co_return;
    }
}

// Of the season that is still running. While the league bar moves they wait for it.
Routine PvPSeason::ShowLeagueRewards() {
    auto& pvp = *metagame.PvPEngine;
    meta.PvPMenu->ShowPage();                                               // first what others did meanwhile
    // Nothing has been claimed at this point, so the rewards stay open for a later run.
    if (meta.PvPMenu->IsMovingLeagueBar()) co_return;
    // A copy, because the loop waits for dialogs and the engine's list may change meanwhile. For
    // the same reason the season is looked up and the claim checked again on each pass.
    auto leagues = pvp.PvPLeagues();
    for (auto& league : leagues) {
        PvPLeagueDataId id(league->LeagueId.Get());
        auto* data = conf.pvpLeagues.Find(id);
        auto* season = conf.pvpSeasons.Find(pvp.PvPSeasonId());
        if (!data || !season || pvp.IsPvPLeagueClaimed(*league, season->Id)) continue;
        if (data->UnlockTrophies == 0) {
            pvp.ClaimPvPLeagueUnlockRewards(*season, *data);
            continue;
        }
        EngineLog.Debug("<color=orange>Unlock LeagueId: {0}</color>", id);
        auto claim = SendPvPLeagueUnlockNotification(season->Id, id);
        co_yield claim.Wait();
    }
}

// --- the dialogs ---

static Routine UntilClosed(Ref<Notification> dialog) {
    while (dialog && !dialog->IsClosing()) co_yield Nothing;
}

// The answer claims, if there is something to claim, and refreshes the stats. fill runs before Ask
// returns, so callers may capture locals by reference in it; claim is kept until the player
// answers and has to hold its values itself. Without a dialog fill is skipped, the answer runs at
// once and the returned routine ends immediately.
Running PvPSeason::Ask(std::string_view id, Action claim, const std::function<void(Object&)>& fill) {
    auto answer = [this, claim = std::move(claim)] {
        if (claim) claim();
        hub.RefreshPlayerStats();
    };
    auto dialog = hub.NotificationHandler->Send(NotificationDataId(id), {.Calls = {answer}, .AllowCancel = false, .ForceNew = true});
    if (dialog) fill(dialog->Owner());
    else answer();                                                          // the server may not know it, and the prize counts all the same
    return hub.Start("PvPSeasonDialog", UntilClosed(dialog));
}

// A part that the dialog's layout lacks is skipped, so the same helpers serve dialogs with
// different parts. RewardItems, in contrast, is used unchecked and has to exist in both reward
// dialogs.
static void Write(Object& dialog, std::string_view part, const std::string& text) {
    if (auto found = dialog.Search(part)) found->GetOrAdd<Text>().SetText(text);
}
static void ShowLeagueInfo(Object& dialog, const PvPLeagueData& league, const std::string& trophies) {
    Write(dialog, "LeagueName", league.Name());
    Write(dialog, "LeagueTrophies", trophies);
    if (auto icon = dialog.Search("LeagueIcon")) icon->GetOrAdd<Image>().Sprite = league.LeagueIcon;
}

Running PvPSeason::SendPvPLeagueUnlockNotification(const PvPSeasonDataId& seasonId, const PvPLeagueDataId& leagueId) {
    auto* season = conf.pvpSeasons.Find(seasonId);
    auto* league = conf.pvpLeagues.Find(leagueId);
    if (!season || !league) return {};
    // season and league are captured as pointers to configuration entries, since the parameters
    // are gone by the time the player answers.
    auto claim = [this, season, league] { metagame.PvPEngine->ClaimPvPLeagueUnlockRewards(*season, *league); };
    return Ask("PvP.LeagueUnlockRewards", claim, [&](Object& dialog) {
        ShowLeagueInfo(dialog, *league, Format("{0}+", league->UnlockTrophies));
        meta.Rewards->RefreshRewardItems(*dialog.Search("RewardItems"), PvPEngine::PvPLeagueUnlockRewardData(*league),
                                         {.Id = Format("PvPLeagueUnlockReward-{0}", leagueId), .Elements = {Elements::Fire}});
    });
}

Running PvPSeason::SendPvPSeasonEndRewardsNotification(const Pb::Game::PvPSeason& record) {
    auto* season = conf.pvpSeasons.Find(PvPSeasonDataId(record.SeasonId.Get()));
    // The league comes from the trophies in the finished season's record, not from the player's
    // present ones. The dialog shows that exact number, while the unlock dialog shows a threshold
    // such as 1200+.
    auto* league = metagame.PvPEngine->GetPvPLeagueData(record.Trophies);
    if (!season || !league) return {};
    auto claim = [this, season, league] { metagame.PvPEngine->ClaimPvPSeasonEndRewards(*season, *league); };
    return Ask("PvP.SeasonEndRewards", claim, [&](Object& dialog) {
        ShowLeagueInfo(dialog, *league, Format("{0}", record.Trophies));
        Write(dialog, "SeasonName", season->Name());
        meta.Rewards->RefreshRewardItems(*dialog.Search("RewardItems"), PvPEngine::PvPSeasonEndRewardData(*season, *league),
                                         {.Id = Format("PvPSeasonEndReward-{0}", season->Id), .Elements = {Elements::Fire}});
    });
}

Running PvPSeason::SendPvPSeasonStartNotification(const PvPSeasonData& season) {
    return Ask("PvP.SeasonStart", {}, [&](Object& dialog) {
        Write(dialog, "SeasonName", season.Name());
        Write(dialog, "SeasonEndTime", TimeLeft(Str::TimeFormat::TwoSignificant));
        Write(dialog, "SeasonDescription", season.Description());
        auto list = dialog.InChildren<PvPLeagueRewardsList>(true);
        if (!list) return;
        list->CenterToCurrent = false;
        // ShowRewards has already claimed these leagues when the dialog opens, so the list is told
        // to treat them as unclaimed for StartClaimRoutine. The settings are made before Init, and
        // the position is reset after it.
        list->ForceUnclaimed = true;
        list->ScrollSpeed = 0.2f;
        list->Init();
        list->Get<WexlScrollRect>()->ResetPosition();                       // the highest league first, then down to the own
        list->StartClaimRoutine();
    });
}

}
