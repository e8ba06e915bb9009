#pragma once

#include "client/shell/screen_handler.h"
#include "platform/scene/component.h"

namespace Qor::Client {

// Calls that are made the next time only.
class NextTime {
public:
    void Add(std::function<void()> call) { calls->Add(std::move(call)); }
    void Add(Platform::Living& owner, std::function<void()> call) { calls->Add(owner, std::move(call)); }
    void operator()() {
        auto present = std::exchange(calls, std::make_unique<Platform::Signal<>>());       // who comes meanwhile waits for the time after
        (*present)();
    }
private:
    std::unique_ptr<Platform::Signal<>> calls = std::make_unique<Platform::Signal<>>();
};

void LeaveTallMargins(Platform::Component& root);                           // its object leaves both ends of a tall display free
Routine SwitchOff(Platform::Object& object);                                // after its clip "Hide", for a routine that ends with the object

// On the root of a screen's template. Clips "Show" and "Hide" there move it.
class UIScreen final : public Platform::Component {
public:
    // filled by content
    Engine::ScreenType ScreenType = Engine::ScreenType::None;
    std::vector<Engine::ScreenType> DisableScreenTypes;                     // these close when it comes
    OverlayTypes Overlay = OverlayTypes::None;
    bool UseOverlays = true;                                                // false: the overlays stay as they are
    bool IsWindow = false;                                                  // opens over the present screen
    bool ActAsOverlay = false;                                              // the screen before it stays
    bool KeepOnExit = false;                                                // stays when another screen comes
    bool SupportTallScreen = false;                                         // uses the whole height of a tall display

    Platform::Signal<> Enabled, Disabled;                                   // each time that it is shown, that it has gone
    NextTime EnabledOnce, DisabledOnce;
    void AddInitialization(std::function<Routine()> work);                  // over several frames, before it is first shown
    bool IsInitialized() const { return initialization.empty() && !initializing; }
    bool IsActive() const { return active; }                                // shown, and not on its way out
    UIScreen& Host();                                                       // itself, or for the page of a tab the screen that has it

    // for the screen handler
    Routine Initialize();
    void Enable();
    void Disable(bool force = false);                                       // its clip "Hide" runs to its end first

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
private:
    void Appear();

    std::vector<std::function<Routine()>> initialization;
    Platform::Running hiding;
    bool initializing = false, active = false;
};

}
