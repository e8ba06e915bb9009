#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class PvPMenu : public ClientBase {
public:
    explicit PvPMenu(MetaClient& meta);
    ~PvPMenu() override;
    static void RegisterTypes(Platform::Types& types);

    void RefreshMainMenuLeaderboards(bool canAnimate);                      // the league panel, with new defences played if allowed
    void MarkPvPHistoryApplied();                                           // defences until now are not animated again
    bool RefreshPvPBattlePreparation();                                     // fills the opponent's panel; false: no opponent chosen
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
