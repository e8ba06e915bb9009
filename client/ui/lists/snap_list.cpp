#include "client/ui/lists/snap_list.h"

#include "client/missing.h"

namespace Qor::Client {

void SnapList::AddItem(Platform::Object& item) { Missing(); }
void SnapList::Reset() { Missing(); }
void SnapList::CenterToItem(Platform::Object& item) { Missing(); }
int32_t SnapList::GetIndex(Platform::Object& item) const { return Missing(); }
Platform::Ref<Platform::Object> SnapList::NearestItem() const { return Missing(); }

}
