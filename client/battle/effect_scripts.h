#pragma once

#include "client/fwd.h"
#include "engine/foundation/enums.h"
#include "platform/scene/component.h"
#include "platform/scene/geometry.h"

#include <string>

// Small components for the effects of a battle.
namespace Qor::Client {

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

// Loot or light on its way.
class FlyingEffect : public Platform::Component {
public:
    void Tint(Engine::Elements element);
};

// On hits: what lights up the whole display with them. Several hits at once have it only once.
class HitEffectScreen : public Platform::Component {
public:
    std::string HitScreen;                                                  // its template
    void OnEnable() override;
    void OnDisable() override;
};

}
