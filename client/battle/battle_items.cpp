#include "client/battle/battle_items.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/monster_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/item_inventory.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/ui/tap.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_actions.h"
#include "engine/player/player.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;

BattleItems::BattleItems(BattleClient& battle) : BattlePart(battle) {
    field.Bind(screen.ItemField);
    menu.Bind(screen.ItemUseMenu);
    OnTap(field.Bag, [this] { Toggle(); });
    for (auto* cancel : {&menu.CancelSingle, &menu.CancelArea}) {
        OnTap(*cancel, [this] { HideUseMenu(); });
        hub.BackKeys->Add(*cancel, 200);
    }
    OnTap(menu.Use, [this] { UseForAll(); });
    if (!rules.IsPvPDungeon()) Fill();
}
BattleItems::~BattleItems() = default;

// --- the bag --------------------------------------------------------------------------------------------------------------

void BattleItems::Fill() {
    auto& equipped = rules.Metagame.Player.EquippedItems();
    for (size_t i = 0; i < equipped.size(); i++) {
        auto& item = equipped[i];
        field.Slots[i].SetActive(!item.IsEmpty() && !buttons.Find(item));
        if (!field.Slots[i].ActiveSelf()) continue;
        auto& button = hub.MetaClient->ItemInventory->InstantiateBattleItem(item);
        button.SetParent(field.Slots[i]);
        OnTap(button.GetOrAdd<Platform::Button>(), [this, item] { Choose(item); });
        buttons.Set(item, button);
        RefreshStackCount(item);
    }
}

void BattleItems::RefreshItems() {
    for (auto& [item, button] : buttons) RefreshStackCount(item);
}

void BattleItems::RefreshStackCount(const ItemDataId& item) {
    auto* button = buttons.Find(item);
    if (button && *button) (*button)->Search("Count")->GetOrAdd<Platform::Text>().SetText(rules.Metagame.Player.GetEquippedItemCount(item));
}

void BattleItems::DecreaseStackCount(const ItemDataId& item) {
    RefreshStackCount(item);
    auto* button = buttons.Find(item);
    if (!button || rules.Metagame.Player.GetEquippedItemCount(item) >= 1) return;
    if (*button) (*button)->Parent()->SetActive(false);
    buttons.Erase(item);
    HideUseMenu();
    if (buttons.Empty()) Hide();
}

// What the player reads about a monster stands where the items come out.
void BattleItems::Show() {
    field.Clips->SetBool("Shown", !buttons.Empty());
    field.Clips->SetBool("Open", !buttons.Empty() && battle.MonsterInfo->Monster().IsEmpty());
}

void BattleItems::Unfold() {
    battle.MonsterInfo->HidePanel();
    field.Clips->SetBool("Open", true);
}

void BattleItems::Fold() {
    field.Clips->SetBool("Open", false);
    HideUseMenu();
}

void BattleItems::Toggle() {
    world.The<Platform::Input>().IgnoreSecondTap();                         // it would take back what the first one did
    field.Clips->GetBool("Open") ? Fold() : Unfold();
}

void BattleItems::Hide() {
    Fold();
    field.Clips->SetBool("Shown", false);
}

// --- for whom? ------------------------------------------------------------------------------------------------------------

void BattleItems::Choose(const ItemDataId& item) {
    world.The<Platform::Input>().IgnoreSecondTap();                         // likewise
    battle.BattleControls->DisableAutoPlay();
    if (item == chosen) return HideUseMenu();
    auto& data = rules.Conf.items.At(item);
    bool isForAll = data.Type == ItemType::Area;
    menu.Single->SetActive(!isForAll);
    menu.Area->SetActive(isForAll);
    menu.Name->SetText(data.Name());
    menu.Description->SetText(data.Description());
    if (chosen.IsEmpty()) menu.Root().SetActive(false);                     // it may just be closing
    chosen = item;
    menu.Root().SetActive(true);
    Mark();
}

void BattleItems::HideUseMenu() {
    if (std::exchange(chosen, {}).IsEmpty()) return;
    Mark();
    battle.Start(Closing());
}

Routine BattleItems::Closing() {
    co_yield menu.Hide.Play();
    if (chosen.IsEmpty()) menu.Root().SetActive(false);
}

void BattleItems::Mark() {
    for (auto& [item, button] : buttons)
        if (button) button->GetOrAdd<Platform::Animator>().SetBool("Selected", item == chosen);
}

bool BattleItems::TryUseItem(const BattleHeroId& hero) {
    if (chosen.IsEmpty() || !battle.BattleControls->CanAct()) return false;
    if (rules.Conf.items.At(chosen).Type == ItemType::Area) return true;
    auto use = rules.CanUseSingleItem(chosen, hero);
    use.Allowed ? Use(hero) : Refuse(use.Reason, use.MissingStatus);
    return true;
}

void BattleItems::UseForAll() {
    if (chosen.IsEmpty() || !battle.BattleControls->CanAct()) return;       // its button is still there while the menu closes
    auto use = rules.CanUseAreaItem(chosen);
    use.Allowed ? Use(battle.Shown.Hero) : Refuse(use.Reason, use.MissingStatus);
}

void BattleItems::Refuse(ItemUseProhibitedReason reason, ActorStatus missing) {
    bool hasNone = reason == ItemUseProhibitedReason::StatusNotSet;
    hub.NotificationHandler->Send(NotificationDataId(hasNone ? Format("Item.StatusNotSet.{0}", missing) : Format("Item.{0}", reason)));
}

void BattleItems::Use(const BattleHeroId& hero) {
    static constexpr const char* sounds[]{"StatusHealLong", "StatusClear", "StatusBuff"};
    auto action = std::make_shared<UseItemAction>();
    action->ItemId = chosen;
    action->TargetHeroId = hero;
    if (!battle.BattleControls->Send(std::move(action))) return;
    int32_t sound = rules.Conf.items.At(chosen).AudioId;
    if (sound >= 1 && sound <= 3) world.The<Platform::Audio>().Play("StatusEffect", {.Variation = sounds[sound - 1]});
}

}
