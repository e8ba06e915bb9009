/*
 * Shows the outcome of rune actions on the hero rune screen, in the workshop and in the player
 * stats. The equip, unequip and disenchant handlers stop at a failed event, so the screens keep
 * what they showed. Upgrades and tuning are passed on as routines instead, one to the event pump
 * and the other to the menu queue.
 */
#include "client/reactions/rune_reactions.h"

#include "client/screens/menu/menu_queue.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/dismantle_dialogs.h"
#include "client/screens/runes/hero_runes.h"
#include "client/screens/runes/rune_upgrade.h"
#include "client/screens/runes/workshop.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "client/shell/main_menu_page.h"
#include "engine/messages/game_events.h"

namespace Qor::Client {

using namespace Engine;

void RuneReactions::HandleEvent(const EquipRuneEvent& event) {
    if (!event.Success) return;
    auto& meta = *hub.MetaClient;
    meta.HeroRunes->BindRune(event.RuneId, event.RuneSetActivated, true);
    meta.HeroRunes->OpenRunePanel(event.RuneId);
    meta.RuneChanged(event.RuneId);
    meta.HeroesChanged();
    hub.RefreshPlayerStats();
}

void RuneReactions::HandleEvent(const UnequipRuneEvent& event) {
    if (!event.Success) return;
    auto& meta = *hub.MetaClient;
    // The second argument is the reverse of Replace: a rune that makes way for another passes
    // false, a plain removal passes true.
    meta.HeroRunes->UnbindRune(event.Slot, !event.Replace);
    meta.HeroRunes->OpenRunePanel(event.RuneId);
    meta.RuneChanged(event.RuneId);
    meta.HeroesChanged();
    hub.RefreshPlayerStats();
}

void RuneReactions::HandleEvent(const UpgradeRuneEvent& event) {
    // Success isn't looked at here: the routine gets the whole event, failed or not.
    hub.EventPump->RunAfter("PlayRuneUpgradeResults", hub.MetaClient->RuneUpgrade->PlayRuneUpgradeResults(event));
}

void RuneReactions::HandleEvent(const DisenchantRuneEvent& event) {
    if (!event.Success) return;
    auto& meta = *hub.MetaClient;
    SendDismantleResult(meta, event);
    meta.HeroRunes->DisableRuneDismantle();
    meta.HeroRunes->CloseRunePanel();
    meta.Workshop->CloseTinkererRuneCard();
    // Passes a default id instead of the one in the event, unlike equip and unequip, which name
    // their rune.
    meta.RuneChanged(RuneId());
    hub.RefreshPlayerStats();
}

void RuneReactions::HandleEvent(const RuneTuningInProgressEvent& event) {
    hub.MetaClient->MenuQueue->Add(MainMenuPage::Any, "RuneTuningInProgressRoutine", hub.MetaClient->Workshop->ShowTuning(event.RuneIds));
}

}
