/*
 * Remembers the index, so that dots added or switched on later are lit by the same number.
 */
#include "client/ui/lists/page_counter_main.h"

#include "platform/content/animator.h"

namespace Qor::Client {

void PageCounterMain::SetCounter(int32_t index) {
    lit = index;
    for (size_t i = 0; i < Owner().ChildCount(); i++)
        if (auto dot = Owner().Child(i).Get<Platform::Animator>()) dot->SetBool("Selected", int32_t(i) == index);
}

}
