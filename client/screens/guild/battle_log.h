/*
 * Gives the battle log its screen client, with the view type kept private behind a pointer.
 */
#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class BattleLog : public ClientBase {
public:
    explicit BattleLog(MetaClient& meta);
    ~BattleLog() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
