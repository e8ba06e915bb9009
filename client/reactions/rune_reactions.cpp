#include "client/reactions/hero_reactions.h"
#include "client/screens/menu/menu_queue.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/dismantle_dialogs.h"
#include "client/screens/runes/hero_runes.h"
#include "client/screens/runes/rune_upgrade.h"
#include "client/screens/runes/workshop.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "engine/foundation/game_events.h"

namespace Qor::Client {

using namespace Engine;

void HeroReactions::HandleEvent(const EquipRuneEvent& event) {
    if (!event.Success) return;
    auto& meta = *hub.MetaClient;
    meta.HeroRunes->BindRune(event.RuneId, event.RuneSetActivated, true);
    meta.HeroRunes->OpenRunePanel(event.RuneId);
    meta.RuneChanged(event.RuneId);
    meta.HeroesChanged();
    hub.RefreshPlayerStats();
}

void HeroReactions::HandleEvent(const UnequipRuneEvent& event) {
    if (!event.Success) return;
    auto& meta = *hub.MetaClient;
    meta.HeroRunes->UnbindRune(event.Slot, !event.Replace);
    meta.HeroRunes->OpenRunePanel(event.RuneId);
    meta.RuneChanged(event.RuneId);
    meta.HeroesChanged();
    hub.RefreshPlayerStats();
}

void HeroReactions::HandleEvent(const UpgradeRuneEvent& event) {
    hub.EventPump->RunAfter("PlayRuneUpgradeResults", hub.MetaClient->RuneUpgrade->PlayRuneUpgradeResults(event));
}

void HeroReactions::HandleEvent(const DisenchantRuneEvent& event) {
    if (!event.Success) return;
    auto& meta = *hub.MetaClient;
    SendDismantleResult(meta, event);
    meta.HeroRunes->DisableRuneDismantle();
    meta.HeroRunes->CloseRunePanel();
    meta.Workshop->CloseTinkererRuneCard();
    meta.RuneChanged(RuneId());
    hub.RefreshPlayerStats();
}

void HeroReactions::HandleEvent(const RuneTuningInProgressEvent& event) {
    auto& meta = *hub.MetaClient;
    meta.MenuQueue->Add(-1, "RuneTuningInProgressRoutine", meta.Workshop->ShowTuning(event.RuneIds));
}

}
