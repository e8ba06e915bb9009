#pragma once

#include "platform/ui/button.h"
#include "platform/ui/text.h"

#include <string>
#include <vector>

namespace Qor::Client {

// Shows one of its children at a time, the last one first. Another one fades in above it.
class Fader : public Platform::Component {
public:
    float FadeTime = 1;                                                     // seconds
    Platform::Ref<Platform::Object> defaultElement;                         // is shown first instead
    void FadeTo(const std::string& part) { FadeTo(part, FadeTime); }        // during a fade: afterwards, and only the last one asked for
    void FadeTo(const std::string& part, float fadeTime);                   // 0: at once
    void Awake() override { Init(); }
private:
    void Init();
    void Show(Platform::Object& part);
    Routine Fade(Platform::Ref<Platform::Object> part, float fadeTime);

    Platform::Ref<Platform::Object> current;
    bool isReady = false, isFading = false;
    std::string queuedName;
};

// Leads the image of its object through a list of colours.
class CycleImageColors : public Platform::Component {
public:
    float FadeTime = 1, CycleTime = 1;                                      // seconds from one colour to the next, and with each
    void SetColors(std::vector<Platform::Color> newColors);
    void Clear() { SetColors({}); }
    void Reset();                                                           // begins with the first colour again
    bool CanFade() const { return !colors.empty() && !isFading; }
    void Update() override;
private:
    std::vector<Platform::Color> colors;
    double start = 0;                                                       // of the first colour
    bool isFading = false;
};

// Tells something about the game, something else whenever its button is pressed. Nothing before the login.
class TipPanel : public Platform::Component {
public:
    Platform::Ref<Platform::Text> Text;
    Platform::Ref<Platform::Button> NextTipButton;
    void Awake() override;
    void OnEnable() override { hasTip = false; }
    void Update() override;
    void RandomizeTip();
private:
    bool hasTip = false;
};

}
