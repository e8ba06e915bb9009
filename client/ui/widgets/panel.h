#pragma once

#include "platform/scene/world.h"

namespace Qor::Client {

// A part of a screen that opens over it. Clips "Show" and "Hide" move it; it never outlasts the sight of its screen.
class Panel : public Platform::Component {
public:
    bool IsShown() const { return isShown; }
    void Show();
    void Hide();
    void OnDisable() override;
private:
    bool isShown = false;
    Platform::Running hiding;
};

}
