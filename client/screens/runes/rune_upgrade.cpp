/*
 * Opens a window for one rune and passes that rune to one of four tabs. The rune's id is stored
 * before the window opens, and the tab bar's change event then closes the tabs and opens the one
 * whose name matches. A refresh takes the same path, so it also drops what was chosen and ends a
 * result that is being shown. When the window is disabled, the tabs are closed too.
 */
#include "client/screens/runes/rune_upgrade.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_enchanting.h"
#include "client/screens/runes/rune_level_up.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/screens/runes/rune_redrawing.h"
#include "client/screens/runes/workshop.h"
#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/widgets/tabs.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/options/account_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct RuneUpgrade::Parts : ViewOf<RuneUpgrade::Parts> {
    static inline const Strings Of{"Screens/RuneUpgrade"};
    Link<Text> Name{*this, "RuneName"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"};
    Link<TabManager> TabBar{*this, "TabManager"};
    Link<VisibilityGroup> TabVisibility{*this, "TabManager"};
    Link<Object> LockedTabs{*this, "LockedTabs"};
    Links<Image> Glows{*this, "RuneGlow"};
};

// Convert and Reset are the same class on two pages, told apart by the flag.
struct RuneUpgrade::Tabs {
    explicit Tabs(MetaClient& meta) : LevelUp(meta), Enchant(meta), Convert(meta, "ConvertPage", false), Reset(meta, "ResetPage", true) {}
    RuneLevelUp LevelUp;
    RuneEnchanting Enchant;
    RuneRedrawing Convert, Reset;
    // The names must equal the ids of the tab bar, or no tab opens. The references point to the
    // members above, so this struct must stay where it was made.
    const std::pair<std::string_view, RuneUpgradeTab&> All[4]{
        {"LevelUp", LevelUp}, {"Enchant", Enchant}, {"Convert", Convert}, {"Reset", Reset}};
};

RuneUpgrade::RuneUpgrade(MetaClient& client)
    : ClientBase(client, ScreenType::RuneUpgrade), parts(Bound<Parts>()), tabs(std::make_unique<Tabs>(meta)) {
    parts->TabBar->OnTabChange.Add(*this, [this](Tab& tab) { OnRuneUpgradeTabChanged(tab.Id); });
    OnBack(*parts->ScreenBackground, 250, [this] { CloseRuneUpgradeScreen(); });
    // Closing stops the running results and clears the rune, so that no routine goes on drawing
    // behind a closed window.
    screen->Disabled.Add(*this, [this] {
        for (auto& [id, tab] : tabs->All) tab.Close();
    });
}
RuneUpgrade::~RuneUpgrade() = default;

void RuneUpgrade::OpenRuneUpgradeScreen(const RuneId& rune) {
    world.The<ClientSignals>().ProcessTouch();
    if (player.GetRuneCraftingState(rune)) return Start("ShowTuning", meta.Workshop->ShowTuning({rune}));      // first it must be kept
    // This must be set before the screen changes, because the tab handler reads it to find the
    // rune.
    currentUpgradeRuneId = rune;
    screens.GoToScreen(ScreenType::RuneUpgrade);                            // its first tab shows the rune
    world.The<Input>().DelaySecondTap();                                    // and what a try costs, below the same finger
}

// During a level-up the first attempt to leave only ends the series, and the window stays open.
void RuneUpgrade::CloseRuneUpgradeScreen() {
    if (!tabs->LevelUp.IsPlaying()) return screens.DisableWindow();
    tabs->LevelUp.EndAfterThisTry();                                        // who wants to leave pays for no other
}

void RuneUpgrade::OnRuneUpgradeTabChanged(std::string_view id) {
    // An unlocked player counts as teased as well. One who is merely teased gets the tabs together
    // with the cover for locked ones.
    bool isUnlocked = player.RuneModificationUnlocked(), isTeased = isUnlocked || metagame.AccountEngine->RuneModificationTeasable();
    Enable(*parts->TabVisibility, isTeased, isTeased, false);               // before, only the first tab can be used
    parts->LockedTabs->SetActive(!isUnlocked);
    // The tabs are closed before the rune is looked up: if it is gone, none of them keeps it.
    for (auto& [other, tab] : tabs->All) tab.Close();
    auto rune = player.GetCollectedRune(currentUpgradeRuneId);
    if (!rune) return;
    parts->Name->SetText(meta.RunePictures->RuneName(*rune));
    for (auto& glow : parts->Glows) glow->Sprite = Format("{0}Glow", rune->Rarity);
    for (auto& [own, tab] : tabs->All)
        if (own == id) tab.Open(currentUpgradeRuneId);
}

void RuneUpgrade::RefreshActiveRuneUpgradeTab() {
    auto tab = parts->TabBar->CurrentTab();
    // Behind another window nothing is refreshed, as that would open a tab again that was closed
    // with the screen.
    if (tab && screens.CurrentWindowScreen() == screen->ScreenType) OnRuneUpgradeTabChanged(tab->Id);
}

Routine RuneUpgrade::PlayRuneUpgradeResults(UpgradeRuneEvent event) { return tabs->LevelUp.PlayResults(std::move(event)); }

}
