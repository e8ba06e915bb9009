/*
 * Shows the state of one rune place by switching its named children, and plays the clips with
 * which a rune arrives and leaves.
 */
#include "client/screens/runes/rune_element.h"

#include "platform/content/animator.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

void RuneElement::SetState(RuneState newState) {
    state = newState;
    bool isShown = state != RuneState::Empty && state != RuneState::Locked && state != RuneState::Unavailable;
    // Goes off with each new state, so whoever wants the mark must switch it on after SetState.
    SetActiveChild("Sold", false);
    SetActiveChild("Rune", isShown);
    SetActiveChild("Locked", state == RuneState::Locked);
    SetActiveChild("Unavailable", state == RuneState::Unavailable);
    SetActiveChild("Highlighted", state == RuneState::Highlighted);
}

void RuneElement::SetActiveChild(const std::string& name, bool active) {
    if (auto child = Owner().Search(name)) child->SetActive(active);
}

Running RuneElement::Bind() {
    // An unbinding that went on would end by setting the new rune's place to Empty.
    unbinding.Stop();
    return binding = Coroutines().Start("Bind", PlayBind());
}

void RuneElement::Unbind(bool animated) {
    // The id is gone at once, while the picture stays for the clip; without animation the state is
    // left to the caller.
    Id = {};
    if (!animated) return;
    binding.Stop();
    unbinding = Coroutines().Start("Unbind", PlayUnbind());
}

void RuneElement::Settle() {
    if (!IsMoving()) return;
    binding.Stop();
    unbinding.Stop();
    if (auto clips = Get<Animator>()) clips->SetTrigger("Idle");
}

Routine RuneElement::PlayBind() {
    if (auto clips = Get<Animator>()) co_yield clips->Play("Bind");
}

Routine RuneElement::PlayUnbind() {
    auto clips = Get<Animator>();
    if (clips) co_yield clips->Play("Unbind");
    // Waits for the clip, or the rune would vanish before it has flown out.
    SetState(RuneState::Empty);
    ElementFunction = RuneElementFunction::None;
    if (clips) clips->SetTrigger("Idle");                                   // the next rune is seen again
}

}
