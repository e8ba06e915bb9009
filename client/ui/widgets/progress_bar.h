#pragma once

#include "client/shell/holds.h"
#include "platform/ui/text.h"

#include <functional>

namespace Qor::Client {

using Platform::Object;
using Platform::Ref;

ENUM(SubBarStates, int32_t, Hidden, Hiding, Refreshing, Showing)

// A second fill over the main one: the damage that is about to come, for example. With Animate its object needs clips for "Show",
// "Refresh" and "Hide"; the last two call Refresh and ResetFill.
class SubBar : public Platform::Component {
public:
    bool Animate = false;
    bool AllowHide = true;
    SubBarStates State = SubBarStates::Hiding;
    Platform::Image& Bar() const { return *Get<Platform::Image>(); }
    float CurrentFill() const { return currentFill; }                       // -1 while hidden
    bool IsVisible() const { return State == SubBarStates::Showing || State == SubBarStates::Refreshing; }
    void SetFill(float ratio);
    void SetFillInternal(float ratio);
    void Refresh();                                                         // the new value appears
    void Hide(bool immediate);
    void ResetFill();
    void FinishHide();                                                      // by the clip, which may come too late
private:
    void Trigger(std::string_view name, std::string_view call, void (SubBar::*otherwise)());
    float currentFill = -1, pendingFill = 0;
};

// Shows a ratio as the fill of the picture "Bar" below it, and a value in "Text". Animated fills run one after the other.
class ProgressBar : public Platform::Component {
public:
    bool UseText = false;
    bool AnimateText = false;                                               // the text counts along
    bool ShowMax = true;
    float MaxFill = 1, MinFill = 0;                                         // where a growing fill ends at most; the smallest that is not 0
    bool AllowEmpty = true;
    float FillTime = 1;
    bool RelativeFillTime = true;                                           // off: FillTime is that of a whole bar
    std::vector<Ref<SubBar>> SubBars;

    Ref<Platform::Image> FillBar() const;
    Ref<Platform::Text> Text() const;
    float FillAmount() const { return fillAmount; }                         // where the latest fill goes
    bool Filling() const { return filling; }
    void SetFilling(bool value) { filling = value; }
    void FinishFill() { filling = false; }

    void SetInstant(float currentValue, float maxValue, float minValue);
    // An override stops the present fill; the others wait for it. Ignored events call no hooks.
    void SetFillAmount(float currentValue, float maxValue, bool overrideQueue = false, bool ignoreEvents = false);
    void SetFillRatio(float ratio, bool overrideQueue, bool overfill, bool ignoreEvents);
    Routine FillRatioRoutine(float ratio, bool overfill, bool overrideQueue, bool ignoreEvents);
    Routine FillProgressBarRoutine(float currentValue, float maxValue, bool ignoreEvents, float minValue);
    void SetSubBarFill(int32_t subBarIndex, float ratio);
    void SetSubBarFill(int32_t subBarIndex, float value, float maxValue);
    void HideSubBars(bool immediate);
    void HideSubBar(int32_t subBarIndex) { SubBars.at(size_t(subBarIndex))->Hide(false); }
    void ClampSubBarFills();                                                // none reaches further than the main one

    void Awake() override { Init(); }
protected:
    virtual void Init();
    virtual Routine FillProgressBarInternal(float ratio, float time, bool overfill, bool ignoreEvents);
    virtual void OnProgressFillCycle(float currentFill, float prevFill) { (void)currentFill, (void)prevFill; }      // after every step
    virtual void OnProgressFillFinish(bool overfill) { (void)overfill; }
private:
    struct Fill;
    float AtLeastMinFill(float ratio) const { return ratio > 0 && ratio < MinFill ? MinFill : std::max(ratio, 0.0f); }
    float FinalFill(float ratio, float distance) const;
    void ShowText(float current, float maximum);
    void ShowAnimatedText(float fill);
    mutable Ref<Platform::Image> fillBar;
    mutable Ref<Platform::Text> text;
    float fillAmount = 0;
    bool filling = false, interrupt = false;
    Holds waiting;                                                          // of fills for the present one
    float maxValue = 1, minValue = 0;                                       // of the text that counts along
};

// Feeds a bar whenever the client refreshes its timers.
class ProgressBarRefresher : public Platform::Component {
public:
    Ref<Client::ProgressBar> ProgressBar;
    void Set(std::function<float()> newProgress);
    void Refresh();
    void OnEnable() override;
    void OnDisable() override;
private:
    std::function<float()> progress = [] { return 0.0f; };
};

// A row of markers, on up to an index.
class ProgressionMarkers : public Platform::Component {
public:
    struct Marker { std::vector<Ref<Object>> MarkerObjects; };
    std::vector<Marker> Markers;
    void SetMarkerObjects(const std::vector<Ref<Object>>& objects);         // one marker for each
    void SetProgress(int32_t progressIndex);
protected:
    virtual void SetMarkerProgress(const Marker& marker, bool reached);
};

class ColorProgressionMarkers : public ProgressionMarkers {
public:
    Platform::Color EnableColor{0, 1, 0, 1}, DisableColor;
protected:
    void SetMarkerProgress(const Marker& marker, bool reached) override;
};

}
