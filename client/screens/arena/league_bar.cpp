/*
 * Shows a league's trophy bar and moves it when the count changes. Win and Lose share one path:
 * take the league of the old count, fill to the new count or that league's border, and if the
 * border was passed, show the league of the new count and fill the rest. That league is looked up
 * directly, so a jump over several leagues still swaps the bar once.
 */
#include "client/screens/arena/league_bar.h"

#include "client/screens/arena/pvp_season.h"
#include "client/shell/client_handler.h"
#include "engine/config/pvp_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/arena/pvp_engine.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

void LeagueBar::Show(const PvPLeagueData& league, int32_t trophies) {
    Icon->Sprite = league.LeagueIcon;
    Name->SetText(league.Name());
    if (Tier) Tier->SetText(Str::ToRomanNumeral(league.Tier));
    // The bar runs between the league's own borders: 600 trophies in a league from 400 to 800
    // stand at half.
    Bar->SetInstant(float(trophies), float(league.Trophies), float(league.UnlockTrophies));
    ShowGain(league, 0);
    SetGainAlpha(0);
    Glow->SetActive(false);
}

void LeagueBar::ShowGain(const PvPLeagueData& league, int32_t trophies) {
    Gain->SetInstant(float(trophies), float(league.Trophies), float(league.UnlockTrophies));
}
void LeagueBar::SetGainAlpha(float alpha) {
    if (auto bar = Gain->FillBar()) bar->Owner().GetOrAdd<VisibilityGroup>().Alpha = alpha;
}

Routine LeagueBar::Fill(const PvPLeagueData& league, int32_t trophies, const bool& skip) {
    // With skip already set when the fill begins, the bar goes to its end without waiting a frame.
    if (skip) Bar->SetInstant(float(trophies), float(league.Trophies), float(league.UnlockTrophies));
    else co_await Bar->FillProgressBarRoutine(float(trophies), float(league.Trophies), false, float(league.UnlockTrophies));
}

Routine LeagueBar::Win(MetaClient& meta, int32_t before, int32_t trophies, bool& skip, bool isHeard) {
    auto& pvp = *meta.Hub.Game.Metagame().PvPEngine;
    auto& audio = meta.Hub.World.The<Audio>();
    const std::string sounds[]{"PvPBarFill", "UITinkle"};
    auto& league = *pvp.GetPvPLeagueData(before);
    // Cut at the border: from 780 to 830 in a league ending at 800, this part shows 800 and the
    // next league shows the remaining 30.
    ShowGain(league, std::min(trophies, league.Trophies));
    skip = false;
    for (float time = 0; time < 1 && !skip;) {
        time += meta.Hub.World.Time.Delta;
        SetGainAlpha(std::min(time, 1.0f));
        co_yield Nothing;
    }
    SetGainAlpha(1);
    Glow->SetActive(true);
    if (isHeard)
        for (auto& sound : sounds) audio.Play(sound);
    co_await Fill(league, std::min(trophies, league.Trophies), skip);
    Glow->SetActive(false);
    if (isHeard)
        for (auto& sound : sounds) audio.Stop(sound);
    auto& next = *pvp.GetPvPLeagueData(trophies);
    // Also ends here when the count reaches the border but the lookup gives the same league, so
    // there is none to move into.
    if (trophies < league.Trophies || next == league) co_return;

    if (meta.PvPSeason->HasReward(next.Id)) {
        // The reward is waited for before the new league replaces the old one on the bar.
        auto claim = meta.PvPSeason->SendPvPLeagueUnlockNotification(pvp.PvPSeasonId(), next.Id);
        co_yield claim.Wait();
    }
    Show(next, next.UnlockTrophies);
    ShowGain(next, trophies);
    SetGainAlpha(1);
    Glow->SetActive(true);
    co_await Fill(next, trophies, skip);
    Glow->SetActive(false);
}

Routine LeagueBar::Lose(MetaClient& meta, int32_t before, int32_t trophies, const bool& skip) {
    auto& pvp = *meta.Hub.Game.Metagame().PvPEngine;
    auto& league = *pvp.GetPvPLeagueData(before);
    // Falling from 410 to 380 in a league that begins at 400 stops at 400 first; the lower league
    // then starts full and falls to 380. Exactly 400 stays in the league.
    co_await Fill(league, std::max(trophies, league.UnlockTrophies), skip);
    if (trophies >= league.UnlockTrophies) co_return;
    auto& lower = *pvp.GetPvPLeagueData(trophies);
    Show(lower, lower.Trophies);
    co_await Fill(lower, std::max(trophies, lower.UnlockTrophies), skip);
}

}
