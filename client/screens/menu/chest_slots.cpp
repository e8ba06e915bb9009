/*
 * Draws the timer chests, free chests and grand chest keys of the hub page, and answers taps on
 * the timer slots. RefreshTimers redraws everything from the player's current state, so the views
 * hold no chest data of their own. A tap looks up the chest again by slot index and then shows a
 * hint, the chest's info or its opening. CollectingKeys holds back the grand chest's redraw until
 * AddKeys has lit the new keys one after the other.
 */
#include "client/screens/menu/chest_slots.h"

#include "client/screens/chests/chest_graphics.h"
#include "client/screens/chests/chest_info.h"
#include "client/screens/chests/chest_opening.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/options/video_ad_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/game/metagame.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/map/energy_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ChestSlots::SlotView : ViewOf<ChestSlots::SlotView> {
    static inline const Strings Of{"Menu/ChestSlot"};
    Link<Object> Empty{*this, "Empty"}, Filled{*this, "Filled"}, ExtraUnlocker{*this, "ExtraUnlocker"}, VideoAdAvailable{*this, "VideoAdAvailable"};
    Link<Image> Chest{*this, "Chest"}, Progress{*this, "Progress"};
    Link<Text> Timer{*this, "Timer"}, UnlockCost{*this, "UnlockCost"};
    Link<Animator> Clips{*this, ""};
};

struct ChestSlots::Parts : ViewOf<ChestSlots::Parts> {
    static inline const Strings Of{"Pages/MainMenu"};
    Links<Button> Slots{*this, "TimerChestSlot*"};
    Link<Object> FreeChests{*this, "FreeChests"}, FreeChestTimer{*this, "FreeChestTimer"}, FreeChestReady{*this, "FreeChestReady"},
        GrandChestKeys{*this, "GrandChestKeys"};
    Link<Animator> FreeChestArea{*this, "FreeChestArea"}, GrandChestArea{*this, "GrandChestArea"}, GrandChest{*this, "GrandChest"};
    // One view for each entry of Slots, in the same order, so an index means the same slot in both
    // lists.
    std::vector<std::unique_ptr<SlotView>> Chests;
};

// Slots at or beyond TimerChestMax are hidden but still get a view and a tap handler, which keeps
// the indexes aligned. With a maximum of 4, slots 0 to 3 are active. The handler captures i by
// value because the loop variable is gone when the tap comes.
ChestSlots::ChestSlots(MetaClient& client) : ClientBase(client, ScreenType::MainMenu), parts(Bound<Parts>()) {
    for (size_t i = 0; i < parts->Slots.size(); i++) {
        parts->Chests.push_back(std::make_unique<SlotView>());
        parts->Chests.back()->Bind(parts->Slots[i].Owner());
        parts->Slots[i].Owner().SetActive(int32_t(i) < conf.globals->TimerChestMax);
        OnTap(parts->Slots[i], [this, i] { TouchSlot(i); });
    }
}
ChestSlots::~ChestSlots() = default;

// The index must lie within the bound slots, since it is used without a range check.
Object& ChestSlots::Slot(int32_t index) const { return parts->Slots[size_t(index)].Owner(); }

void ChestSlots::ForceRefreshTimerChests() { RefreshTimers(); }             // nothing of what is shown is remembered

void ChestSlots::RefreshTimers() {
    RefreshFreeChests();
    RefreshGrandChest();
    auto& chests = player.TimerChests();
    // Slots past the end of the player's list get an empty id, which ShowSlot draws as an empty
    // slot.
    for (size_t i = 0; i < parts->Chests.size(); i++) ShowSlot(*parts->Chests[i], i < chests.size() ? chests[i] : ChestId());
}

// --- chests that open in time ---

void ChestSlots::ShowSlot(SlotView& view, const ChestId& id) {
    view.Empty->SetActive(id.IsEmpty());
    view.Filled->SetActive(!id.IsEmpty());
    // An empty id has no chest to look up, so everything below may rely on a real one.
    if (id.IsEmpty()) return;
    auto& inventory = *metagame.InventoryEngine;
    auto& chest = inventory.GetChest(id);
    auto status = chest.ChestStatus();
    // At least 1, because the progress below divides by it.
    int32_t duration = std::max(chest.ChestData.UnlockTime, 1);
    // Only a chest that is unlocking counts down; any other status uses the full duration, which
    // leaves the bar at 0. The remainder is kept from going below 0 once the time has passed.
    int64_t left = status == ChestStatus::Unlocking ? std::max<int64_t>(0, inventory.GetTimeUntilChestUnlock(id)) : duration;
    view.Chest->Sprite = ChestPicture(chest.ChestData.GraphicId, inventory.GetChestIconId(id));
    view.Clips->SetBool("Ready", status == ChestStatus::Unlocked);
    view.Clips->SetBool("Unlocking", status == ChestStatus::Unlocking);
    // A locked chest is offered for unlocking only while fewer chests are unlocking than the
    // player's maximum.
    view.Clips->SetBool("MayUnlock", status == ChestStatus::Locked && int32_t(player.UnlockingChests().size()) < player.MaxChestUnlocks());
    view.Timer->SetText(FormatToTime(metagame, int32_t(left), true, false, Str::TimeFormat::Short));
    view.UnlockCost->SetText(inventory.GetChestOpenCost(id));
    // With a duration of 3600 and 900 left, the bar is filled to 0.75.
    view.Progress->SetFill(1 - float(left) / float(duration));

    view.VideoAdAvailable->SetActive(meta.VideoAdClient->MaySpeedUp(chest));
    // The status is tested first because IsNormalUnlock may save the id it is given; a locked
    // chest must not claim the normal unlock.
    view.ExtraUnlocker->SetActive(status == ChestStatus::Unlocking && !IsNormalUnlock(id));
}

