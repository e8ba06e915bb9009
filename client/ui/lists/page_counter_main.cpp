#include "client/ui/lists/page_counter_main.h"

#include "client/missing.h"

namespace Qor::Client {

void PageCounterMain::SetCounter(int32_t index) { Missing(); }

}
