#pragma once

#include "client/screens/heroes/filter.h"

namespace Qor::Client {

class HeroFilter : public Filter {
public:
    bool NoFilter() const override;
protected:
    void ResetFilterData() override;
    void LoadFilterData() override;
    void SaveFilters() override;
    void RefreshInternal() override;
};

}
