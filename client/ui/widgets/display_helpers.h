#pragma once

#include "platform/content/animator.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using Platform::Object;
using Platform::Ref;

// Shows the frame rate now, on average and at its lowest, each where it has a text.
class FPSCounter : public Platform::Component {
public:
    Ref<Platform::Text> fpsText, averageText, minText;
    int32_t yellowThreshold = 60, redThreshold = 20;
    float AverageRefreshTime = 1, MinRefreshTime = 4;
    void Update() override;
private:
    struct Window {                                                         // of time, over which frames are counted
        int32_t Frames = 0;
        float TimeLeft = 0, Accum = 0;
        void Add(float frameTime, float rate);
        float Average() const { return Accum / float(Frames); }
    };
    void ShowRate(Platform::Text& text, std::string_view format, float rate) const;
    void ColorByRate(Platform::Text& text, float rate) const;
    Window averageWindow, minWindow;
    float min = 0;
};

// Has pictures and texts below it prepared anew in every frame, or in those in which something moves.
class ForceUpdateUIElements : public Platform::Component {
public:
    Ref<Platform::Animator> AnimatorToTrack;                                // always counts as moving
    Ref<Platform::Animator> AnimationToTrack;                               // only while it plays
    bool OnlyDuringAnimation = true;
    bool UpdateSelf = false, UpdateGrandchildren = false;
    void Update() override;
private:
    bool SomethingMoves() const;
    void ForceChildren(Object& parent);
};

// Keeps the camera of its object at the size of another one.
class MatchCameraSize : public Platform::Component {
public:
    Ref<Platform::Camera> MainCamera;
    void Start() override;
    void Update() override;
};

// What a camera without perspective sees.
Platform::Rect OthographicBounds(const Platform::Camera& camera);

// Whether any of it lies in front of the player; what covers it doesn't count.
bool IsOnDisplay(const Object& object);

// Keeps the display on while the clips of its object play.
class KeepAliveBehaviour : public Platform::Component {
public:
    bool Loops = false;                                                     // a background: for a little longer only
    void Update() override;
};

// The colours of a text on a button that can be switched off.
class TextStyleComponent : public Platform::Component {
public:
    std::string StyleId;
    Platform::Color textDisabledColor, textEnabledColor;
};

void SetInteractable(Ref<Platform::Button> btn, bool interactable);         // with the colours of its texts
void SetEnabledColor(Platform::Text& text, bool enabled);

}
