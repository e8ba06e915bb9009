/*
 * Shows and hides an overlay through its animator and keeps track of a hiding that is still under
 * way. Enable and Disable may follow each other at any moment, as each stops the running routine
 * first.
 */
#include "client/shell/ui_overlay.h"

#include "client/shell/ui_screen.h"
#include "platform/content/animator.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

using namespace Platform;

void UIOverlay::Awake() {
    if (!SupportTallScreen) LeaveTallMargins(*this);
}

void UIOverlay::Enable() {
    if (std::exchange(active, true)) return;
    // Otherwise the old routine would switch the object off after it has been shown again.
    hiding.Stop();
    Owner().GetOrAdd<HitTester>().SetEnabled(Interactable);
    Owner().SetActive(true);
    if (auto* animator = Owner().TryGet<Animator>()) animator->SetTrigger("Show");
}

void UIOverlay::Disable(bool force) {
    // With force even an overlay that counts as hidden is sent through hiding, such as one whose
    // object is still on at the start.
    if (!std::exchange(active, false) && !force) return;
    Owner().GetOrAdd<HitTester>().SetEnabled(false);
    hiding.Stop();
    hiding = World().Coroutines.Start("Hiding " + Owner().Name, SwitchOff(Owner()), *this);
}

void UIOverlay::CheckItems(Engine::ScreenType current) {
    for (auto& item : Owner().AllInChildren<UIOverlayItem>(true))
        item->Owner().SetActive(!std::ranges::count(item->DisableScreenTypes, current));
}

}
