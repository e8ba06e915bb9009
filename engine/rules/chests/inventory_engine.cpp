/*
 * Equips battle items, fills empty slots, keeps track of which items the player has viewed, and
 * crafts items and scrolls. The methods that change something share one path: take
 * player.StateBefore(), change the player at once, build a request and hand both to SendChange.
 * The snapshot has to come first, or it would already contain the change. AutoEquipItems works
 * through FillItemSlots and EquipItem, so each slot filled is a change of its own. Crafting makes
 * its checks before it takes the first material.
 */
#include "engine/rules/chests/inventory_engine.h"

#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

InventoryEngine::InventoryEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

InventoryEngine::~InventoryEngine() = default;

// --- items in their slots ---

bool InventoryEngine::EquipItem(const ItemDataId& item, int32_t amount, int32_t slot) {
    // The limit is the smaller of what the player owns and the item's stack size, less what is
    // already equipped. Owning 7 with a stack of 5 and 2 equipped leaves room for 3. Owning 2 with
    // both equipped leaves 0, and the method ends before anything changes.
    int32_t room = std::min(player.GetItemCount(item), conf.items.At(item).MaxEquipStack) - player.GetEquippedItemCount(item);
    if (room < 1) return false;
    auto before = player.StateBefore();
    if (amount < 1) amount = room;
    // An item that already sits in a slot is added without naming one, so the slot asked for
    // counts just for an item that is not yet equipped.
    if (slot < 0 || std::ranges::find(player.EquippedItems(), item) != player.EquippedItems().end()) player.EquipItem(item, amount);
    else player.EquipItem(item, slot, amount);
    Pb::Messages::C2S_EquipItem request;
    request.Item = item.StringValue();
    request.Slot = slot;
    SendChange(std::move(before), std::move(request));
    return true;
}

int32_t InventoryEngine::UnequipItem(const ItemDataId& item, int32_t amount) {
    auto before = player.StateBefore();
    auto& slots = player.EquippedItems();
    // The slot is looked up before anything is removed, because afterwards the item may be in none
    // and the caller could not be told where it was.
    auto found = std::ranges::find(slots, item);
    int32_t slot = found == slots.end() ? -1 : int32_t(found - slots.begin());
    // An amount below 1 takes the item out altogether, and the loop after it then does not run.
    // Otherwise the pieces leave one at a time.
    if (amount < 1) player.UnequipItemAll(item);
    for (; amount > 0; amount--) player.UnequipItem(item);
    Pb::Messages::C2S_UnequipItem request;
    request.Item = item.StringValue();
    SendChange(std::move(before), std::move(request));
    return slot;
}

// Each empty slot gets the item of which the player has most.
std::vector<ItemDataId> InventoryEngine::FillItemSlots() {
    std::vector<ItemDataId> equipped;
    auto slots = player.EquippedItems();                                    // a copy, as they are now
    for (int32_t slot = 0; slot < Player::ItemSlots; slot++) {
        if (!slots[size_t(slot)].IsEmpty()) continue;
        // The candidates are gathered anew for each slot, as the last round has changed what is
        // equipped. With 9 of one item, 4 of another and two empty slots, the first slot gets the
        // 9 and the second the 4. When no candidate is left, later slots can't find one either, so
        // the loop ends.
        auto items = player.UniqueItems();
        std::erase_if(items, [&](auto& item) { return player.GetEquippedItemCount(item) > 0; });
        if (items.empty()) break;
        auto most = *std::ranges::max_element(items, {}, [&](auto& item) { return player.GetItemCount(item); });
        EquipItem(most, -1, slot);
        equipped.push_back(most);
    }
    return equipped;
}

void InventoryEngine::AutoEquipItems() {
    if (!metagame.DungeonEngine->HasFinished(Milestones::ItemsEquipThemselves)) return;
    auto unseen = FillItemSlots();
    std::erase_if(unseen, [&](auto& item) { return player.IsItemViewed(item); });
    if (unseen.empty()) return;
    // Taken after FillItemSlots, whose changes have been sent by then, so that this one covers
    // just the viewed marks.
    auto before = player.StateBefore();
    player.MarkItemsViewed(unseen);
    Pb::Messages::C2S_ItemsViewed request;
    for (auto& item : unseen) request.ItemIds.push_back(item.StringValue());
    SendChange(std::move(before), std::move(request));
}

// --- the item inventory ---

std::vector<ItemDataId> InventoryEngine::AllItems() const {
    std::vector<ItemDataId> items;
    for (auto& [id, item] : conf.items)
        if (!item.Name().empty()) items.push_back(id);
    return items;
}

int32_t InventoryEngine::GetUnviewedItemCount() const {
    return int32_t(std::ranges::count_if(player.UniqueItems(), [&](auto& item) { return !player.IsItemViewed(item); }));
}

