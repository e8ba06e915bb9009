#pragma once

#include "platform/scene/types.h"
#include "platform/ui/button.h"

namespace Qor::Platform {

// A sound and an audio event when its object is pressed and released.
class ButtonSounds : public Component, public IPointerDown, public IPointerUp {
public:
    std::string pointerDownSound, pointerUpSound, pointerDownEvent, pointerUpEvent;
    bool useDisabledSound = false;                                          // while the button does not react
    std::string pointerDownDisabledSound, pointerUpDisabledSound;
    void OnPointerDown(PointerEvent&) override { Play(pointerDownSound, pointerDownDisabledSound, pointerDownEvent); }
    void OnPointerUp(PointerEvent&) override { Play(pointerUpSound, pointerUpDisabledSound, pointerUpEvent); }
private:
    void Play(const std::string& sound, const std::string& disabledSound, const std::string& event);
};

// A sound and an audio event when its object is shown and hidden. Muted, it keeps its events.
class ObjectSounds : public Component {
public:
    std::string onEnableSound, onDisableSound, onEnableEvent, onDisableEvent;
    float delay = 0, volume = 1;
    std::string variationName;                                              // none: any
    void Mute() { muted = true; }
    void Unmute() { muted = false; }
    void OnEnable() override { firstFrame = true; }
    void Update() override;
    void OnDisable() override;
private:
    void Play(const std::string& sound, const std::string& event);
    bool firstFrame = false, muted = false;                                 // what is hidden before a frame has passed is silent
};

void RegisterSoundTypes(Types& types);

}
