#pragma once

#include "client/fwd.h"
#include "core/enumeration.h"
#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "platform/scene/object.h"
#include "platform/scene/routines.h"
#include "platform/scene/signal.h"

#include <vector>

namespace Qor::Client {

// What lies over the screens. A screen names those that it shows.
FLAGS(OverlayTypes, int32_t, PlayerInfo = 1, MainNavigation = 2, PlayerWallet = 4, HeroCollectionTitle = 8, HeroInfoTitle = 16, Options = 32,
      HeroSellTitle = 64, None = 128, Loading = 256, Victory = 512, PurchaseInProgress = 1024, SimulationCompleted = 2048)

// Shows one screen, with windows above it and overlays.
class ScreenHandler : public Platform::Living {
public:
    using ScreenType = Engine::ScreenType;
    struct Manner {
        bool Force = false;                                                 // also during another change
        bool Instant = false;                                               // without the busy sign; within the call when nothing is left to prepare
        float Delay = 0;                                                    // seconds
    };
    explicit ScreenHandler(ClientHandler& hub);

    Platform::Running GoToScreen(ScreenType type);                          // a window opens over the present screen
    Platform::Running GoToScreen(ScreenType type, Manner manner);
    void DisableWindow();                                                   // the front one
    void DisableWindows();
    void DisableScreen(ScreenType type);                                    // this one, wherever it stands

    UIScreen& Screen(ScreenType type) const;                                // one that nobody sees when there is none
    bool IsDrawn(ScreenType type) const;                                    // there is a template for it, or for its tab
    ScreenType CurrentScreen() const { return current; }                    // below the windows
    ScreenType CurrentWindowScreen() const { return windows.empty() ? ScreenType::None : windows.back(); }
    bool IsWindowOpen(ScreenType type) const;
    bool ScreenChangeInProgress() const { return changes > 0; }             // another change would be refused
    Platform::Signal<ScreenType> OnScreenChanged;                           // a screen, not a window, has come
    int32_t MenuTab = -1;                                                   // the main menu's open page, -1 before the first

    void EnableOverlay(OverlayTypes type);
    void DisableOverlay(OverlayTypes type);
    void DisableOverlays();
    bool IsOverlayShown(OverlayTypes type) const;
    Platform::Object& GetOverlay(OverlayTypes type) const;

    Routine MakeScreens();                                                  // all that content has, over several frames
    UIScreen& MakeScreen(ScreenType type);                                  // from its template, or an empty one
private:
    Routine Change(ScreenType type, Manner manner);
    void OpenWindow(UIScreen& window);
    void Replace(UIScreen& next);                                           // the present screen, and what it covers
    void CloseFront();
    void ShowOverlaysOf(const UIScreen& screen);

    ClientHandler& hub;
    Platform::Object& place;                                                // below which all stand
    OrderedMap<ScreenType, Platform::Ref<UIScreen>> screens;
    OrderedMap<OverlayTypes, Platform::Ref<UIOverlay>> overlays;
    std::vector<ScreenType> windows;                                        // the front one last
    ScreenType current = ScreenType::None;
    int32_t changes = 0;
};

}