void InventoryEngine::MarkInventoryViewed() {
    if (GetUnviewedItemCount() < 1) return;
    auto before = player.StateBefore();
    player.MarkInventoryViewed();
    SendChange(std::move(before), Pb::Messages::C2S_InventoryViewed());
}

// --- crafting: requirements and counts stand in parallel lists; what has no count is not asked for ---

template<class Recipe>
static bool HasRecipe(const Recipe* recipe) {
    // The pointer is null when the config does not know the id. A crafting cost of 0 means that
    // the thing can't be crafted, not that it is free.
    return recipe && !recipe->MaterialRequirements.empty() && !recipe->MaterialCounts.empty() && recipe->CraftingCost != 0;
}

template<class Recipe>
static auto NeededFor(const Recipe& recipe) {
    std::vector<std::pair<typename decltype(recipe.MaterialRequirements)::value_type, int32_t>> materials;
    // The shorter list decides: three requirements with two counts give two pairs, and neither
    // list is read past its end.
    for (size_t i = 0; i < std::min(recipe.MaterialRequirements.size(), recipe.MaterialCounts.size()); i++)
        materials.emplace_back(recipe.MaterialRequirements[i], recipe.MaterialCounts[i]);
    return materials;
}

bool InventoryEngine::CanCraftItem(const ItemDataId& item) const { return HasRecipe(conf.items.Find(item)); }
bool InventoryEngine::CanCraftScroll(ScrollType type) const { return HasRecipe(conf.scrolls.Find(type)); }

bool InventoryEngine::HasEnoughCraftingMaterials(const ItemDataId& item) const {
    return std::ranges::all_of(NeededFor(conf.items.At(item)), [&](auto& needed) { return player.GetItemCount(needed.first) >= needed.second; });
}
bool InventoryEngine::HasEnoughScrollCraftingMaterials(ScrollType type, Elements element) const {
    // The materials must be of the same element as the scroll that is to be made.
    return std::ranges::all_of(NeededFor(conf.scrolls.At(type)),
                               [&](auto& needed) { return player.GetScrollCount(needed.first, element) >= needed.second; });
}

bool InventoryEngine::TryCraftItem(const ItemDataId& item) {
    if (!CanCraftItem(item)) return false;
    if (!HasEnoughCraftingMaterials(item)) {
        Refuse("Tinkerer.Items.NotEnoughMaterials");
        return false;
    }
    auto& recipe = conf.items.At(item);
    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::craft_item);
    Econ econ{TrackingSource::crafting_menu, "craft_potion", item.StringValue(), TargetCategory::potion};
    // Paying is the last step that can fail and comes before the first material is removed, so a
    // refusal costs the player nothing.
    if (!player.TryConsumeGold(recipe.CraftingCost, econ)) {
        Refuse("NotEnoughGold", {recipe.CraftingCost, player.Gold()});
        return false;
    }
    for (auto& [material, count] : NeededFor(recipe)) {
        if (count < 1) continue;
        for (int32_t i = 0; i < count; i++) player.RemoveItem(material);
        // Reported once per material and after its loop, so the count passed along is what the
        // player has left.
        callbacks.Metrics().TrackEconSink(Currency::Potions(material), count, player.GetItemCount(material), econ);
    }
    player.GiveItem(item, 1, econ);
    Pb::Messages::C2S_CraftItem request;
    request.ItemId = item.StringValue();
    SendChange(std::move(before), std::move(request));
    metagame.AchievementEngine->ProgressAllValid("ItemCrafter", 1, TrackingSource::crafting_menu, "craft_item");
    return true;
}

bool InventoryEngine::TryCraftScroll(ScrollType type, Elements element) {
    if (!CanCraftScroll(type)) return false;
    if (!HasEnoughScrollCraftingMaterials(type, element)) {
        Refuse("Tinkerer.Scrolls.NotEnoughMaterials");
        return false;
    }
    auto& recipe = conf.scrolls.At(type);
    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::craft_scroll);
    Econ econ{TrackingSource::crafting_menu, "craft_scroll", Currency::Scrolls(type, element).Name, TargetCategory::scroll};
    if (!player.TryConsumeGold(recipe.CraftingCost, econ)) {
        Refuse("NotEnoughGold");
        return false;
    }
    for (auto& [material, count] : NeededFor(recipe)) player.ConsumeScroll(material, element, count, econ);
    player.GiveScroll(type, element, 1, econ);
    Pb::Messages::C2S_CraftScroll request;
    // The message numbers its scroll types one lower than the engine does: type 1 is sent as 0.
    request.Type = Pb::Messages::C2S_CraftScroll::ScrollType(int32_t(type) - 1);
    request.ElementIndex = Player::GetScrollElementIndex(element);
    SendChange(std::move(before), std::move(request));
    metagame.AchievementEngine->ProgressAllValid("ScrollCrafter", 1, TrackingSource::crafting_menu, "craft_scroll");
    return true;
}

}
