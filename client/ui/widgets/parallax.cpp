/*
 * Slides items sideways as a scroll view moves.
 */
#include "client/ui/widgets/parallax.h"

namespace Qor::Client {

void ParallaxMaster::Start() {
    if (!ScrollRect) ScrollRect = Owner().InParents<Platform::ScrollView>();
}

void ParallaxMaster::LateUpdate() {
    if (!ScrollRect || rightEnd <= leftEnd) return;
    // Ends 0.2 and 0.6 with position 0.4 give 0.5: Multiplier 1 then shifts by half this object's
    // width.
    float way = (std::clamp(ScrollRect->NormalizedPosition(0), leftEnd, rightEnd) - leftEnd) / (rightEnd - leftEnd);
    for (auto& item : Items) {
        if (!item) continue;
        item->Owner().Slide({-Owner().Size().X * item->Multiplier * way, item->Owner().AnchoredPosition().Y});
    }
}

}
