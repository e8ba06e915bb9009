#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class MainMenu : public ClientBase {
public:
    explicit MainMenu(MetaClient& meta);
    ~MainMenu() override;
    static void RegisterTypes(Platform::Types& types);

    void RefreshDynamicEventButton();                                       // the live events' button and its lock
    void TrySendGuildBossAppearNotification();                              // announces a new guild boss, when there is one
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
