/*
 * Changes what is seen over time: children that replace one another, an image that runs through
 * colours, and a tip that waits for the login. FadeTo either switches at once or starts a
 * coroutine; isFading and queuedName link the two, so that a wish made during a fade is taken up
 * at its end. The colour is worked out afresh from the time since the last reset, so no step is
 * stored.
 */
#include "client/ui/widgets/fader.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "core/log.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/game.h"
#include "platform/draw/painter.h"

#include <cmath>

namespace Qor::Client {

using Platform::Color;
using Platform::VisibilityGroup;

// --- Fader ----------------------------------------------------------------------------------------------------------------

void Fader::Init() {
    // Runs once, from Awake or from a FadeTo that comes earlier.
    if (std::exchange(isReady, true) || Owner().ChildCount() == 0) return;
    for (auto& child : Owner().Children()) child->SetActive(false);
    Show(defaultElement ? *defaultElement : Owner().Child(Owner().ChildCount() - 1));
}

void Fader::Show(Object& part) {
    part.GetOrAdd<VisibilityGroup>().Alpha = 1;
    part.SetActive(true);
    // The old part goes only after the new one is on, and showing the current part again must not
    // switch it off.
    if (current && current != part) current->SetActive(false);
    current = part;
}

void Fader::FadeTo(const std::string& part, float fadeTime) {
    if (!IsAttached()) return;
    Init();
    if (isFading) {
        queuedName = part;
        return;
    }
    if (current && current->IsNamed(part)) return;
    auto found = Owner().Find(part);
    if (!found) return ClientLog.Error("Couldn't find element! Name: {0}", part);
    // At the end of the children it lies above the current part, which stays on beneath it until
    // the fade is over.
    found->SetSiblingIndex(Owner().ChildCount() - 1);
    if (fadeTime > 0) Coroutines().Start("Fade", Fade(found, fadeTime));
    else Show(*found);
}

Routine Fader::Fade(Ref<Object> part, float fadeTime) {
    isFading = true;
    Ref<VisibilityGroup> group = part->GetOrAdd<VisibilityGroup>();
    group->Alpha = 0;
    part->SetActive(true);
    while (group && group->Alpha < 1) {
        // With a fadeTime of 0.5 and frames of 0.1 seconds each adds 0.2, so it takes about five.
        // FadeTo lets only times above 0 come here, which keeps the division valid. The group is
        // checked in each round, as the part may be gone after a yield.
        group->Alpha = std::min(1.0f, group->Alpha + Time().Delta / fadeTime);
        co_yield Nothing;
    }
    if (part) Show(*part);
    co_yield Nothing;
    // Must come before the next FadeTo, which would otherwise only queue the name again. The
    // queued part fades with the member FadeTime.
    isFading = false;
    if (auto next = std::exchange(queuedName, ""); !next.empty()) FadeTo(next);
}

// --- CycleImageColors -------------------------------------------------------------------------------------------------------

void CycleImageColors::SetColors(std::vector<Color> newColors) {
    colors = std::move(newColors);
    Reset();
}

void CycleImageColors::Reset() {
    start = Time().Now;
    isFading = false;
    if (auto image = Get<Platform::Image>(); image && !colors.empty()) image->Color = colors[0];
}

void CycleImageColors::Update() {
    auto image = Get<Platform::Image>();
    if (!image || colors.empty()) return;
    double turn = double(CycleTime) + double(FadeTime), time = Time().Now - start;
    // With CycleTime 1, FadeTime 1 and time 3.5 a turn lasts 2, number is 1 and part is 3.5 - 2 -
    // 1 = 0.5: halfway from the second colour to the third. After the last colour comes the first.
    // If both times are 0 the first colour stays.
    double number = turn > 0 ? std::floor(time / turn) : 0;
    float part = FadeTime > 0 ? float(std::max(0.0, time - number * turn - double(CycleTime))) / FadeTime : 0;
    auto index = size_t(number) % colors.size();
    isFading = part > 0;
    image->Color = Mix(colors[index], colors[(index + 1) % colors.size()], part);
}

// --- TipPanel ---------------------------------------------------------------------------------------------------------------

void TipPanel::Awake() {
    if (NextTipButton) NextTipButton->OnClick.Add<&TipPanel::RandomizeTip>(*this);
}

void TipPanel::Update() {
    if (!hasTip) RandomizeTip();
}

void TipPanel::RandomizeTip() {
    auto* hub = ClientHandler::Of(World());
    // Stays false before the login, so Update tries again in the next frame.
    hasTip = hub && hub->Game.IsLoggedIn();
    Enable(Owner().GetOrAdd<VisibilityGroup>(), hasTip, hasTip, false);
    if (hasTip && Text) Text->SetText(hub->Game.GetRandomTip().Description());
}

}
