#pragma once

#include "client/screens/meta_client.h"
#include "client/ui/widgets/progress_bar.h"
#include "core/routine.h"
#include "platform/scene/view.h"

namespace Qor::Client {

// A league's medal, and the trophies between its borders. What a victory adds shines first, then the bar follows.
struct LeagueBar : Platform::ViewOf<LeagueBar> {
    static inline const Platform::Strings Of{"Pages/PvPMenu", "Pages/PvPResult"};
    Platform::Link<ProgressBar> Bar{*this, "PvPLeagueProgressBar"}, Gain{*this, "PvPLeagueSubBar"};
    Platform::Link<Platform::Object> Glow{*this, "PvPLeagueProgressBarEffect"};
    Platform::Link<Platform::Image> Icon{*this, "PvPLeagueIcon"};
    Platform::Link<Platform::Text> Name{*this, "PvPLeagueName"}, Tier{*this, "PvPLeagueTier", Platform::Optional};

    void Show(const Engine::PvPLeagueData& league, int32_t trophies);
    // Into another league when the trophies lead there, with its reward first. A skip, which only the caller clears, ends a move.
    Routine Win(MetaClient& meta, int32_t before, int32_t trophies, bool& skip, bool isHeard);
    Routine Lose(MetaClient& meta, int32_t before, int32_t trophies, const bool& skip);
private:
    void ShowGain(const Engine::PvPLeagueData& league, int32_t trophies);
    void SetGainAlpha(float alpha);
    Routine Fill(const Engine::PvPLeagueData& league, int32_t trophies, const bool& skip);
};

}
