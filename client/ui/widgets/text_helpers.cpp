/*
 * Small components that set the text or colour of labels. TextProxy passes one value to many
 * texts, and TextColor picks from a list of colours, with an optional delay and fade run by a
 * single routine that reads its orders from waiting. The refreshers listen to the client's timer
 * signal while they are enabled and work out their value anew each time.
 */
#include "client/ui/widgets/text_helpers.h"

#include "client/shell/client_signals.h"
#include "core/log.h"
#include "platform/draw/painter.h"
#include "platform/scene/world.h"

#include <algorithm>

namespace Qor::Client {

using Platform::Color;

// --- TextProxy ------------------------------------------------------------------------------------------------------------

static void CollectTexts(const Platform::Object& object, std::vector<Platform::Ref<Platform::Text>>& texts) {
    if (auto text = object.Get<Platform::Text>()) texts.push_back(text);
    for (auto& child : object.Children()) CollectTexts(*child, texts);
}

void TextProxy::Awake() {
    if (Texts.empty()) CollectTexts(Owner(), Texts);
    // A text set before this point is kept; otherwise the first label supplies it.
    if (currentText.empty() && !Texts.empty() && Texts[0]) currentText = Texts[0]->GetText();
}

void TextProxy::SetText(std::string text) { SetTexts(currentText = std::move(text)); }
void TextProxy::SetColor(Platform::Color color) { SetColors(currentColor = color); }

void TextProxy::SetTexts(const std::string& text) {
    if (Texts.empty()) CollectTexts(Owner(), Texts);                             // while it is still hidden
    for (auto& part : Texts)
        if (part) part->SetText(text);
}

void TextProxy::SetColors(Platform::Color color) {
    if (Texts.empty()) CollectTexts(Owner(), Texts);
    for (auto& part : Texts)
        if (part) part->Color = color;
}

// --- TextColor ------------------------------------------------------------------------------------------------------------

Color TextColor::At(int32_t index) const { return colors.at(size_t(std::clamp(index, 0, int32_t(colors.size()) - 1))); }

void TextColor::Put(Color color) {
    if (auto text = Text ? Text : Get<Platform::Text>()) text->Color = color;
}

void TextColor::Show(int32_t index) {
    Put(At(index));
    shown = index;
    // This also calls off a change that still waits, as MakeChange stops once waiting is empty.
    waiting.reset();
}

void TextColor::SetColor(int32_t index, float delay, float fadeTime) {
    // A negative fade time means no fade. Such a request is dropped while a fade runs, so the fade
    // reaches its own colour.
    if (delay <= 0 && fadeTime < 0) {
        if (!isFading) Show(index);
        return;
    }
    // A newer order replaces the older one. A running routine picks it up without restarting its
    // clock: one second into a delay, a new delay of 1.5 leaves half a second.
    waiting = {index, delay, fadeTime};
    if (IsAttached() && ActiveAndEnabled()) Begin();
}

void TextColor::OnEnable() {
    if (waiting) Begin();
    else Show(shown);
}

void TextColor::Begin() {
    ClientLog.Debug("DelayedSetColorRoutine Start");
    // Only one routine may run, or two would write different colours in turn.
    if (!std::exchange(isChanging, true)) Coroutines().Start("Change of a colour", MakeChange());
}

Routine TextColor::MakeChange() {
    for (float time = 0; waiting && time < waiting->Delay; time += Time().Delta) co_yield Nothing;
    if (waiting && waiting->FadeTime >= 0) ClientLog.Debug("DelayedSetColorRoutine Fading");
    Color before = At(shown);
    isFading = true;
    for (float time = 0; waiting && time < waiting->FadeTime; time += Time().Delta) {
        // After 0.5 of 2 seconds the colour is a quarter of the way from the old one to the new.
        Put(Mix(before, At(waiting->Index), time / waiting->FadeTime));
        co_yield Nothing;
    }
    isFading = isChanging = false;
    ClientLog.Debug("DelayedSetColorRoutine {0}", waiting ? "Complete" : "Fail");
    // The fade stops just short of its end; Show sets the exact colour, remembers it and clears
    // the order.
    if (waiting) Show(waiting->Index);                                      // else another colour came in between
}

// --- what is refreshed once a second ----------------------------------------------------------------------------------------

void TextRefresher::Set(std::string newFormat, std::function<std::string()> newParameter) {
    Format = std::move(newFormat);
    parameter = std::move(newParameter);
    Refresh();
}

void TextRefresher::Refresh() {
    // The qualified name is needed, as the member Format hides the function.
    if (auto text = Text ? Text : Get<Platform::Text>()) text->SetText(Qor::Format(Format, parameter()));
}

void TextRefresher::OnEnable() { World().The<ClientSignals>().RefreshTimers.Add<&TextRefresher::Refresh>(*this); }
void TextRefresher::OnDisable() { World().The<ClientSignals>().RefreshTimers.Remove<&TextRefresher::Refresh>(*this); }

void CallbackRefresher::Set(std::function<bool()> newCondition, std::function<void()> newCall) {
    condition = std::move(newCondition);
    call = std::move(newCall);
    // The state to compare with is taken once, here. Refresh does not update it, so the call
    // repeats at each signal while the condition differs from it.
    before = condition();
}

void CallbackRefresher::Refresh() {
    if (!call || condition() == before) return;
    ClientLog.Debug("CallbackRefresher triggered!");
    // A copy, because a Set from inside the call would replace the function while it runs.
    auto present = call;                                                    // which may set another one
    present();
}

void CallbackRefresher::OnEnable() { World().The<ClientSignals>().RefreshTimers.Add<&CallbackRefresher::Refresh>(*this); }
void CallbackRefresher::OnDisable() { World().The<ClientSignals>().RefreshTimers.Remove<&CallbackRefresher::Refresh>(*this); }

}
