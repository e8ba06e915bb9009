#pragma once

#include "client/screens/heroes/filter.h"

#include <vector>

namespace Qor::Client {

class RuneFilter : public Filter {
public:
    const std::vector<int32_t>& Slots() const;                              // the slots shown, 0 to 4
    void SetSlots(std::vector<int32_t> slots);                              // as if the player had chosen them
    bool NoFilter() const override;
protected:
    void ResetFilterData() override;
    void LoadFilterData() override;
    void SaveFilters() override;
    void RefreshInternal() override;
};

}
