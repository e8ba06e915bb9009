/*
 * Keeps the cover active while a hold is out, and polls how long the wait has lasted to call
 * OnPatienceEnds.
 */
#include "client/shell/action_blocker.h"

#include "platform/scene/world.h"

namespace Qor::Client {

ActionBlocker::ActionBlocker(Platform::Object& cover) : cover(cover) {
    cover.SetActive(false);
    cover.World().Poll.Add(*this, [this] { if (this->cover) Watch(); });
}

void ActionBlocker::Watch() {
    cover->SetActive(holds.Any());                                          // before the next touch counts
    double now = cover->World().Time.Real;
    if (!IsOn()) return since.reset();
    if (!since) since = now;
    if (now - *since < Patience) return;
    // The count starts anew, so a wait of 45 seconds calls it at about 20 and 40.
    since = now;
    OnPatienceEnds();
}

Hold ActionBlocker::Block() {
    cover->SetActive(true);
    return holds.Take();
}

}