// Asking can also write: while no id is stored, the first one asked about is saved and counts as
// normal. After that only the same id does.
bool ChestSlots::IsNormalUnlock(const ChestId& id) const {                  // the others need a subscription
    auto normal = meta.LoadLocalString("NormalUnlockChestId");
    if (normal.empty()) meta.SaveLocalString("NormalUnlockChestId", id.StringValue());
    return normal.empty() || normal == id.StringValue();
}

// Only an unlocked chest is opened here; an empty slot shows a hint and any other chest its info
// screen. If Begin refuses, the tap has no further effect.
void ChestSlots::TouchSlot(size_t index) {
    auto& chests = player.TimerChests();
    auto id = index < chests.size() ? chests[index] : ChestId();
    if (id.IsEmpty()) return hub.InfoClient->InstantiateInfo(InfoDataId("ChestSlot"), Slot(int32_t(index)), {}, {0, 30});
    if (metagame.InventoryEngine->GetChest(id).ChestStatus() != ChestStatus::Unlocked) return meta.ChestInfo->OpenChestInfoScreen(id);
    if (!meta.ChestOpening->Begin()) return;
    // Registered before the opening starts, so that the callback is in place when the navigation
    // screen is enabled again. It keeps its own copy of the id.
    screens.Screen(ScreenType::MainMenuNavigation).EnabledOnce.Add(*this, [this, id] { meta.ChestOpening->PostChestOpenTutorials(id); });
    meta.TutorialClient->NextSlideOnAction("OpenChest");
    meta.ChestOpening->OpenChest(id, ScreenType::MainMenuNavigation, meta.Navigation->CurrentTab());
}

// --- free chests, and the one that keys open ---

void ChestSlots::RefreshFreeChests() {
    int32_t count = player.FreeChestCount();
    auto chests = parts->FreeChests->Children();
    // With a count of 2, the first two children are ready and the rest are not.
    for (size_t i = 0; i < chests.size(); i++) chests[i]->GetOrAdd<Animator>().SetBool("Ready", int32_t(i) < count);
    parts->FreeChestArea->SetBool("Ready", count > 0);
    parts->FreeChestReady->SetActive(count > 0);
    parts->FreeChestTimer->SetActive(count <= 0);
    int32_t left = metagame.EnergyEngine->SecondsToNextFreeChest();
    if (count <= 0) parts->FreeChestTimer->GetOrAdd<Text>().SetText(FormatToTime(metagame, left, false, false, Str::TimeFormat::Short));
}

void ChestSlots::ShowGrandChest(bool isReady) {
    parts->GrandChest->SetBool("Ready", isReady);
    parts->GrandChestArea->SetBool("Ready", isReady);
}

void ChestSlots::RefreshGrandChest() {
    // While keys wait for their animation, drawing the count here would light them too early and
    // leave AddKeys nothing to animate.
    if (CollectingKeys || metagame.IsFeatureEnabled("DailyQuests")) return;
    int32_t keys = player.GrandChestKeyCount();
    auto shown = parts->GrandChestKeys->Children();
    for (size_t i = 0; i < shown.size(); i++) shown[i]->Child(0).SetActive(int32_t(i) < keys);
    ShowGrandChest(keys >= conf.globals->GrandChestKeyRequirement);
}

void ChestSlots::ShowCollectedKeys() {
    if (CollectingKeys && !metagame.IsFeatureEnabled("DailyQuests")) Start("AddGrandChestKeyRoutine", AddKeys());
}

// Lights the keys that the player owns but that are still dark. With 3 owned and 1 lit, the first
// is skipped, the second lights at once and the third 0.1 seconds later.
Routine ChestSlots::AddKeys() {
    while (!parts->GrandChest->Owner().Active()) co_yield Nothing;
    int32_t keys = player.GrandChestKeyCount();
    bool hasAdded = false;
    for (auto& key : parts->GrandChestKeys->Children()) {
        // Stops after as many keys as the player owns; keys already lit count towards that number.
        if (keys-- <= 0) break;
        if (key->Child(0).ActiveSelf()) continue;
        if (hasAdded) co_yield WaitSeconds(0.1f);
        key->Child(0).SetActive(true);
        if (auto clips = key->Get<Animator>()) clips->SetTrigger("addKey");
        world.The<Audio>().Play("UIGetChest", {.Variation = "GrandChestKey"});
        hasAdded = true;
    }
    // Gives the last key a second before the chest may turn ready; without new keys there is no
    // wait.
    if (hasAdded) co_yield WaitSeconds(1);
    // Cleared before the refresh, which would otherwise return without drawing anything.
    CollectingKeys = false;
    RefreshGrandChest();
}

}
