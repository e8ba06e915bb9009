#include "client/ui/widgets/parallax.h"

#include <algorithm>

namespace Qor::Client {

void ParallaxMaster::Start() {
    if (!ScrollRect) ScrollRect = Owner().InParents<Platform::ScrollView>();
}

void ParallaxMaster::LateUpdate() {
    if (!ScrollRect || RightEnd <= LeftEnd) return;
    float way = (std::clamp(ScrollRect->NormalizedPosition(0), LeftEnd, RightEnd) - LeftEnd) / (RightEnd - LeftEnd);
    for (auto& item : Items) {
        if (!item) continue;
        item->Owner().Slide({-Owner().Size().X * item->Multiplier * way, item->Owner().AnchoredPosition().Y});
    }
}

}
