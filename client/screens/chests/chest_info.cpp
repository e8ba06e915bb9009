#include "client/screens/chests/chest_info.h"

#include "client/screens/chests/chest_opening.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/video_ad_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/client_utils.h"
#include "engine/config/chest_data.h"
#include "engine/foundation/str.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ChestInfo::Parts : View {
    static inline const Strings Of{"Screens/ChestInfo"};
    Link<Button> Background{*this, "ScreenBackground"}, Unlock{*this, "UnlockButton"}, OpenNow{*this, "OpenNowButton"}, Speedup{*this, "SpeedupButton"};
    Link<Image> Chest{*this, "Chest"};
    Link<Text> Title{*this, "ChestTitle"}, Name{*this, "ChestName"}, UnlockTime{*this, "UnlockTime"}, UnlockCost{*this, "UnlockCost"}, Gold{*this, "GoldPreview/Text"},
        Honor{*this, "HonorPreview/Text"}, Cards{*this, "Cards/Text"}, Rare{*this, "RareCards/Text"}, Epic{*this, "EpicCards/Text"},
        Legendary{*this, "LegendaryCards/Text"};
    Link<Object> AnotherUnlock{*this, "AnotherUnlock"};
};

void ChestInfo::RegisterTypes(Types& types) { types.AddView<Parts>(); }
ChestInfo::ChestInfo(MetaClient& meta) : ClientBase(meta, ScreenType::ChestInfo), parts(Bound<Parts>()) {
    OnBack(*parts->Background, 100, [this] { screens.DisableWindow(); });
}
ChestInfo::~ChestInfo() = default;

void ChestInfo::Show(const ChestData& data) {
    parts->Chest->Sprite = data.IconId;
    parts->Title->SetText(data.Title());
    parts->Name->SetText(data.Description());
    auto write = [](const Link<Text>& text, int32_t least, int32_t most) {
        text->Owner().Parent()->SetActive(most > 0);
        text->SetText(least == most ? Format("{0}", most) : Format("{0}–{1}", least, most));
    };
    write(parts->Gold, data.GoldMin, data.GoldMax);
    write(parts->Honor, data.HonorMin, data.HonorMax);
    for (auto [text, count] : {std::pair(&parts->Cards, data.CardMin()), {&parts->Rare, data.RareCardMin()}, {&parts->Epic, data.EpicCardMin()},
                               {&parts->Legendary, data.LegendaryCardMin()}}) write(*text, count, count);
    screens.GoToScreen(ScreenType::ChestInfo);
}

void ChestInfo::OpenChestInfoScreen(const ChestId& id) {
    shown = id;
    Show(metagame.InventoryEngine->GetChest(id).ChestData);
    parts->Speedup->Owner().SetActive(false);
    auto open = [this, id] {                                                // the rules unlock it, or take gems
        screens.DisableWindow();
        meta.ChestOpening->OpenChest(id, ScreenType::MainMenuNavigation, meta.Navigation->CurrentTab());
    };
    OnTap(*parts->Unlock, open);
    OnTap(*parts->OpenNow, open);
    RefreshTimers();
}

void ChestInfo::OpenChestInfoScreen(const ChestDataId& kind, int32_t cost, Action buy) {
    shown = {};
    Show(conf.chests.At(kind));
    for (auto* hidden : {&*parts->Unlock, &*parts->Speedup}) hidden->Owner().SetActive(false);
    parts->AnotherUnlock->SetActive(false);
    parts->OpenNow->Owner().SetActive(true);
    parts->UnlockCost->SetText(Format("{0}", cost));
    OnTap(*parts->OpenNow, [this, buy = std::move(buy)] {
        screens.DisableWindow();
        buy();
    });
}

void ChestInfo::RefreshTimers() {
    if (shown.IsEmpty()) return;
    auto& inventory = *metagame.InventoryEngine;
    auto& chests = player.TimerChests();
    if (std::ranges::find(chests, shown) == chests.end()) return;
    auto& chest = inventory.GetChest(shown);
    bool isLocked = chest.ChestStatus() == ChestStatus::Locked;
    bool isOther = std::ranges::any_of(chests, [&](auto& id) { return !id.IsEmpty() && id != shown && inventory.GetChest(id).ChestStatus() == ChestStatus::Unlocking; });
    parts->Unlock->Owner().SetActive(isLocked && !isOther);
    parts->OpenNow->Owner().SetActive(!isLocked || isOther);
    parts->AnotherUnlock->SetActive(isLocked && isOther);
    parts->UnlockTime->SetText(FormatToTime(metagame, chest.ChestData.UnlockTime, false, false, Str::TimeFormat::TwoSignificant));
    parts->UnlockCost->SetText(Format("{0}", inventory.GetChestOpenCost(shown)));
}

}
