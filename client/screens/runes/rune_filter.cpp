#include "client/screens/runes/rune_filter.h"

#include "client/missing.h"

namespace Qor::Client {

const std::vector<int32_t>& RuneFilter::Slots() const { Missing(); static const std::vector<int32_t> none; return none; }
void RuneFilter::SetSlots(std::vector<int32_t> slots) { Missing(); }
bool RuneFilter::NoFilter() const { return Missing(); }
void RuneFilter::ResetFilterData() { Missing(); }
void RuneFilter::LoadFilterData() { Missing(); }
void RuneFilter::SaveFilters() { Missing(); }
void RuneFilter::RefreshInternal() { Missing(); }

}
