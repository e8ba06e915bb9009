/*
 * Fills a bar's picture to a ratio, at once or over several frames, with optional text and further
 * bars on top. An animated request becomes a routine that waits until no fill runs and then enters
 * FillProgressBarInternal, where a Fill object holds the bar until the routine ends. The flags
 * filling and interrupt link the two: an override or an instant value raises interrupt, and the
 * running fill gives up after its next pause. Smaller components feed a bar on a timer signal and
 * switch rows of markers.
 */
#include "client/ui/widgets/progress_bar.h"

#include "client/shell/client_signals.h"
#include "client/shell/scene_tools.h"
#include "platform/scene/view.h"

#include <cmath>

namespace Qor::Client {

using namespace Platform;

static float RatioOf(float value, float range) { return range != 0 ? value / range : 0; }

// --- parts ------------------------------------------------------------------------------------------------------------------

void ProgressBar::Init() {
    // A failed search is not remembered, so the next FillBar() finds the picture made here.
    if (!FillBar()) InstantiateEmptyRect(Owner(), "Bar").Add<Image>();
    // ResetFill instead of Hide, because Hide does nothing where AllowHide is off.
    for (auto& bar : SubBars)
        if (bar) bar->ResetFill();
}

template<class T>
static Ref<T> FindPart(Object& bar, std::string_view name) {
    // Breadth first, so the object nearest to the bar wins over one of the same name deeper down.
    // If the winner lacks a T, the search does not go on.
    auto part = FindRecursiveBreadthFirst(bar, name);
    return part ? part->Get<T>() : nullptr;
}

Ref<Image> ProgressBar::FillBar() const {
    if (!fillBar) fillBar = FindPart<Image>(Owner(), "Bar");
    return fillBar;
}

Ref<Text> ProgressBar::Text() const {
    if (!text) text = FindPart<Platform::Text>(Owner(), "Text");
    return text;
}

// A titan's millions are read in full, too.
static Value InFull(float number) { return std::trunc(number) == number ? Value(int64_t(number)) : Value(number); }

void ProgressBar::ShowText(float current, float maximum) {
    Text()->SetText(Format(ShowMax ? "{0}/{1}" : "{0}", InFull(current), InFull(maximum)));
}

// The number is read back from the fill: with 100 to 300 and a fill of 0.5 it shows 200. It is
// rounded to a whole number and not shown below 0.
void ProgressBar::ShowAnimatedText(float fill) {
    if (!AnimateText || !UseText) return;
    ShowText(std::max(std::nearbyint(std::lerp(minValue, maxValue, fill)), 0.0f), maxValue);
}

// --- requests ---------------------------------------------------------------------------------------------------------------

void ProgressBar::SetInstant(float currentValue, float maximum, float minimum) {
    // An empty range would otherwise have no ratio: 0 of 0 shows as an empty bar, with the text
    // "0/1".
    if (maximum == 0) maximum = 1;
    if (UseText) ShowText(currentValue, maximum);
    fillAmount = AtLeastMinFill(RatioOf(currentValue - minimum, maximum - minimum));
    FillBar()->SetFill(fillAmount);
    interrupt = filling;                                                    // a running fill stops at its next step
}

void ProgressBar::SetFillAmount(float currentValue, float maximum, bool overrideQueue, bool ignoreEvents) {
    if (UseText && !AnimateText) ShowText(currentValue, maximum);
    if (overrideQueue) maximum = std::max(maximum, FillBar()->Fill());
    maxValue = maximum;
    SetFillRatio(RatioOf(currentValue, maximum), overrideQueue, currentValue > maximum, ignoreEvents);
}

void ProgressBar::SetFillRatio(float ratio, bool overrideQueue, bool overfill, bool ignoreEvents) {
    Coroutines().Start("FillProgressBarRoutine", FillRatioRoutine(ratio, overfill, overrideQueue, ignoreEvents));
}

// A fill that has just ended leaves the bar free for a moment: whoever waits already comes first.
Routine ProgressBar::FillRatioRoutine(float ratio, bool overfill, bool overrideQueue, bool ignoreEvents) {
    Ref<ProgressBar> self = this;
    if (overrideQueue && filling) {
        // The running fill already goes there, so a second one would only restart it. Once it is
        // interrupted it will not arrive, and the request must go on.
        if (ratio == fillAmount && !interrupt) co_return;
        interrupt = true;
    }
    // One pause lets the earlier waiters see the free bar first. Without it a request that comes
    // just as a fill ends would overtake them.
    if (waiting.Any()) co_yield Nothing;
    if (!self) co_return;
    auto place = waiting.Take();
    while (self && filling) co_yield Nothing;
    // The place is given up before the fill starts, so that waiting stands for requests that still
    // wait, not for the one that runs.
    place = {};
    if (self) co_await FillProgressBarInternal(ratio, FillTime, overfill, ignoreEvents);
}

Routine ProgressBar::FillProgressBarRoutine(float currentValue, float maximum, bool ignoreEvents, float minimum) {
    Ref<ProgressBar> self = this;
    while (self && filling) co_yield Nothing;
    if (!self) co_return;
    if (UseText && !AnimateText) ShowText(currentValue, maximum);
    // The range is set only after the wait, since a fill still running counts its text with the
    // old one.
    maxValue = maximum;
    minValue = minimum;
    float ratio = RatioOf(currentValue - minimum, maximum - minimum);
    co_await FillProgressBarInternal(ratio, FillTime, currentValue > maximum, ignoreEvents);
}

// --- a fill -----------------------------------------------------------------------------------------------------------------

// The bar is free again however the routine ends.
struct ProgressBar::Fill {
    // Clearing interrupt here keeps a request that ended the previous fill from stopping this one
    // too.
    explicit Fill(ProgressBar& bar) : Bar(bar) {
        bar.filling = true;
        bar.interrupt = false;
    }
    Fill(const Fill&) = delete;
    Fill& operator=(const Fill&) = delete;
    ~Fill() { if (Bar) Bar->filling = false; }
    explicit operator bool() const { return Bar && Bar->FillBar(); }        // there is still something to fill
    Ref<ProgressBar> Bar;
};

Routine ProgressBar::FillProgressBarInternal(float ratio, float time, bool overfill, bool ignoreEvents) {
    Fill fill(*this);
    ratio = fillAmount = AtLeastMinFill(ratio);
    float previous = FillBar()->Fill(), distance = ratio - previous;
    // With RelativeFillTime off, the way counts: from 0.2 to 0.7 with a time of 1 takes 0.5
    // seconds. With it on, the same fill takes the full second.
    float duration = RelativeFillTime ? time : time * std::abs(distance), passed = 0;
    if (duration <= 0) {
        FillBar()->SetFill(ratio);
        ShowAnimatedText(FillBar()->Fill());
        if (distance < 0) ClampSubBarFills();
    } else {
        // The product is negative as long as the fill is short of its goal, in either direction:
        // rising from 0.2 to 0.7 it is -0.5 * 0.5, falling back 0.5 * -0.5. With no distance it is
        // 0 and the loop is skipped.
        while (passed < duration && (FillBar()->Fill() - ratio) * distance < 0) {
            float next = FillBar()->Fill() + distance * Time().Delta / duration;
            // A long frame could step past the goal, so the step is cut off there.
            FillBar()->SetFill(distance > 0 ? std::min(ratio, next) : std::max(ratio, next));
            passed += Time().Delta;
            ShowAnimatedText(FillBar()->Fill());
            if (!ignoreEvents) OnProgressFillCycle(FillBar()->Fill(), previous);
            // The hook may have removed the bar or its picture, so this is asked before either is
            // used again.
            if (!fill) co_return;
            if (distance < 0) ClampSubBarFills();
            previous = FillBar()->Fill();
            co_yield Nothing;
            // An interrupted fill leaves the picture where it stands and skips the finish hook.
            // The next fill starts from there.
            if (!fill || interrupt) co_return;
        }
        FillBar()->SetFill(FinalFill(ratio, distance));
        ShowAnimatedText(FillBar()->Fill());
    }
    // The bar still counts as filling during this pause and the hook after it, so a fill requested
    // by the hook waits for this routine to end.
    co_yield Nothing;
    if (fill.Bar && !ignoreEvents) OnProgressFillFinish(overfill);
}

// A rise ends at MaxFill at most. A fall to 0 stays at 0 with AllowEmpty, else it ends at MinFill:
// with 0.05, an empty bar still shows 0.05.
float ProgressBar::FinalFill(float ratio, float distance) const {
    if (distance > 0) return std::min(ratio, MaxFill);
    if (distance == 0) return FillBar()->Fill();
    return ratio <= 0 && AllowEmpty ? ratio : std::max(ratio, MinFill);
}

// --- sub-bars ---------------------------------------------------------------------------------------------------------------

void ProgressBar::SetSubBarFill(int32_t subBarIndex, float ratio) {
    // The limit is the goal of the main fill, not where its picture stands now. An index out of
    // range throws.
    SubBars.at(size_t(subBarIndex))->SetFill(std::min(AtLeastMinFill(ratio), fillAmount));
}

void ProgressBar::SetSubBarFill(int32_t subBarIndex, float value, float maximum) {
    SetSubBarFill(subBarIndex, RatioOf(std::max(value, 0.0f), maximum));
}

void ProgressBar::HideSubBars(bool immediate) {
    for (auto& bar : SubBars) bar->Hide(immediate);
}

// Setting the fill directly plays no clip. It also replaces pendingFill, so a refresh still
// running cannot bring the longer fill back.
void ProgressBar::ClampSubBarFills() {
    float most = FillBar()->Fill();
    for (auto& bar : SubBars)
        if (bar->IsVisible() && bar->Bar().Fill() > most) bar->SetFillInternal(most);
}

// Without a clip that makes the call it is made at once.
void SubBar::Trigger(std::string_view name, std::string_view call, void (SubBar::*otherwise)()) {
    auto* clips = Owner().TryGet<ITriggers>();
    if (clips) clips->SetTrigger(name);
    if (otherwise && !(clips && clips->Makes(name, call))) (this->*otherwise)();
}

void SubBar::SetFill(float ratio) {
    Owner().SetActive(true);
    if (!Animate) {
        SetFillInternal(ratio);
        State = SubBarStates::Showing;
    } else if (State == SubBarStates::Refreshing) {
        pendingFill = ratio;                                                // the running refresh shows it
    } else if (State == SubBarStates::Showing) {
        if (ratio == currentFill) return;
        pendingFill = ratio;
        // The state comes before the trigger: without a clip Refresh runs at once, and it does
        // nothing in any other state.
        State = SubBarStates::Refreshing;
        Trigger("Refresh", "SubBar.Refresh", &SubBar::Refresh);
    } else {
        // Coming from Hiding, this also cancels the hide: FinishHide then finds another state and
        // leaves the bar alone.
        State = SubBarStates::Showing;
        Trigger("Show", {}, nullptr);
        SetFillInternal(ratio);
    }
}

void SubBar::SetFillInternal(float ratio) {
    Bar().SetFill(ratio);
    currentFill = pendingFill = ratio;
}

void SubBar::Refresh() {
    if (State != SubBarStates::Refreshing) return;                          // hidden before the clip came so far
    SetFillInternal(pendingFill);
    State = SubBarStates::Showing;
}

void SubBar::Hide(bool immediate) {
    if (!AllowHide) return;
    if (!Animate || immediate) return ResetFill();
    State = SubBarStates::Hiding;
    Trigger("Hide", "SubBar.ResetFill", &SubBar::ResetFill);
}

void SubBar::FinishHide() {
    if (State == SubBarStates::Hiding) ResetFill();
}

void SubBar::ResetFill() {
    State = SubBarStates::Hidden;
    currentFill = -1;
    Owner().SetActive(false);
    Bar().SetFill(0);
}

// --- companions -------------------------------------------------------------------------------------------------------------

void ProgressBarRefresher::Set(std::function<float()> newProgress) {
    progress = std::move(newProgress);
    Refresh();
}

void ProgressBarRefresher::Refresh() {
    // The function gives a ratio from 0 to 1, which the range 0 to 1 passes on as it is.
    if (ProgressBar) ProgressBar->SetInstant(progress(), 1, 0);
}

void ProgressBarRefresher::OnEnable() { World().The<ClientSignals>().RefreshTimers.Add<&ProgressBarRefresher::Refresh>(*this); }
void ProgressBarRefresher::OnDisable() { World().The<ClientSignals>().RefreshTimers.Remove<&ProgressBarRefresher::Refresh>(*this); }

void ProgressionMarkers::SetMarkerObjects(const std::vector<Ref<Object>>& objects) {
    Markers.clear();
    for (auto& object : objects) Markers.push_back({{object}});
}

void ProgressionMarkers::SetProgress(int32_t progressIndex) {
    // With an index of 2, markers 0 and 1 are reached. The signed comparison makes a negative
    // index reach none.
    for (size_t i = 0; i < Markers.size(); i++) SetMarkerProgress(Markers[i], int32_t(i) < progressIndex);
}

void ProgressionMarkers::SetMarkerProgress(const Marker& marker, bool reached) {
    for (auto& object : marker.MarkerObjects) object->SetActive(reached);
}

// The objects stay switched on and only change colour, so each of them needs a Graphic.
void ColorProgressionMarkers::SetMarkerProgress(const Marker& marker, bool reached) {
    for (auto& object : marker.MarkerObjects) object->Get<Graphic>()->Color = reached ? EnableColor : DisableColor;
}

}
