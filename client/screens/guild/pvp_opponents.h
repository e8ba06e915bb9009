#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// Who can be raided: up to three rivals, what a victory over each brings, and others for gold or gems.
class PvPOpponents : public ClientBase {
public:
    explicit PvPOpponents(MetaClient& client);
    ~PvPOpponents() override;

    void OpenOpponentsMenu();
    void RefreshOpponentsMenu();                                            // other opponents, or they are on their way
    int32_t PointsFor(const Pb::Game::PvPPlayerInfo& opponent) const;       // for a victory, without the league's bonus
    void RefreshTimers() override;
private:
    struct Parts;
    struct Row;
    void Show(int32_t opponent, Row& row);
    void PreviewOpponent(int32_t opponent);                                 // by its place among all; -1: none
    void SelectOpponent(int32_t opponent, bool force);
    void RefreshWinStreakBonuses(int32_t streak);
    void OpenOpponentsRefreshPopup();
    void TryRefreshOpponents(bool useGems);

    const std::unique_ptr<Parts> parts;
    int32_t previewed = -1;
};

}
