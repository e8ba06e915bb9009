#pragma once

#include "client/screens/heroes/filter.h"

namespace Qor::Client {

class HeroFilter : public Filter {
public:
    bool NoFilter() const override;
};

}
