#pragma once

#include "engine/foundation/enums.h"
#include "platform/scene/component.h"

namespace Qor::Client {

class ElementTinter : public Platform::Component {                          // colours everything on its object
public:
    void Init(Engine::Elements element);
};

class RarityTinter : public Platform::Component {
public:
    void Init(Engine::Rarity rarity);
};

}
