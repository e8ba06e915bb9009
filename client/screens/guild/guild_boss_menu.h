#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class GuildBossMenu : public ClientBase {
public:
    explicit GuildBossMenu(MetaClient& meta);
    ~GuildBossMenu() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenGuildBossMenu();                                               // over the map; nothing without an active event
    void RefreshCurrentGuildBossTab();                                      // the boss has loaded or changed
    void RefreshGuildBossEnergy();
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
