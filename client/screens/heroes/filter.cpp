#include "client/screens/heroes/filter.h"

#include "client/missing.h"

namespace Qor::Client {

void Filter::SelectDefaults() { Missing(); }
void Filter::ResetFilter() { Missing(); }
void Filter::LoadFilters() { Missing(); }
void Filter::SaveFilters() { Missing(); }
void Filter::LoadFilterData() { Missing(); }
void Filter::ResetFilterData() { Missing(); }
void Filter::RefreshInternal() { Missing(); }
bool Filter::NoFilter() const { return Missing(); }

}
