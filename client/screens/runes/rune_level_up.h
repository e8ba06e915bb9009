#pragma once

#include "client/screens/runes/rune_upgrade_tab.h"
#include "client/shell/holds.h"

namespace Qor::Client {

// Tries for the next level of a rune: one, or up to ten until one works out.
class RuneLevelUp : public RuneUpgradeTab {
public:
    explicit RuneLevelUp(MetaClient& client);
    ~RuneLevelUp() override;
    Routine PlayResults(Engine::UpgradeRuneEvent event);
    bool IsPlaying() const { return playing.Any(); }
    void EndAfterThisTry() { SetTriesLeft(0); }
protected:
    void Clear() override { EndSeries(); }
    void Show(Engine::Rune& rune) override;
    Platform::Object& BonusRow(size_t index) override;
private:
    struct Parts;
    void Begin(int32_t tries);
    void Try(Action whenVerified);                                          // the server is known to be there
    void EndSeries();
    void SetTriesLeft(int32_t count);
    void ShowButtons();
    void ShowShards();
    void ShowCosts(const Engine::Rune& rune);
    void PraiseBonuses(const Engine::UpgradeRuneEvent& event);
    const std::unique_ptr<Parts> parts;
    Holds playing;                                                          // what became of a try is shown
    int32_t triesLeft = 0;                                                  // in a series
};

}
