#pragma once

#include "client/shell/scene_tools.h"
#include "engine/foundation/enums.h"

namespace Qor::Client {

// Doors side by side in a SnapList, for a hub that is chosen from like figures: each stands for a screen.
class MainDoorElement : public Platform::Component, public IInteractableElement {
public:
    Engine::ScreenType ScreenType = Engine::ScreenType::None;
};

// On their list: a touch on the door in the middle opens its screen.
class DoorSelector : public Platform::Component, public Platform::IPointerClick {
public:
    void OnPointerClick(Platform::PointerEvent& event) override;
};

}
