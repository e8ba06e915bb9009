#pragma once

#include "client/fwd.h"
#include "platform/scene/component.h"
#include "platform/scene/geometry.h"
#include "platform/scene/routines.h"

#include <string>

namespace Qor::Client {

// A shield: its part "Left", and behind that "Lost", which is being lost. Without a shield it isn't seen.
class ShieldBar : public Platform::Component {
public:
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float ratio);
    void Preview(float after, float before);
    void HidePreview();
    Platform::Running Animate(float from, float to, float rate = 0);        // 0: at its own pace
    Platform::Running Change() const { return moving; }                     // the one that is being seen
private:
    Routine Moving(float from, float to, float rate);
    void Show(float left, float lost);
    float fillAmount = 0;
    Platform::Running moving;
};

// Its parts are arrows: drawn together, they fly to a place one after the other and hit beside each other.
class rangedAttackArrowScript : public Platform::Component {
public:
    void StartArrowSequence(Platform::Vec3 aim);
private:
    Routine Volley(Platform::Vec3 aim);
    Routine Flight(Platform::Ref<Platform::Object> arrow, Platform::Vec3 aim);
};

// Turned by chance within these degrees, each time it appears.
class randomRot : public Platform::Component {
public:
    float Xmin = 0, Xmax = 0, Ymin = 0, Ymax = 0, Zmin = 0, Zmax = 360;
    void OnEnable() override;
};

// On hits: what lights up the whole display with them. Several hits at once have it only once.
class HitEffectScreen : public Platform::Component {
public:
    std::string HitScreen;                                                  // its template
    void OnEnable() override;
    void OnDisable() override;
};

}
