#include "client/ui/lists/horizontal_scroll_snap.h"

#include "client/missing.h"

namespace Qor::Client {

void HorizontalScrollSnap::OpenScreen(int32_t page, bool instant, bool force) { Missing(); }

}
