/*
 * Lets the components of an object write their settings into its Visible, where opacity,
 * touchability, masking and drawing order come together for the code that draws and tests hits.
 */
#include "platform/ui/graphic.h"

#include "platform/ui/screen.h"

namespace Qor::Platform {

bool VisibilityGroup::Affect(Visible& visible) const {
    if (!Enabled()) return true;
    // Values are combined, not replaced, so that groups add up: an opacity of 0.5 inside another
    // 0.5 gives 0.25, and one group is enough to turn grey or to forbid touches.
    visible.Alpha *= Alpha;
    visible.Gray |= Gray;
    visible.Interactable &= Interactable;
    visible.Touchable &= BlocksTouches;
    return true;
}

bool Mask::Affect(Visible& visible) const {
    visible.Masks = Enabled();
    visible.Fade = Fade;
    return true;
}

std::vector<const Visible*> Hole::Seen(const VisibleObjects& objects) const {
    std::vector<const Visible*> seen;
    if (!Enabled()) return seen;
    // Emptied references and objects without a Visible are left out, so the result can be shorter
    // than Around.
    for (auto& object : Around)
        if (auto* visible = object ? objects.Of(*object) : nullptr) seen.push_back(visible);
    return seen;
}

bool HitTester::Affect(Visible& visible) const {
    visible.Touchable &= Enabled();
    return true;
}

static int32_t RankOf(std::string_view sortingLayer) {
    static constexpr std::string_view layers[] = {"Background", "Default", "Foreground", "Foreground - overlay"};
    auto* found = std::ranges::find(layers, sortingLayer);
    return found == std::end(layers) ? 1 : int32_t(found - layers);         // what is unknown counts as Default
}

bool NearestOnTop::Affect(Visible& visible) const {
    visible.ByDepth = Enabled();
    return true;
}

bool DrawingLayer::Affect(Visible& visible) const {
    visible.Rank = RankOf(SortingLayer);
    visible.Order = Order;
    return Enabled();
}

}
