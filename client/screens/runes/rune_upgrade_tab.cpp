/*
 * Keeps the rune of an open tab and plays the result of a change to it. The derived tab draws the
 * page in Show, changes the rune, then calls TellChange and ShowResult. The rune is looked up by
 * its id each time, so a lost one leads to no drawing.
 */
#include "client/screens/runes/rune_upgrade_tab.h"

#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

RuneUpgradeTab::RuneUpgradeTab(MetaClient& client) : ClientBase(client, ScreenType::RuneUpgrade) {}

void RuneUpgradeTab::Open(const RuneId& rune) {
    Close();
    current = rune;
    Refresh();
}

// Stopping comes first, so that a running result can't redraw the page after the choice is
// cleared.
void RuneUpgradeTab::Close() {
    result.Stop();
    current = {};
    Clear();
}

std::shared_ptr<Rune> RuneUpgradeTab::CurrentRune() const { return player.GetCollectedRune(current); }

void RuneUpgradeTab::Refresh() {
    if (auto rune = CurrentRune()) Show(*rune);
}

void RuneUpgradeTab::TellChange(const RuneId& id) {
    hub.RefreshPlayerStats();
    meta.RuneChanged(id);
    if (auto rune = player.GetCollectedRune(id); rune && rune->IsEquipped()) meta.HeroesChanged();
}

void RuneUpgradeTab::ShowResult(Button& button, Animator& circle, std::string trigger, std::vector<int32_t> changed) {
    result = hub.Start("Show what became of a rune", PlayResult(button, circle, std::move(trigger), std::move(changed)));
}

Routine RuneUpgradeTab::PlayResult(Ref<Button> button, Ref<Animator> circle, std::string trigger, std::vector<int32_t> changed) {
    // The destructor frees the button even if the routine is stopped during the clip; the
    // reference is tested because the button may be gone by then.
    struct Rest {
        explicit Rest(Ref<Button> button) : Resting(button) { Resting->Interactable = false; }
        ~Rest() { if (Resting) Resting->Interactable = true; }
        Ref<Button> Resting;
    };
    {
        Rest rest(button);
        co_yield circle->Play(trigger);
    }
    // Emptied before the redraw, so that IsShowingResult is false again when Show runs.
    result = {};
    Refresh();
    // Row 0 has the main bonus, so index 2 animates row 3.
    for (int32_t index : changed) BonusRow(size_t(index) + 1).GetOrAdd<Animator>().SetTrigger("BonusUpgraded");
}

void RuneUpgradeTab::PlaySound(const std::string& group, const std::string& variation, float delay) const {
    world.The<Audio>().Play(group, {.Delay = delay, .Variation = variation});
}

int32_t RuneUpgradeTab::ModificationsLeft(const Rune& rune) { return Rune::MaxModifications - rune.Modifications; }

}
