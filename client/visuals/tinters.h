#pragma once

#include "engine/foundation/enums.h"
#include "platform/scene/component.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

// Colours the picture, the text, the ground and the trail of its object.
class HeroTinter : public Platform::Component {
public:
    float Alpha = 1;                                                        // of every colour
    bool TintEveryFrame = false;                                            // over whatever else changes it

    void Tint(Platform::Color color);
    void LateUpdate() override;
private:
    Platform::Color current;
};

// In the colour of an element: the one it is given, else that of the hero or monster above it.
class ElementTinter : public HeroTinter {
public:
    void Init(Engine::Elements element);
    void Start() override;
private:
    Engine::Elements ElementOfActor() const;
    bool isInited = false;
};

void TintParts(Platform::Object& object, Engine::Elements element);         // all that have an ElementTinter

class RarityTinter : public HeroTinter {
public:
    void Init(Engine::Rarity rarity);
};

}
