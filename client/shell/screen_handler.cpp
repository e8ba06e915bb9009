/*
 * Takes the client from one screen to the next and keeps the stack of windows above it. GoToScreen
 * turns a page into its tab and refuses what is already shown or comes during another change; the
 * coroutine Change then makes and initializes the target and either stacks it as a window or
 * replaces the current screen. The count of running changes is shared: it also blocks
 * DisableWindow and DisableWindows. Each arrival, and each closing of the front window, sets the
 * overlays anew from the screen that is then in front.
 */
#include "client/shell/screen_handler.h"

#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/shell/frame_budget.h"
#include "client/shell/ui_overlay.h"
#include "client/shell/ui_screen.h"
#include "core/log.h"
#include "platform/content/content.h"
#include "platform/ui/input.h"

namespace Qor::Client {

using namespace Engine;
using Platform::Object;

ScreenHandler::ScreenHandler(ClientHandler& hub) : hub(hub), place(*hub.UI.Search("Screens")) {
    for (auto& overlay : hub.UI.AllInChildren<UIOverlay>(true)) {
        overlays.Set(overlay->OverlayType, overlay);
        overlay->Owner().SetActive(false);
    }
}

// --- making ---

UIScreen& ScreenHandler::MakeScreen(ScreenType type) {
    // Also finds a page that was registered along with its tab's template, so no separate object
    // is made for it.
    if (auto* made = screens.Find(type)) return **made;
    auto& content = hub.World.The<Platform::Content>();
    std::string id = "Screens/" + NameOf(type);
    bool hasTemplate = content.Has(id);
    auto& object = content.Make(hasTemplate ? id : "Screens/Empty", hub.World.Workshop);
    object.Name = NameOf(type);
    auto& screen = object.GetOrAdd<UIScreen>();
    screen.ScreenType = type;
    // A type that is already registered keeps its screen.
    for (auto& part : object.AllInChildren<UIScreen>(true))                 // itself, and the pages of its tabs
        if (!screens.Contains(part->ScreenType)) screens.Set(part->ScreenType, part);
    // Hidden before it moves below the place where screens are shown, so it does not appear until
    // it is enabled.
    object.SetActive(false);
    object.SetParent(place);
    return screen;
}

Routine ScreenHandler::MakeScreens() {
    auto& content = hub.World.The<Platform::Content>();
    FrameBudget budget;
    for (auto& [name, value] : MembersOf<ScreenType>()) {
        if (!content.Has("Screens/" + std::string(name))) continue;
        MakeScreen(ScreenType(value));
        if (budget.IsSpent()) co_yield Nothing;
    }
    // Must follow the first loop: pages without a template of their own are registered by their
    // tab's template there, and would get empty screens if this ran earlier.
    for (auto& [name, value] : MembersOf<ScreenType>())                     // nobody has drawn these yet
        if (ScreenType(value) != ScreenType::None) MakeScreen(ScreenType(value));
}

UIScreen& ScreenHandler::Screen(ScreenType type) const {
    if (auto* found = screens.Find(type)) return **found;
    throw std::logic_error(Format("There is no screen {0}", NameOf(type)));
}

bool ScreenHandler::IsDrawn(ScreenType type) const {
    auto* page = screens.Find(type);
    // A page counts through its host, but only once the host has been made. A screen that is its
    // own host needs a template.
    return hub.World.The<Platform::Content>().Has("Screens/" + NameOf(type)) || (page && (*page)->Host().ScreenType != type);
}

// --- changing ---

Platform::Running ScreenHandler::GoToScreen(ScreenType type) { return GoToScreen(type, {}); }

Platform::Running ScreenHandler::GoToScreen(ScreenType type, Manner manner) {
    hub.World.The<ClientSignals>().ProcessTouch();
    if (!IsDrawn(type)) {                                                   // its name may have come from the server
        ClientLog.Error("Nobody has drawn the screen {0}.", type);
        return {};
    }
    if (auto* found = screens.Find(type)) type = (*found)->Host().ScreenType;          // a page is shown by its tab
    // Force lifts only the ban on parallel changes; going to the current screen or the front
    // window does nothing either way.
    if (type == current || type == CurrentWindowScreen() || (changes > 0 && !manner.Force)) return {};
    return hub.Start("GoToScreen", Change(type, manner));
}

// A change to Loading adds 0 to the count, so the change that follows it is not refused while this
// one runs.
Routine ScreenHandler::Change(ScreenType type, Manner manner) {
    struct Guard {                                                          // whatever happens, the next change is possible
        ScreenHandler& Screens;
        int32_t Count;
        Guard(ScreenHandler& screens, int32_t count) : Screens(screens), Count(count) { Screens.changes += Count; }
        // Runs on every co_return, on an exception and when the coroutine is destroyed halfway, so
        // the count cannot stay raised.
        ~Guard() {
            Screens.changes -= Count;
            Screens.DisableOverlay(OverlayTypes::Loading);
        }
    } guard(*this, type == ScreenType::Loading ? 0 : 1);

    auto& input = hub.World.The<Platform::Input>();
    input.Reset();
    if (!manner.Instant && current != ScreenType::None) {
        EnableOverlay(OverlayTypes::Loading);
        // Lets a frame pass with the busy sign up before the work of making the screen begins. The
        // first screen of all skips this.
        co_yield Nothing;
        if (manner.Delay > 0) co_yield WaitSeconds(manner.Delay);
        // Drops input that came in during the wait.
        input.Reset();
    }
    if (type == current || type == CurrentWindowScreen()) co_return;        // a forced change was faster
    UIScreen& next = MakeScreen(type);
    if (!next.IsInitialized()) {
        EnableOverlay(OverlayTypes::Loading);
        co_await next.Initialize();
    }
    DisableOverlay(OverlayTypes::Loading);
    if (next.IsWindow) {
        OpenWindow(next);
        co_return;
    }
    Replace(next);
    // Keeps the guard alive into the next frame, so unforced changes are refused until then,
    // except after Loading.
    co_yield Nothing;
}

void ScreenHandler::OpenWindow(UIScreen& window) {
    // Keeps each type in the list once: with A and B open, opening A again gives B, A.
    std::erase(windows, window.ScreenType);
    windows.push_back(window.ScreenType);
    window.Owner().SetSiblingIndex(place.ChildCount());
    window.Enable();
    ShowOverlaysOf(window);
}

void ScreenHandler::Replace(UIScreen& next) {
    if (!windows.empty()) CloseFront();
    for (auto closing : next.DisableScreenTypes)
        if (auto* screen = screens.Find(closing)) (*screen)->Disable();
    auto* last = screens.Find(current);
    // Either screen can ask for the old one to stay: the new one by acting as an overlay, the old
    // one by KeepOnExit. The old one then remains enabled and the new one goes last among the
    // siblings instead of first.
    bool covers = next.ActAsOverlay || (last && (*last)->KeepOnExit);
    if (last && !covers) (*last)->Disable();                                // the new one appears behind it
    next.Owner().SetSiblingIndex(covers ? place.ChildCount() : 0);
    // Set before the calls below, because ShowOverlaysOf passes it to CheckItems and receivers of
    // OnScreenChanged may ask for CurrentScreen.
    current = next.ScreenType;
    next.Enable();
    ShowOverlaysOf(next);
    OnScreenChanged(next.ScreenType);
}

void ScreenHandler::CloseFront() {
    auto type = windows.back();
    // Needs at least one window. The entry goes before Disable, so whatever that sets off already
    // sees the window as closed.
    windows.pop_back();
    Screen(type).Disable();
    if (auto* front = screens.Find(windows.empty() ? current : windows.back())) ShowOverlaysOf(**front);
}

void ScreenHandler::DisableWindow() {
    if (changes == 0 && !windows.empty()) CloseFront();
}

void ScreenHandler::DisableWindows() {
    if (changes == 0)
        while (!windows.empty()) CloseFront();
}

void ScreenHandler::DisableScreen(ScreenType type) {
    // Works during a change, too. Only closing the front window restores the overlays of what lies
    // below; the other path leaves them as they are.
    if (CurrentWindowScreen() == type) return CloseFront();
    std::erase(windows, type);
    if (type == current) current = ScreenType::None;
    if (auto* screen = screens.Find(type)) (*screen)->Disable();
}

bool ScreenHandler::IsWindowOpen(ScreenType type) const { return std::ranges::count(windows, type) > 0; }

// --- overlays ---

void ScreenHandler::ShowOverlaysOf(const UIScreen& screen) {
    for (auto& [type, overlay] : overlays) {
        // The types are bit flags: a screen with PlayerInfo and PlayerWallet has 1 + 4 = 5, which
        // does not contain MainNavigation, 2. Without UseOverlays nothing is switched, but wanted
        // overlays still check their items. An unwanted Manual overlay stays as it is.
        bool wanted = HasAny(screen.Overlay, type);
        if (screen.UseOverlays && wanted) overlay->Enable();
        else if (screen.UseOverlays && !overlay->Manual) overlay->Disable();
        if (wanted) overlay->CheckItems(current);
    }
}

void ScreenHandler::EnableOverlay(OverlayTypes type) {
    if (auto* overlay = overlays.Find(type)) (*overlay)->Enable();
}

void ScreenHandler::DisableOverlay(OverlayTypes type) {
    if (auto* overlay = overlays.Find(type)) (*overlay)->Disable(true);
}

void ScreenHandler::DisableOverlays() {
    for (auto& [type, overlay] : overlays) overlay->Disable();
}

bool ScreenHandler::IsOverlayShown(OverlayTypes type) const {
    auto* overlay = overlays.Find(type);
    return overlay && (*overlay)->IsActive();
}

Object& ScreenHandler::GetOverlay(OverlayTypes type) const {
    // Enabling or disabling an overlay that the UI lacks does nothing, but here a reference is
    // due, so a missing one throws.
    if (auto* overlay = overlays.Find(type)) return (*overlay)->Owner();
    throw std::logic_error(Format("There is no overlay {0}", NameOf(type)));
}

}
