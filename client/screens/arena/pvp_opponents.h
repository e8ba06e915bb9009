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
    void FollowSeason();                                                    // its news may bring others
    int32_t PointsFor(const Pb::Game::PvPPlayerInfo& opponent) const;       // for a victory, without the league's bonus
    void RefreshTimers() override;
private:
    struct Parts;
    struct Row;
    std::vector<std::string> OpenOpponents() const;                         // by who they are: the list can change at any time
    void Show(const std::string& opponent, Row& row);
    void PreviewOpponent(const std::string& opponent);                      // empty: none
    void SelectOpponent(const std::string& opponent, bool force);
    void RefreshWinStreakBonuses(int32_t streak);
    void OpenOpponentsRefreshPopup();
    void TryRefreshOpponents(bool useGems);

    const std::unique_ptr<Parts> parts;
    std::vector<std::string> shown;
    std::string previewed;
};

}
