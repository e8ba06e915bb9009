/*
 * Lists the configured leagues with their rewards, and can reveal step by step which ones are
 * claimed. Init supplies the hub, without which Populate builds nothing. Show draws a row from the
 * engine's records but holds back the claimed mark while the row's index is below
 * forceUnclaimedIndex. ClaimRoutine lowers that index and refreshes after each step, so the marks
 * appear from the bottom row upwards.
 */
#include "client/screens/arena/pvp_league_rewards_list.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "engine/config/config.h"
#include "engine/config/pvp_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "platform/content/animator.h"
#include "platform/ui/text.h"

#include <limits>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct LeagueRewardRow : ViewOf<LeagueRewardRow> {
    static inline const Strings Of{"Menu/PvPLeagueRewardLayout"};
    Link<Text> Name{*this, "LeagueName"}, Requirement{*this, "LeagueTrophyRequirement"};
    Link<Image> Icon{*this, "LeagueIcon"};
    Link<Object> ActiveBG{*this, "ActiveBG"}, ClaimedOverlay{*this, "ClaimedOverlay"}, UnlockRewards{*this, "UnlockRewards"}, EndRewards{*this, "EndRewards"};
    Cue Claim{*this, "Claim"};
};

void PvPLeagueRewardsList::RegisterTypes(Types& types) {
    types.Add<PvPLeagueRewardsList>("PvPLeagueRewardsList");
}

PvPLeagueRewardsList::PvPLeagueRewardsList()
    : rows(std::make_unique<TemplateRows<League, LeagueRewardRow>>(*this, [this](auto& league, auto& row, int32_t index) { Show(league, row, index); })) {}
PvPLeagueRewardsList::~PvPLeagueRewardsList() = default;

void PvPLeagueRewardsList::Init() {
    hub = ClientHandler::Of(World());
    // The hub must be set by now, and the scroll below needs the rows this builds.
    Refresh();
    if (CenterToCurrent) ScrollToItem(hub->Game.Metagame().PvPEngine->GetCurrentPvPLeague(), true);
}

bool PvPLeagueRewardsList::Populate() {
    if (!hub) return false;
    // The trophies are negated as the sort key, so the league that needs the most comes first.
    // Rows keep pointers into the configuration, not copies.
    for (auto& [id, league] : hub->Game.Configs().pvpLeagues) AddItem(*rows, &league, -league.UnlockTrophies);
    return true;
}

// Without a record for the league, isKnown is false and so is the result. A claim is checked
// against the current season.
bool PvPLeagueRewardsList::IsClaimed(const PvPLeagueDataId& id, bool& isKnown) const {
    auto& pvp = *hub->Game.Metagame().PvPEngine;
    auto own = FindRecord(pvp.PvPLeagues(), &Pb::Game::PvPLeague::LeagueId, id);
    isKnown = own != nullptr;
    return own && pvp.IsPvPLeagueClaimed(*own, pvp.PvPSeasonId());
}

void PvPLeagueRewardsList::Show(const League& league, LeagueRewardRow& row, int32_t index) {
    auto& pvp = *hub->Game.Metagame().PvPEngine;
    row.Name->SetText(league->Name());
    row.Icon->Sprite = league->LeagueIcon;
    row.Requirement->SetText(Format("{0}+", league->UnlockTrophies));
    row.ActiveBG->SetActive(league == pvp.GetCurrentPvPLeague());

    // The order of these matters: IsClaimed fills isKnown, which isHidden then reads. With the
    // index at 3, rows 0 to 2 are still held back and rows 3 and beyond show their state.
    bool isKnown, isClaimed = IsClaimed(league->Id, isKnown), isHidden = !isKnown || (ForceUnclaimed && index < forceUnclaimedIndex);
    // Read before the overlay is switched below, since it asks whether the overlay was still off.
    // That way the cue plays as a row turns claimed and not again at each later refresh.
    bool appears = claiming && isClaimed && !isHidden && !row.ClaimedOverlay->ActiveSelf();
    row.ClaimedOverlay->SetActive(isClaimed && !isHidden);
    if (appears) row.Claim.Go();

    auto& rewards = *hub->MetaClient->Rewards;
    RewardItemOptions options{.Elements = {Elements::Fire}, .RefreshType = RewardItemRefreshType::ToggleTiered};
    options.Id = Format("PvPLeagueUnlockReward-{0}", league->Id);
    rewards.RefreshRewardItems(*row.UnlockRewards, PvPEngine::PvPLeagueUnlockRewardData(*league), options);
    auto* season = hub->Game.Configs().pvpSeasons.Find(pvp.PvPSeasonId());
    if (!season) return;
    options.Id = Format("PvPLeagueSeasonEndReward-{0}", league->Id);
    rewards.RefreshRewardItems(*row.EndRewards, PvPEngine::PvPSeasonEndRewardData(*season, *league), options);
}

// --- the reveal, from the lowest league upwards ---

void PvPLeagueRewardsList::StartClaimRoutine() {
    // A reveal already running is not started twice, as both would lower the same index.
    if (!claiming && ActiveAndEnabled()) claiming = Run(ClaimRoutine());
}

Routine PvPLeagueRewardsList::ClaimRoutine() {
    constexpr float firstPause = 1, step = 0.2f, untilScroll = 0.5f;
    struct Ending {                                                         // also when the list is closed meanwhile
        int32_t& Index;
        ~Ending() { Index = -1; }
    } ending{forceUnclaimedIndex};
    // How many rows there will be is not known yet, so with ForceUnclaimed set this holds back all
    // of them while the list is built.
    forceUnclaimedIndex = std::numeric_limits<int32_t>::max();
    Refresh();
    do co_yield Nothing;
    while (GetElements().empty());
    // With 5 rows it starts at 5, all held back. The first step makes it 4 and frees the last row,
    // 0 frees the top one, and -1 ends the loop.
    forceUnclaimedIndex = int32_t(GetElements().size());
    co_yield WaitSeconds(firstPause);
    Run(ScrollToItemAfterDelay(hub->Game.Metagame().PvPEngine->GetCurrentPvPLeague(), untilScroll));
    while (forceUnclaimedIndex >= 0) {
        co_yield WaitSeconds(step);
        forceUnclaimedIndex--;
        Refresh();
    }
    co_yield Nothing;
}

Routine PvPLeagueRewardsList::ScrollToItemAfterDelay(League league, float seconds) {
    co_yield WaitSeconds(seconds);
    ScrollToItem(league, false);
}

}
