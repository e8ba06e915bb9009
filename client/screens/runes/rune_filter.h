#pragma once

#include "client/screens/heroes/filter.h"

#include <array>
#include <string>
#include <vector>

namespace Qor::Client {

// Which runes a list shows, by their slot, rarity and quality. Its toggles are called "Slot1", "Star1", "Quality1" and so on.
class RuneFilter : public Filter {
public:
    RuneFilter() { ResetFilterData(); }
    std::string FilterDataSaveKey = "Runes";                                // lists with another key have settings of their own
    const std::vector<int32_t>& Slots() const { return chosen[0]; }         // the slots shown, 0 to 4
    void SetSlots(std::vector<int32_t> slots) { Choose(0, std::move(slots)); }       // as if the player had chosen them
    bool Passes(const Engine::Rune& rune) const;
    // The button also shows whether anything is left out. A touch beside the panel, or the back key, closes it.
    void OpenWith(Platform::Button& button, int32_t backPriority);
    bool NoFilter() const override { return noFilter; }
    void Awake() override;
protected:
    void ResetFilterData() override;
    void LoadFilterData() override;
    void SaveFilters() override;
    void RefreshInternal() override;
private:
    bool LeavesOut() const;
    void Choose(size_t kind, std::vector<int32_t> values);
    std::string CreateSaveKey(std::string_view key) const;
    std::array<std::vector<int32_t>, 3> chosen;                             // slots, rarities, qualities
    bool noFilter = true;                                                   // until the first choice after a reset
};

}
