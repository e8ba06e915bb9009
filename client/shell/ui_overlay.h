#pragma once

#include "client/shell/screen_handler.h"
#include "platform/scene/component.h"

namespace Qor::Client {

// On the root of an overlay's template. With an animator its clips "Show" and "Hide" do everything that is seen.
class UIOverlay final : public Platform::Component {
public:
    // filled by content
    OverlayTypes OverlayType = OverlayTypes::None;
    bool Interactable = false;                                              // takes touches
    bool Manual = false;                                                    // no screen hides it
    bool SupportTallScreen = false;

    bool IsActive() const { return active; }
    void Enable();
    void Disable(bool force = false);
    void Awake() override;
    void CheckItems(Engine::ScreenType current);                            // parts that some screens hide
private:
    Platform::Running hiding;
    bool active = false;
};

// A part of an overlay that is hidden on some screens.
class UIOverlayItem final : public Platform::Component {
public:
    std::vector<Engine::ScreenType> DisableScreenTypes;
};

}
