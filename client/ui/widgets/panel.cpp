/*
 * Opens and closes a part of a screen; isShown keeps repeated calls from triggering the clip or
 * the hiding twice.
 */
#include "client/ui/widgets/panel.h"

#include "client/shell/ui_screen.h"
#include "platform/content/animator.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

void Panel::Show() {
    // A hiding still under way would switch the reopened panel off.
    hiding.Stop();
    Owner().SetActive(true);
    Owner().GetOrAdd<Platform::VisibilityGroup>().Interactable = true;
    if (auto clips = Owner().Get<Platform::Animator>(); clips && !isShown) clips->SetTrigger("Show");
    isShown = true;
}

void Panel::Hide() {
    if (!std::exchange(isShown, false)) return;
    Owner().GetOrAdd<Platform::VisibilityGroup>().Interactable = false;         // what fades cannot be touched any more
    hiding = World().Coroutines.Start("Hiding " + Owner().Name, SwitchOff(Owner()), *this);
}

void Panel::OnDisable() {
    // Otherwise it would reappear together with its screen.
    if (std::exchange(isShown, false)) Owner().SetActive(false);
}

}
