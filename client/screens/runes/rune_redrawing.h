#pragma once

#include "client/screens/runes/rune_upgrade_tab.h"

namespace Qor::Client {

// Secondary bonuses of a rune are drawn anew: those that the player has chosen, or all. The server must have answered before
// the new ones are shown.
class RuneRedrawing : public RuneUpgradeTab {
public:
    RuneRedrawing(MetaClient& client, const std::string& page, bool all);
    ~RuneRedrawing() override;
protected:
    void Clear() override { chosen.clear(); }
    void Show(Engine::Rune& rune) override;
    Platform::Object& BonusRow(size_t index) override;
private:
    struct Parts;
    struct Choice;
    void Choose(int32_t index);
    void Draw();
    void DrawChosen(const Engine::Rune& rune);
    void ShowDrawn();
    std::function<void(Engine::RuneModificationResult)> Answer();

    const std::unique_ptr<Parts> parts;
    const bool all;
    std::vector<int32_t> chosen;                                            // in the order of the taps
};

}
