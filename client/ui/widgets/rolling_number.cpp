/*
 * Shows a number as text and counts it to new targets in routines that run one after the other.
 * Roll chains each routine to the last one still running, RollAfter does the counting, and Write
 * stores and shows each value. Stop ends the whole chain, which Reset and an overriding Roll rely
 * on.
 */
#include "client/ui/widgets/rolling_number.h"

#include "client/shell/client_handler.h"
#include "core/log.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "platform/content/animator.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Platform;

void RollingNumber::Write(int32_t value) {
    number = value;
    auto text = Owner().InChildren<Text>(true);
    if (!text)
        return ClientLog.Error("Error, no Text component found! {0} or one of its child objects must have Text component!", Owner().Path());
    auto* hub = ClientHandler::Of(World());
    auto digits = Abbreviate && hub ? Engine::Str::FormatAbbreviateNumber(value, hub->Game.Metagame()) : Format("{0}", value);
    text->SetText(Prefix + digits + Suffix);
}

// Computed in 64 bits, as the way from -2000000000 to 2000000000 does not fit in 32. Fractions are
// cut: halfway from 10 to 15 is 12.
void RollingNumber::RefreshNumber(float progress) { Write(int32_t(from + int64_t(double(int64_t(to) - from) * progress))); }

void RollingNumber::Show() { Owner().SetActive(true); }
void RollingNumber::Hide() { Owner().SetActive(false); }

void RollingNumber::Stop() {
    for (auto& roll : std::exchange(rolls, {})) roll.Stop();
}

void RollingNumber::Reset(int32_t value) {
    // Stopped first, or a running roll would write over the new value.
    Stop();
    Write(value);
    if (auto clips = Owner().Get<Animator>()) clips->SetTrigger("Reset");
}

Running RollingNumber::Roll(int32_t target, bool overrideQueue, std::optional<Color> color) {
    Show();
    if (auto text = Owner().InChildren<Text>(true); text && color) text->Color = *color;
    // Ended rolls go first, so that the last entry is one that can still be waited for.
    std::erase_if(rolls, [](auto& roll) { return !roll; });
    if (overrideQueue) Stop();
    // Still not active after Show, so the number does not count: it takes the target now, and the
    // caller gets an empty handle.
    if (!Owner().Active()) {
        Reset(target);
        if (HideOnLimit && target == HideLimit) Hide();
        return {};
    }
    auto before = rolls.empty() ? Running() : rolls.back();
    return rolls.emplace_back(Coroutines().Start("Roll", RollAfter(before, target)));
}

Routine RollingNumber::RollAfter(Running before, int32_t target) {
    if (before) co_yield before.Wait();
    // Read after the wait, because the roll before has changed the number by now.
    from = number;
    to = target;
    auto clips = Owner().Get<Animator>();
    if (clips && from != to) clips->SetTrigger(to > from ? positiveTrigger : "NegativeBounce");
    for (float passed = 0; from != to && passed < RollTime && Owner().Active(); passed += World().Time.Delta) {
        RefreshNumber(passed / RollTime);
        co_yield Nothing;
    }
    // The loop stops short of the full way, or early when switched off; this sets the exact
    // target.
    Write(target);
    // This roll counts itself, so more than one means that another still waits and the number must
    // stay visible.
    bool goesOn = std::ranges::count_if(rolls, [](auto& roll) { return bool(roll); }) > 1;
    if (HideOnLimit && target == HideLimit && !goesOn) Hide();
}

}
