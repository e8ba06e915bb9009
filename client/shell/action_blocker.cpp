#include "client/shell/action_blocker.h"

#include "platform/scene/world.h"

namespace Qor::Client {

ActionBlocker::ActionBlocker(Platform::Object& cover) : cover(cover) {
    cover.SetActive(false);
    cover.World().Poll.Add(*this, [this] { if (this->cover) this->cover->SetActive(IsOn()); });         // before the next touch counts
}

Hold ActionBlocker::Block() {
    cover->SetActive(true);
    return holds.Take();
}

}
