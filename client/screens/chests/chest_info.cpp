/*
 * Fills and drives the screen that tells what may be in a chest, either one the player holds or
 * one offered for a price. Both entry points go through Show, which writes the picture, texts and
 * drops and changes the screen; they differ in the buttons, in where the arrow points and in what
 * OpenNow does. The member shown tells them apart later: while it is empty RefreshTimers changes
 * nothing, so the price and buttons of a shop chest stay. Open and Watch hand over to ChestOpening
 * and VideoAdClient.
 */
#include "client/screens/chests/chest_info.h"

#include "client/screens/chests/chest_graphics.h"
#include "client/screens/chests/chest_opening.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/options/video_ad_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/layout_behaviours.h"
#include "client/ui/tap.h"
#include "client/visuals/texts.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ChestInfo::Parts : ViewOf<ChestInfo::Parts> {
    static inline const Strings Of{"Screens/ChestInfo"};
    Link<Button> Background{*this, "ScreenBackground"}, Unlock{*this, "UnlockButton"}, OpenNow{*this, "OpenNowButton"}, Speedup{*this, "SpeedupButton"};
    // The same object as Background: the button that closes the screen also carries the hole that
    // PointAt lays around a slot.
    Link<Hole> Window{*this, "ScreenBackground"};
    Link<Image> Chest{*this, "Chest"};
    Link<Text> Title{*this, "ChestTitle"}, Name{*this, "ChestName"}, UnlockTime{*this, "UnlockTime"}, UnlockCost{*this, "UnlockCost"},
        SpeedupInfo{*this, "SpeedupInfo"}, Gold{*this, "GoldPreview/Text"}, Honor{*this, "HonorPreview/Text"}, Cards{*this, "Cards/Text"},
        Rare{*this, "RareCards/Text"}, Epic{*this, "EpicCards/Text"}, Legendary{*this, "LegendaryCards/Text"};
    Link<Object> AnotherUnlock{*this, "AnotherUnlock"};
    Link<LinkPosition> Arrow{*this, "Arrow"};
};
// OpenNow gets no action here, because its meaning depends on the chest; both versions of
// OpenChestInfoScreen set it.
ChestInfo::ChestInfo(MetaClient& client) : ClientBase(client, ScreenType::ChestInfo), parts(Bound<Parts>()) {
    OnBack(*parts->Background, 100, [this] { screens.DisableScreen(ScreenType::ChestInfo); });
    OnTap(*parts->Unlock, [this] { Open(); });
    OnTap(*parts->Speedup, [this] { Watch(); });
}
ChestInfo::~ChestInfo() = default;

void ChestInfo::OpenChestInfoScreen(const ChestId& id) {
    if (id.IsEmpty()) return;
    shown = id;
    auto& inventory = *metagame.InventoryEngine;
    auto& chest = inventory.GetChest(id);
    Show(chest.ChestData, inventory.GetChestIconId(id));
    // Must follow Show, which has just written the empty description into this text.
    if (chest.ChestData.Description().empty()) parts->Name->SetText(Localized(chest.NameKey));
    PointAt(&meta.ChestSlots->Slot(inventory.GetTimerChestIndex(id)));
    OnTap(*parts->OpenNow, [this] { Open(); });
    // Picks the buttons and writes times and cost at once. A chest that is already unlocked closes
    // the screen again here.
    RefreshTimers();
}

void ChestInfo::OpenChestInfoScreen(const ChestDataId& kind, int32_t cost, Action buy) {
    auto* data = conf.chests.Find(kind);
    // An unknown kind leaves the screen and the chest shown before as they were.
    if (!data) return;
    // Cleared so that RefreshTimers returns early and can't replace the price and buttons set
    // below.
    shown = {};
    Show(*data, data->IconId);
    PointAt({});
    for (auto* hidden : {&*parts->Unlock, &*parts->Speedup}) hidden->Owner().SetActive(false);
    parts->AnotherUnlock->SetActive(false);
    parts->OpenNow->Owner().SetActive(true);
    parts->UnlockCost->SetText(cost);
    // The closure owns buy, since the tap comes long after this call has returned. Begin stands
    // first, so a second tap while a chest is being opened does not buy again.
    OnTap(*parts->OpenNow, [this, buy = std::move(buy)] {
        if (!meta.ChestOpening->Begin()) return;
        meta.TutorialClient->NextSlideOnAction("");
        buy();
    });
}

// --- what it shows ---

void ChestInfo::Show(const ChestData& data, const std::string& icon) {
    meta.TutorialClient->NextSlideOnAction("");
    parts->Chest->Sprite = ChestPicture(data.GraphicId, icon);
    parts->Title->SetText(data.Title());
    parts->Name->SetText(data.Description());
    ShowDrops(data);
    screens.GoToScreen(ScreenType::ChestInfo);
}

