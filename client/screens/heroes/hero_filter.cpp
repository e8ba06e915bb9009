#include "client/screens/heroes/hero_filter.h"

#include "client/missing.h"

namespace Qor::Client {

bool HeroFilter::NoFilter() const { return Missing(); }
void HeroFilter::ResetFilterData() { Missing(); }
void HeroFilter::LoadFilterData() { Missing(); }
void HeroFilter::SaveFilters() { Missing(); }
void HeroFilter::RefreshInternal() { Missing(); }

}
