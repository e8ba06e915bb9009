/*
 * Plays sounds and fires audio events through the world's Audio when a button is pressed or
 * released and when an object is shown or hidden. ObjectSounds puts the sound of showing off until
 * the first Update after OnEnable, so an object hidden before that makes neither sound nor event.
 */
#include "platform/audio/interface_sounds.h"

#include "core/log.h"
#include "platform/audio/audio.h"

namespace Qor::Platform {

void ButtonSounds::Play(const std::string& sound, const std::string& disabledSound, const std::string& event) {
    auto button = Get<Button>();
    // The other sound needs both useDisabledSound and a Button that is not interactable. The event
    // below is fired in either case.
    auto& own = useDisabledSound && button && !button->IsInteractable() ? disabledSound : sound;
    if (!own.empty()) World().The<Audio>().Play(own);
    if (!event.empty()) World().The<Audio>().Fire(event);
}

void ObjectSounds::Play(const std::string& sound, const std::string& event) {
    if (!sound.empty() && !muted) World().The<Audio>().Play(sound, {volume, delay, {}, variationName});
    if (event.empty()) return;
    ClientLog.Debug("Trigger Custom Event {0}", event);
    World().The<Audio>().Fire(event);
}

void ObjectSounds::Update() {
    // The exchange clears the flag, so this happens once for each time the object is enabled.
    if (std::exchange(firstFrame, false)) Play(onEnableSound, onEnableEvent);
}

void ObjectSounds::OnDisable() {
    // A flag that is still set means that showing was not announced, and then hiding is not
    // either.
    if (!std::exchange(firstFrame, false)) Play(onDisableSound, onDisableEvent);
}

void RegisterSoundTypes(Types& t) {
    t.Add<ButtonSounds>("ButtonSounds")
        .Field("pointerDownSound", &ButtonSounds::pointerDownSound)
        .Field("pointerUpSound", &ButtonSounds::pointerUpSound)
        .Field("pointerDownEvent", &ButtonSounds::pointerDownEvent)
        .Field("pointerUpEvent", &ButtonSounds::pointerUpEvent)
        .Field("useDisabledSound", &ButtonSounds::useDisabledSound)
        .Field("pointerDownDisabledSound", &ButtonSounds::pointerDownDisabledSound)
        .Field("pointerUpDisabledSound", &ButtonSounds::pointerUpDisabledSound);
    t.Add<ObjectSounds>("ObjectSounds")
        .Field("onEnableSound", &ObjectSounds::onEnableSound)
        .Field("onDisableSound", &ObjectSounds::onDisableSound)
        .Field("onEnableEvent", &ObjectSounds::onEnableEvent)
        .Field("onDisableEvent", &ObjectSounds::onDisableEvent)
        .Field("delay", &ObjectSounds::delay)
        .Field("volume", &ObjectSounds::volume)
        .Field("variationName", &ObjectSounds::variationName);
}

}
