#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// The last battles of the arena: raids of the player, and those on the own defence.
class BattleLog : public ClientBase {
public:
    explicit BattleLog(MetaClient& client);
    ~BattleLog() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenBattleLog();
    void RefreshActiveBattleLogTab();                                       // there are new ones
    void RefreshTimers() override;
private:
    struct Parts;
    void Fill(const std::string& tab);
    const std::unique_ptr<Parts> parts;
};

}
