#pragma once

#include "client/shell/ui_screen.h"
#include "platform/content/animator.h"
#include "platform/scene/routines.h"
#include "platform/scene/world.h"

namespace Qor::Client {

// A panel that comes in over a screen and goes again, with its clips "Show" and "Hide".
class Drawer {
public:
    explicit Drawer(Platform::Object& panel) : panel(panel) {}
    bool IsOpen() const { return isOpen; }
    void Open() {
        closing.Stop();
        isOpen = true;
        panel->SetActive(true);
        if (auto clips = panel->Get<Platform::Animator>()) clips->SetTrigger("Show");
    }
    void Close() {
        if (isOpen) closing = panel->World().Coroutines.Start("Closing " + panel->Name, SwitchOff(*panel), *panel);
        isOpen = false;
    }
private:
    Platform::Ref<Platform::Object> panel;
    Platform::Running closing;
    bool isOpen = false;
};

}
