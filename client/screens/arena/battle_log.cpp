/*
 * Runs the battle log window, with one tab for attacks and one for defences. The window only
 * decides which list to fill: a tab change calls Fill with the tab's id, and
 * RefreshActiveBattleLogTab does the same for the tab that is open. The rows are the work of
 * BattleLogList.
 */
#include "client/screens/arena/battle_log.h"

#include "client/screens/arena/battle_log_list.h"
#include "client/screens/arena/pvp_season.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/marker_manager.h"
#include "engine/game/metagame.h"
#include "engine/rules/arena/pvp_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// The links find their parts by name, so these strings have to match the view.
struct BattleLog::Parts : ViewOf<BattleLog::Parts> {
    static inline const Strings Of{"Screens/BattleLog"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Text> HeaderDescription{*this, "HeaderDescription"};
    Link<BattleLogList> Attacks{*this, "AttacksList"}, Defences{*this, "DefencesList"};
};

void BattleLog::RegisterTypes(Types& types) {
    BattleLogList::RegisterTypes(types);
}

BattleLog::BattleLog(MetaClient& client) : ClientBase(client, ScreenType::BattleLog), parts(Bound<Parts>()) {
    OnBack(*parts->ScreenBackground, 100, [this] { screens.DisableWindow(); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) { Fill(tab.Id); });
}
// Defined here because the unique_ptr needs the complete Parts to destroy it.
BattleLog::~BattleLog() = default;

void BattleLog::OpenBattleLog() {
    // Must come before the markers are refreshed, or they would still count the history as unseen.
    metagame.PvPEngine->MarkPvPHistoryViewed();
    hub.MarkerManager->RefreshAllMarkers();
    RefreshTimers();
    screens.GoToScreen(ScreenType::BattleLog);
}

void BattleLog::RefreshTimers() {
    auto* season = metagame.PvPEngine->GetCurrentPvPSeasonData();
    // Without a season the time is empty, and an empty time clears the header instead of leaving
    // half a sentence.
    auto left = season ? meta.PvPSeason->TimeLeft(Str::TimeFormat::Full) : "";
    parts->HeaderDescription->SetText(left.empty() ? "" : Format("{0} {1}", Localized("mainmenu.tournament.endsin"), left));
}

void BattleLog::Fill(const std::string& tab) {
    if (tab == "Attacks") parts->Attacks->Init();
    else if (tab == "Defences") parts->Defences->Init();
}

void BattleLog::RefreshActiveBattleLogTab() {
    auto tab = parts->Tabs->CurrentTab();
    // There may be no current tab yet, hence the check before its id is used.
    if (screens.CurrentWindowScreen() == ScreenType::BattleLog && tab) Fill(tab->Id);
}

}
