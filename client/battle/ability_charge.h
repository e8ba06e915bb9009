#pragma once

#include "client/fwd.h"
#include "platform/content/animator.h"
#include "platform/scene/component.h"
#include "platform/scene/routines.h"
#include "platform/scene/view.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

struct AbilityChargeView : Platform::ViewOf<AbilityChargeView> {
    static inline const Platform::Strings Of{"Battle/Charge"};
    Platform::Link<Platform::Image> Icon{*this, "Icon"}, Charge{*this, "iconGlow"};
    Platform::Link<Platform::Object> Ready{*this, "Ready"}, Better{*this, "Better"}, Worse{*this, "Worse"};
    Platform::Cue Flash{*this, "update"};
};

// The badge of an ability: what it is, how much of its charge is there, whether statuses make it better or worse.
class AbilityCharge : public Platform::Component {
public:
    void SetIcon(const std::string& icon);                                  // empty: there is no such ability, and no badge
    void Set(int32_t count, int32_t needed, bool ready);                    // at once, unless it is on its way there
    void Animate(int32_t from, int32_t to, int32_t needed, bool ready);     // a whole charge takes 2 s
    void Flash() { Parts().Flash.Go(); }
    void SetBoost(int32_t boost);
private:
    AbilityChargeView& Parts();
    Routine Filling(float from);
    AbilityChargeView view;
    Platform::Running filling;
    float goal = 0;                                                         // and whether it is ready then
    bool isReady = false;
};

}
