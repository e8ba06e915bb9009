/*
 * Lists the active portal keys, each with either a collect button or the time until the next one.
 * Open fills the rows, and Show draws a row from the player's counts, both at filling and on each
 * RefreshTimers. Collect claims a key and goes through RefreshTimers again, so the rows and the
 * header agree afterwards. The constructor also registers the marker that counts keys waiting to
 * be collected.
 */
#include "client/screens/events/portal_key_menu.h"

#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/visuals/marker_manager.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/events/event_engine.h"
#include "platform/audio/audio.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct PortalKeyMenu::Row : ViewOf<PortalKeyMenu::Row> {
    static inline const Strings Of{"PortalKeyLayout"};
    Link<Image> KeyIcon{*this, "KeyIcon"};
    Link<Text> Name{*this, "Name"}, Count{*this, "Count"}, Timer{*this, "Timer"};
    Link<Button> CollectButton{*this, "CollectButton"};
};

struct PortalKeyMenu::Parts : ViewOf<PortalKeyMenu::Parts> {
    static inline const Strings Of{"Screens/PortalKeyMenu"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"};
    Link<Text> HeaderDescription{*this, "HeaderDescription"};
    Link<UScrollList> PortalKeyList{*this, "PortalKeyList"};
    Rows<PortalKeyDataId, Row> Keys;
};

PortalKeyMenu::PortalKeyMenu(Client::MetaClient& client) : ClientBase(client, ScreenType::PortalKeyMenu), parts(Bound<Parts>()) {
    OnBack(*parts->ScreenBackground, 200, [this] { Close(); });
    // Tied to the screen being disabled rather than to Close, so the sound is restored whichever
    // way the screen is left.
    screen->Disabled.Add(*this, [this] { LeaveShop(world.The<Audio>()); });
    hub.MarkerManager->Add("PortalKeys", [this] { return CountUnclaimed(); });
}
PortalKeyMenu::~PortalKeyMenu() = default;

void PortalKeyMenu::Open() {
    screens.GoToScreen(screen->ScreenType);
    // A fill may still be under way when the screen is opened again; a second one must not start
    // on the same rows.
    if (parts->Keys.IsFilling()) return;
    parts->Keys.Fill(*parts->PortalKeyList, metagame.EventEngine->GetActivePortalKeys(), [this](auto& key, Row& row) {
        OnTap(*row.CollectButton, [this, key] { Collect(key); }, "");
        row.KeyIcon->Sprite = conf.portalKeys.At(key).IconId;
        Show(key, row);
    });
}

int32_t PortalKeyMenu::CountUnclaimed() const {                             // kinds of keys, not pieces
    // No marker before the portal events are unlocked, even if keys are waiting. After that, 3
    // pieces of one key and 1 of another count as 2.
    if (!player.PortalEventsUnlocked()) return 0;
    auto waits = [this](auto& key) { return player.GetPortalKeyUnclaimedCount(key) > 0; };
    return int32_t(std::ranges::count_if(metagame.EventEngine->GetActivePortalKeys(), waits));
}

void PortalKeyMenu::RefreshTimers() {
    bool isReady = metagame.EventEngine->HasUnclaimedPortalKeys();
    parts->HeaderDescription->SetText(Format(Localized(isReady ? "portalkeys.keyready" : "portalkeys.keynotready"), AsPlainText(player.Name())));
    for (auto& [key, row] : parts->Keys) Show(key, row);
}

// The button and the timer exclude each other: with 2 ready the name gets "x2" and the button
// shows, with 0 the button goes and the countdown appears. The number owned is left blank at zero.
void PortalKeyMenu::Show(const PortalKeyDataId& key, Row& row) {
    int32_t ready = player.GetPortalKeyUnclaimedCount(key), owned = player.GetPortalKeyCount(key);
    auto name = Format(conf.portalKeys.At(key).Name(), 1);                  // of a single one
    row.Name->SetText(ready > 0 ? Format("{0} x{1}", name, ready) : name);
    row.Count->SetText(owned > 0 ? Format("{0} {1}", Localized("portalkeys.count"), owned) : "");
    row.CollectButton->Owner().SetActive(ready > 0);
    row.Timer->Owner().SetActive(ready <= 0);
    // Nothing counts down while keys wait, so the timer text is left as it was; its object is
    // hidden.
    if (ready > 0) return;
    auto time = Format("{0}: ", Localized("portalkeys.nextin"));
    Str::AppendFormatToTime(time, metagame, metagame.EventEngine->SecondsUntilPortalKey(key), true, false, Str::TimeFormat::Full);
    row.Timer->SetText(time);
}

// The claim comes first because the stats and rows drawn after it read the new counts.
void PortalKeyMenu::Collect(const PortalKeyDataId& key) {
    metagame.EventEngine->ClaimPortalKeys(key);
    world.The<Audio>().Play("UIReward", {.Variation = "Small"});
    hub.RefreshPlayerStats();
    RefreshTimers();
}

void PortalKeyMenu::Close() {
    screens.DisableScreen(screen->ScreenType);
    meta.SetActivityUI("hub");
}

}
