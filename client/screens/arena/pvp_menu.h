#pragma once

#include "client/screens/client_base.h"
#include "client/screens/menu/party_cards.h"
#include "core/routine.h"

namespace Qor::Client {

// The arena page: the season, the league, the own defence, and the way into a fight.
class PvPMenu : public ClientBase {
public:
    explicit PvPMenu(MetaClient& client);
    ~PvPMenu() override;

    void ShowPage();                                                        // its tab opens
    void RefreshMainMenuLeaderboards(bool canAnimate);                      // the league panel, with new defences played if allowed
    bool IsMovingLeagueBar() const { return moving; }
    void MarkPvPHistoryApplied();                                           // defences until now are not animated again
    bool RefreshPvPBattlePreparation();                                     // fills the opponent's panel; false: no opponent chosen
    void RefreshTimers() override;
    void RefreshPlayer() override;
private:
    struct Parts;
    struct Preparation;
    void OpenFort();
    bool ExplainLock(Platform::Object& button);                             // true: the arena is still closed
    void ShowLocks();
    void ShowTraitBoost();
    void ShowWinStreak();
    std::vector<std::shared_ptr<Pb::Game::PvPHistory>> NewDefences() const;
    Routine MoveLeagueBar(int32_t change);
    int32_t CountNewDefences() const;
    int32_t CountSeasonRewards() const;

    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<Preparation> preparation;
    PartyCards defence, opponent;
    bool moving = false;
    int32_t shownStreak = -1;
};

}
