#include "client/ui/widgets/panel.h"

#include "client/ui/double_tap.h"
#include "platform/content/animator.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

// What lies below can be touched when a double tap on the panel's last button is over.
static Routine FadeOut(Platform::Object& panel) {
    DoubleTap doubleTap(panel.World());
    doubleTap.Begin();
    auto clips = panel.Get<Platform::Animator>();
    if (clips) clips->SetTrigger("Hide");
    if (clips && clips->Playing("Hide"))
        while (panel.Active() && (clips->Playing("Hide") || !doubleTap.IsOver())) co_yield Nothing;
    panel.SetActive(false);
}

void Panel::Show() {
    hiding.Stop();
    Owner().SetActive(true);
    Owner().GetOrAdd<Platform::VisibilityGroup>().Interactable = true;
    if (auto clips = Owner().Get<Platform::Animator>(); clips && !isShown) clips->SetTrigger("Show");
    isShown = true;
}

void Panel::Hide() {
    if (!std::exchange(isShown, false)) return;
    Owner().GetOrAdd<Platform::VisibilityGroup>().Interactable = false;         // what fades cannot be touched any more
    hiding = World().Coroutines.Start("Hiding " + Owner().Name, FadeOut(Owner()), *this);
}

void Panel::OnDisable() {
    if (std::exchange(isShown, false)) Owner().SetActive(false);
}

}
