/*
 * Small helpers for what is on the display, most of them run once a frame: frame rates, repaints,
 * camera sizes and signs of life while something animates. The rate counter gathers frames in two
 * windows that start again from zero when their time is up. The geometry functions only measure
 * and change nothing. The button functions store the new state first and then recolour the texts
 * below from their style component.
 */
#include "client/ui/widgets/display_helpers.h"

#include "client/shell/power_manager.h"
#include "core/log.h"
#include "platform/ui/screen.h"

#include <cmath>

namespace Qor::Client {

using namespace Platform;

// --- frame rate -------------------------------------------------------------------------------------------------------------

void FPSCounter::Window::Add(float frameTime, float rate) {
    TimeLeft -= frameTime;
    // Rates are summed, not times, so Average is the plain mean: frames at 100 and 50 give 75. It
    // divides by Frames, so Add has to come first.
    Accum += rate;
    Frames++;
}

void FPSCounter::ColorByRate(Text& text, float rate) const {
    static constexpr Color green{0, 1, 0, 1}, yellow{1, 0.92f, 0.016f, 1}, red{1, 0, 0, 1};
    // With the default thresholds 60 and more is green, 20 up to just under 60 yellow, and less
    // than 20 red.
    text.Color = rate >= float(yellowThreshold) ? green : rate < float(redThreshold) ? red : yellow;
}

static float OneDecimal(float value) { return std::nearbyint(value * 10) / 10; }

void FPSCounter::ShowRate(Text& text, std::string_view format, float rate) const {
    text.SetText(Format(format, OneDecimal(rate)));
    // The unrounded rate decides: at a threshold of 60, 59.96 reads as 60 but is yellow.
    ColorByRate(text, rate);
}

void FPSCounter::Update() {
    float frameTime = Time().Delta;
    if (frameTime <= 0) return;                                             // game time stands still
    // Delta is game time, so the scale brings back the real rate: at half speed a delta of 0.01
    // gives 0.5 / 0.01 = 50.
    float rate = Time().Scale / frameTime;
    if (fpsText) {
        fpsText->SetText(Format("FPS: {0}, ms: {1}", OneDecimal(1 / frameTime), frameTime * 1000));
        ColorByRate(*fpsText, 1 / frameTime);
    }
    if (averageText) {
        averageWindow.Add(frameTime, rate);
        // A fresh counter has no time left, so the very first frame already shows a value; later
        // ones follow every AverageRefreshTime seconds.
        if (averageWindow.TimeLeft <= 0) {
            ShowRate(*averageText, "Average: {0}", averageWindow.Average());
            averageWindow = {.TimeLeft = AverageRefreshTime};
        }
    }
    if (minText) {
        minWindow.Add(frameTime, rate);
        float lowest = std::min(1 / frameTime, minWindow.Average());
        // A lower value is shown at once and starts the window again. When the time runs out the
        // new value replaces the old one even if it is higher, so an old dip is forgotten.
        if (minWindow.TimeLeft <= 0 || lowest < min) {
            min = lowest;
            ShowRate(*minText, "Min: {0}", min);
            minWindow = {.TimeLeft = MinRefreshTime};
        }
    }
}

// --- forced updates ---------------------------------------------------------------------------------------------------------

static void ForceElement(Object& object) {
    for (auto& graphic : object.AllInChildren<Graphic>(true)) graphic->Repaint();
}

bool ForceUpdateUIElements::SomethingMoves() const {
    // A tracked animator decides alone, without a look at those below. AnimationToTrack is only
    // followed when AnimatorToTrack is empty, and then it must be set.
    if (AnimationToTrack || AnimatorToTrack) return AnimatorToTrack || AnimationToTrack->Playing();
    return std::ranges::any_of(Owner().AllInChildren<Animator>(true), [](auto& animator) { return animator->Playing(); });
}

void ForceUpdateUIElements::Update() {
    if (OnlyDuringAnimation && !SomethingMoves()) return;
    if (UpdateSelf) ForceElement(Owner());
    ForceChildren(Owner());
}

void ForceUpdateUIElements::ForceChildren(Object& parent) {
    for (size_t i = 0; i < parent.ChildCount(); i++) {
        ForceElement(parent.Child(i));
        if (UpdateGrandchildren) ForceChildren(parent.Child(i));
    }
}

void MatchCameraSize::Start() {
    // A camera that was set beforehand stays.
    if (!MainCamera) MainCamera = Camera::Main(World());
}

void MatchCameraSize::Update() {
    auto own = Get<Camera>();
    if (own && MainCamera) own->OrthographicSize = MainCamera->OrthographicSize;
}

// OrthographicSize is half the height: 5 on 1920 by 1080 pixels gives a height of 10 and a width
// of about 17.8, centred on the camera.
Platform::Rect OthographicBounds(const Camera& camera) {
    Vec2 pixels = camera.World().The<Screen>().Pixels();
    float height = 2 * camera.OrthographicSize;
    Vec2 size{pixels.X / pixels.Y * height, height};
    return {camera.Owner().Position().XY() - size * 0.5f, size};
}

// Turns two opposite corners into pixels and says no only if the span between them lies wholly
// beyond one edge. min and max make it irrelevant which corner comes out lower. Touching an edge
// still counts as on display.
bool IsOnDisplay(const Object& object) {
    auto& screen = object.World().The<Screen>();
    auto rect = object.Rect();
    Vec2 from = screen.PixelsOf(object.Layer(), object.ToWorld(rect.Min)), to = screen.PixelsOf(object.Layer(), object.ToWorld(rect.Max()));
    for (int axis : {0, 1})
        if (std::min(from[axis], to[axis]) > screen.Pixels()[axis] || std::max(from[axis], to[axis]) < 0) return false;
    return true;
}

void KeepAliveBehaviour::Update() {
    auto clips = Get<Animator>();
    if (!clips || !clips->Playing()) return;
    // Clips that don't loop count wherever they are; looping ones only while their object is on
    // display.
    if (!Loops) return World().The<ClientSignals>().Ping("animation", WakeState::Animating);
    if (IsOnDisplay(Owner())) World().The<PowerManager>().PingBgAnim();
}

// --- buttons ----------------------------------------------------------------------------------------------------------------

void SetInteractable(Ref<Button> btn, bool interactable) {
    if (!btn) return ClientLog.Error("SetInteractable called for null button.");
    // Without a change the texts keep whatever colours they have.
    if (btn->Interactable == interactable) return;
    btn->Interactable = interactable;
    for (auto& text : btn->Owner().AllInChildren<Text>(true)) SetEnabledColor(*text, interactable);
}

void SetEnabledColor(Text& text, bool enabled) {
    auto style = text.Get<TextStyleComponent>();
    // Such a text keeps its colour, and SetInteractable goes on with the others.
    if (!style) return ClientLog.Error("Text component {0} doesn't contain style container.", text.Owner().Name);
    text.Color = enabled ? style->textEnabledColor : style->textDisabledColor;
}

}
