/*
 * Carries a screen through its preparation, its showing and its hiding. Enable and Disable set the
 * wanted state and start the clips, while the signals go out from OnEnable and OnDisable, when the
 * object really comes or goes. A hidden screen therefore reports Disabled after its clip has
 * ended. Pages inside another screen follow their host instead of being switched by themselves.
 */
#include "client/shell/ui_screen.h"

#include "client/shell/client_handler.h"
#include "client/shell/holds.h"
#include "core/log.h"
#include "platform/content/animator.h"
#include "platform/ui/graphic.h"
#include "platform/ui/screen.h"

namespace Qor::Client {

using namespace Platform;

void LeaveTallMargins(Component& root) {
    // The place is copied once, before any margin is added, and each resize starts from that copy.
    // With an inset of 10 and a margin of 40 the result stays 50 however often the display
    // changes.
    auto fit = [&root, drawn = root.Owner().Place()] {
        float margin = root.World().The<Screen>().TallMargin();
        auto place = drawn;
        place.Inset.Top += margin;
        place.Inset.Bottom += margin;
        root.Owner().SetPlace(place);
    };
    root.World().The<Screen>().Resized.Add(root, fit);
    fit();
}

Routine SwitchOff(Object& object) {
    if (auto* animator = object.TryGet<Animator>(); animator && object.Active()) {
        animator->SetTrigger("Hide");
        while (animator->Playing("Hide")) co_yield Nothing;                 // switched off with its parent, it no longer plays
    }
    object.SetActive(false);
}

void UIScreen::AddInitialization(std::function<Routine()> work) { initialization.push_back(std::move(work)); }

Routine UIScreen::Initialize() {
    while (initializing) co_yield Nothing;                                  // somebody else does it
    Raised untilItEnds(initializing);
    ClientLog.Debug("Initializing {0}", Owner().Name);
    // The list is read anew after each piece of work, so work that is added meanwhile still gets
    // its turn. Each piece leaves the list before it runs and is not repeated if it fails.
    while (!initialization.empty()) {
        auto work = std::move(initialization.front());
        initialization.erase(initialization.begin());
        auto running = World().Coroutines.Start("Preparing " + Owner().Name, work(), *this);        // an error ends only this one
        co_yield running.Wait();
    }
    ClientLog.Debug("Initialized {0}", Owner().Name);
}

// Climbs until no screen is above: a page within a page also ends at the outermost one.
UIScreen& UIScreen::Host() {
    auto* parent = Owner().Parent();
    auto above = parent ? parent->InParents<UIScreen>(true) : Ref<UIScreen>();
    return above ? above->Host() : *this;
}

void UIScreen::Enable() {
    hiding.Stop();
    // Being active is not enough to return early, as the object itself may have been switched off
    // from elsewhere.
    if (std::exchange(active, true) && Owner().ActiveSelf()) return;
    // While the clip "Hide" runs, the object is still on, so SetActive brings no OnEnable and
    // Appear has to be called by hand. From the off state OnEnable calls it, and a second call
    // here would send Enabled twice.
    bool isLeaving = Owner().Active();
    Owner().SetActive(true);
    if (auto* animator = Owner().TryGet<Animator>()) animator->SetTrigger("Show");
    if (isLeaving) Appear();
}

void UIScreen::Disable(bool force) {
    if (!std::exchange(active, false) && !force) return;
    Owner().GetOrAdd<VisibilityGroup>().Interactable = false;               // what fades away can't be touched any more
    hiding.Stop();
    hiding = World().Coroutines.Start("Hiding " + Owner().Name, SwitchOff(Owner()), *this);
}

void UIScreen::Awake() {
    // A page lies within its host, which has the margins already; its own would come on top of
    // them.
    if (!SupportTallScreen && &Host() == this) LeaveTallMargins(*this);
}

void UIScreen::OnEnable() {
    if (&Host() != this) active = true;                                     // a page comes and goes with its tab
    Appear();
}

void UIScreen::OnDisable() {
    if (&Host() != this) active = false;
    if (!ClientHandler::Of(World())) return;                                // the login ends: nobody hears of it any more
    Disabled();
    DisabledOnce();
}

void UIScreen::Appear() {
    Owner().GetOrAdd<VisibilityGroup>().Interactable = true;
    if (!ClientHandler::Of(World())) return;
    Enabled();
    EnabledOnce();
}

}
