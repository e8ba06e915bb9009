#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The hub page.
class MainMenu : public ClientBase {
public:
    explicit MainMenu(MetaClient& client);
    ~MainMenu() override;

    void RefreshDynamicEventButton();                                       // the live events' button and its lock
    void TrySendGuildBossAppearNotification();                              // announces a new guild boss, when there is one
    bool IsChestWaitingInTutorial() const;                                  // the player shall open it before anything else
    void RefreshPlayer() override;
    void RefreshTimers() override;
private:
    struct Parts;
    void GoOnStory();
    void OpenAltar();
    void OpenPortalKeys();
    void OpenChest(void (Engine::InventoryEngine::*open)(std::function<void()>));
    void ShowLeader();
    bool IsGiftDue() const;
    void ShowQuest();
    void ShowNews();
    const std::unique_ptr<Parts> parts;
    Engine::HeroDataId shownLeader;
};

}
