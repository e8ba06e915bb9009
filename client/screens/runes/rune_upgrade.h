#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The window with all ways to better a rune.
class RuneUpgrade : public ClientBase {
public:
    explicit RuneUpgrade(MetaClient& client);
    ~RuneUpgrade() override;

    void OpenRuneUpgradeScreen(const Engine::RuneId& rune);
    void RefreshActiveRuneUpgradeTab();                                     // opens it anew, with nothing chosen
    Routine PlayRuneUpgradeResults(Engine::UpgradeRuneEvent event);         // shows a level-up's outcome
private:
    struct Parts;
    struct Tabs;
    void CloseRuneUpgradeScreen();
    void OnRuneUpgradeTabChanged(std::string_view id);
    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<Tabs> tabs;
    Engine::RuneId currentUpgradeRuneId;
};

}
