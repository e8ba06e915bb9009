#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

struct LeagueRewardRow;

// What each league gives, the highest on top. For a new season it can reveal one by one which are had already.
class PvPLeagueRewardsList : public DynamicScrollList {
public:
    PvPLeagueRewardsList();
    ~PvPLeagueRewardsList() override;
    static void RegisterTypes(Platform::Types& types);

    bool CenterToCurrent = true;                                            // opens where the player stands
    bool ForceUnclaimed = false;                                            // until the reveal comes to a row, it shows nothing

    void Init();
    void StartClaimRoutine();
    bool Populate() override;
private:
    using League = const Engine::PvPLeagueData*;
    void Show(const League& league, LeagueRewardRow& row, int32_t index);
    bool IsClaimed(const Engine::PvPLeagueDataId& league, bool& isKnown) const;
    Routine ClaimRoutine();
    Routine ScrollToItemAfterDelay(League league, float seconds);

    const std::unique_ptr<TemplateRows<League, LeagueRewardRow>> rows;
    ClientHandler* hub = nullptr;
    int32_t forceUnclaimedIndex = -1;                                       // rows above it are not revealed yet
    Platform::Running claiming;
};

}