// Each row is hidden through the parent of its text when its number is 0. The text is written all
// the same: without epic cards it reads "0" and the rarity, but nobody sees it.
void ChestInfo::ShowDrops(const ChestData& data) {
    auto write = [](const Link<Text>& text, int32_t most, std::string what) {
        text->Owner().Parent()->SetActive(most > 0);
        text->SetText(std::move(what));
    };
    auto amount = [this](int32_t number) { return Str::FormatAbbreviateNumber(number, metagame); };
    write(parts->Gold, data.GoldMax, Format("{0} - {1}", amount(data.GoldMin), amount(data.GoldMax)));
    write(parts->Honor, data.HonorMax, Format("{0} - {1}", data.HonorMin, data.HonorMax));
    // The fixed 1 keeps this row visible for every chest.
    write(parts->Cards, 1, Format("{0} " + Localized("word.cards"), data.CardMin()));
    for (auto [text, count, rarity] : {std::tuple(&parts->Rare, data.RareCardMin(), "rarity.rare"), {&parts->Epic, data.EpicCardMin(), "rarity.epic"},
                                       {&parts->Legendary, data.LegendaryCardMin(), "rarity.legendary"}})
        write(*text, count, Format("{0} {1}", count, Localized(rarity)));
}

void ChestInfo::PointAt(Ref<Object> slot) {                                 // none for a chest of the shop
    parts->Window->Around = {slot};
    parts->Arrow->Link = slot;
    parts->Arrow->Owner().SetActive(bool(slot));
}

void ChestInfo::RefreshTimers() {
    auto& inventory = *metagame.InventoryEngine;
    // Nothing to refresh for a shop chest, or for one that has left its timer slot.
    if (shown.IsEmpty() || inventory.GetTimerChestIndex(shown) < 0) return;
    auto& chest = inventory.GetChest(shown);
    if (chest.ChestStatus() == ChestStatus::Unlocked) return screens.DisableScreen(ScreenType::ChestInfo);    // the hub opens it
    // Busy means that some chest is unlocking, be it this one or another. If another one is,
    // isBusy is true and isUnlocking false: Unlock disappears, while OpenNow and the AnotherUnlock
    // note appear. If it is this one, only OpenNow remains of the three.
    bool isUnlocking = chest.ChestStatus() == ChestStatus::Unlocking, isBusy = player.IsChestUnlocking() || isUnlocking;
    parts->Unlock->Owner().SetActive(!isBusy);
    parts->OpenNow->Owner().SetActive(isBusy);
    parts->AnotherUnlock->SetActive(isBusy && !isUnlocking);
    parts->UnlockTime->SetText(FormatToTime(metagame, chest.ChestData.UnlockTime, true, false, Str::TimeFormat::Short));
    parts->UnlockCost->SetText(inventory.GetChestOpenCost(shown));

    bool hasVideo = meta.VideoAdClient->MaySpeedUp(chest);
    parts->Speedup->Owner().SetActive(hasVideo);
    auto* video = hasVideo ? conf.videoAds.Find("Chest_Speedup") : nullptr;
    // The formatter gets seconds: a video worth 30 minutes passes 30 * 60 = 1800, with the minus
    // sign put in front by hand.
    if (video) parts->SpeedupInfo->SetText("-" + FormatToTime(metagame, video->SpeedupMinutes * 60, false, false, Str::TimeFormat::Short));
}

// --- what the player does ---

void ChestInfo::Open() {                                                    // the rules unlock it, or take gems
    if (!meta.ChestOpening->Begin()) return;
    // Asked before the request, while the status still tells that this chest was unlocking. The
    // slide waits for the next time the main menu is enabled, and id is a copy because shown may
    // name another chest by then.
    if (metagame.InventoryEngine->GetChest(shown).ChestStatus() == ChestStatus::Unlocking)
        screens.Screen(ScreenType::MainMenuNavigation).EnabledOnce.Add(*this, [this, id = shown] { meta.ChestOpening->PostChestOpenTutorials(id); });
    meta.TutorialClient->NextSlideOnAction("");
    meta.ChestOpening->OpenChest(shown, ScreenType::MainMenuNavigation, meta.Navigation->CurrentTab());
}

void ChestInfo::Watch() {
    // Speeding up a chest while one is being opened, or a second video on top of the first, is
    // refused.
    if (meta.ChestOpening->IsOpening() || meta.VideoAdClient->IsPlaying()) return;
    // Closing the screen doesn't clear shown, so the next line still names the right chest.
    screens.DisableScreen(ScreenType::ChestInfo);
    meta.VideoAdClient->ChestSpeedupPlayVideo(shown);
}

}
