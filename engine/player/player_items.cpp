/*
 * Keeps the battle items a player holds and the share of them put into slots, together with the
 * daily reward counters and the views of video adverts. Item counts are changed directly in
 * state.Items, while slots and advert placements are worked on in members of their own.
 * InitializeItems and InitializeVideoAds therefore fill those members from the state, and
 * SerializeEquippedItems and SerializeVideoAds must write them back before it is stored, or the
 * changes in between are lost. Taking an item away also lowers what its slot may hold.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/player/player.h"
#include "engine/player/records.h"

// Battle items and their slots, daily rewards, video adverts.
namespace Qor::Engine {

// --- items ---

// Items that only a later game knows wait for it.
std::vector<ItemDataId> Player::UniqueItems() const {
    std::vector<ItemDataId> items;
    for (auto& item : state.Items)
        if (ItemDataId id(item->ItemId.Get()); conf.items.Contains(id)) items.push_back(std::move(id));
    return items;
}

int32_t Player::GetItemCount(const ItemDataId& item) const {
    return ValueOf(FindRecord(state.Items, &Pb::Game::ItemState::ItemId, item), &Pb::Game::ItemState::Count);
}

// Takes the new total, not a difference. A record that is already there gets erased once the total
// falls to 0 or below, so a used up item drops out of UniqueItems.
void Player::SetItemCount(const ItemDataId& item, int32_t count) {
    auto held = FindRecord(state.Items, &Pb::Game::ItemState::ItemId, item);
    if (!held)
        AddRecord(state.Items, &Pb::Game::ItemState::ItemId, item).Count = count;
    else if (count > 0)
        held->Count = count;
    else
        EraseRecords(state.Items, &Pb::Game::ItemState::ItemId, item);
}

void Player::GiveItem(const ItemDataId& item, int32_t count, const Econ& econ) {
    SetItemCount(item, GetItemCount(item) + count);
    // The count is read again after the change, so the metrics get the new balance: with 2 held
    // and 3 given they see 3 and 5.
    Metrics().TrackEconSource(Currency::Potions(item), count, GetItemCount(item), econ);
}

// A slot never holds more than the player does; an item that is used up will be new when it comes back.
void Player::RemoveItem(const ItemDataId& item) {
    // The count before the removal decides how far to go. From 3, the record and the cap of the
    // slot become 2 and the method returns. From 1, the record is erased, and the code below also
    // empties the slot and forgets that the item was viewed.
    int32_t count = GetItemCount(item);
    if (count < 1) EngineLog.Error("removing nonexisting item {0}", item);
    if (count < 0) return;
    if (count > 0) {
        SetItemCount(item, count - 1);
        SetEquippedItemMaxCount(item, count - 1);
        if (count > 1) return;
    }
    SetEquippedItemMaxCount(item, 0);
    auto viewed = std::ranges::find(state.ViewedItems, item.StringValue());
    if (viewed != state.ViewedItems.end()) state.ViewedItems.erase(viewed);
}

// The slot has to go first. With 2 held and 2 in the slot, unequipping gives 1 and removing leaves
// 1 of each. The other way round, the removal would cap the slot at 1 and unequipping would then
// empty it.
void Player::RemoveEquippedItem(const ItemDataId& item) {
    UnequipItem(item);
    RemoveItem(item);
}

void Player::MarkItemsViewed(const std::vector<ItemDataId>& items) {
    for (auto& item : items) AddIdOnce(state.ViewedItems, item);
}
void Player::MarkInventoryViewed() {
    for (auto& item : state.Items) AddIdOnce(state.ViewedItems, ItemDataId(item->ItemId.Get()));        // also what waits
}
bool Player::IsItemViewed(const ItemDataId& item) const { return ContainsId(state.ViewedItems, item); }

// --- the slots of the party ---

std::optional<int32_t> Player::SlotOf(const ItemDataId& item) const {
    // An empty id can be searched for too: it finds the first free slot, which EquipItem relies
    // on.
    auto found = std::ranges::find(equippedItems, item);
    if (found == equippedItems.end()) return std::nullopt;
    return int32_t(found - equippedItems.begin());
}

// The two arrays run in parallel, so id and count are written together. A slot outside them makes
// at() throw.
void Player::SetSlot(int32_t slot, const ItemDataId& item, int32_t count) {
    equippedItems.at(slot) = item;
    equippedItemCounts.at(slot) = count;
}

void Player::EquipItem(const ItemDataId& item, int32_t slot, int32_t amount) {
    // The same item adds up, another one is replaced: 3 put onto 2 of the same gives 5, onto
    // something else 3.
    SetSlot(slot, item, equippedItems.at(slot) == item ? equippedItemCounts.at(slot) + amount : amount);
}

void Player::EquipItem(const ItemDataId& item, int32_t amount) {
    // A slot that already has the item is preferred, so one item does not spread over two slots.
    // With neither such a slot nor a free one, nothing is equipped.
    auto slot = SlotOf(item);
    if (!slot) slot = SlotOf(ItemDataId());
    if (slot) EquipItem(item, *slot, amount);
}

// For an item that is not equipped this asks for a cap of -1, which ends without effect as no slot
// is found.
void Player::UnequipItem(const ItemDataId& item) { SetEquippedItemMaxCount(item, GetEquippedItemCount(item) - 1); }
void Player::UnequipItemAll(const ItemDataId& item) { SetEquippedItemMaxCount(item, 0); }

void Player::SetEquippedItemMaxCount(const ItemDataId& item, int32_t count) {
    auto slot = SlotOf(item);
    if (!slot) return;
    // The cap can lower a slot but never fill it up: with 2 in the slot, a cap of 5 leaves 2, a
    // cap of 1 gives 1 and a cap of 0 frees the slot.
    count = std::min(count, equippedItemCounts.at(*slot));
    if (count < 1)
        SetSlot(*slot, ItemDataId(), 0);
    else
        equippedItemCounts.at(*slot) = count;
}

int32_t Player::GetEquippedItemCount(const ItemDataId& item) const {
    auto slot = SlotOf(item);
    return slot ? equippedItemCounts.at(*slot) : 0;
}

void Player::InitializeItems() {
    // Clearing comes first because EquipItem adds to a slot with the same item; a second call
    // would otherwise double the counts.
    equippedItems.fill(ItemDataId());
    equippedItemCounts.fill(0);
    // The position in the saved list is the slot number. Records beyond the last slot are not
    // read.
    for (size_t slot = 0; slot < std::min(state.EquippedItems.size(), equippedItems.size()); slot++)
        if (ItemDataId item(state.EquippedItems[slot]->DataId.Get()); conf.items.Contains(item))
            EquipItem(item, int32_t(slot), state.EquippedItems[slot]->Count);
}

// Items are counted in the record itself; only the slots are kept beside it. What a later game has put into one stays there in the
// record until something else takes its place: the server, which repeats what the player does, still has it there.
void Player::SerializeEquippedItems() {
    auto former = std::exchange(state.EquippedItems, {});
    // Each slot writes one record, even when it is empty, so that positions still match slot
    // numbers at the next load.
    for (size_t slot = 0; slot < equippedItems.size(); slot++) {
        ItemDataId before(slot < former.size() ? former[slot]->DataId.Get() : "");
        bool waits = equippedItems[slot].IsEmpty() && !before.IsEmpty() && !conf.items.Contains(before);
        if (waits) state.EquippedItems.push_back(former[slot]);
        else AddRecord(state.EquippedItems, &Pb::Game::EquippedItemState::DataId, equippedItems[slot]).Count = equippedItemCounts[slot];
    }
}

// --- daily rewards: the rules that give them make the record ---

DailyRewardMonthDataId Player::DailyRewardMonthId() const {
    return DailyRewardMonthDataId(state.DailyReward ? state.DailyReward->MonthId.Get() : "");
}
int32_t Player::DailyRewardLastClaimedOnDay() const { return ValueOf(state.DailyReward, &Pb::Game::DailyRewardState::LastClaimedOnDay); }
int32_t Player::DailyRewardDaysClaimed() const { return ValueOf(state.DailyReward, &Pb::Game::DailyRewardState::DaysClaimed); }
int32_t Player::DailyRewardDaysPurchasedWithGems() const {
    return ValueOf(state.DailyReward, &Pb::Game::DailyRewardState::DaysPurchasedWithGems);
}

void Player::SetDailyRewardLastClaimedDay(int32_t day) { DailyReward().LastClaimedOnDay = day; }
void Player::IncrementDailyRewardDaysClaimed() { DailyReward().DaysClaimed++; }
// A day bought with gems is a claimed day as well: 3 claimed and 1 purchased become 4 and 2.
void Player::IncrementDailyRewardDaysPurchasedWithGems() {
    DailyReward().DaysClaimed++;
    DailyReward().DaysPurchasedWithGems++;
}
// Without a record there is nothing to reset, so the resets pass quietly where the setters above
// throw.
void Player::ResetDailyRewardDaysClaimed() {
    if (state.DailyReward) state.DailyReward->DaysClaimed = 0;
}
void Player::ResetDailyRewardDaysPurchasedWithGems() {
    if (state.DailyReward) state.DailyReward->DaysPurchasedWithGems = 0;
}

Pb::Game::DailyRewardState& Player::DailyReward() {
    if (!state.DailyReward) throw std::logic_error("There is no daily reward yet");
    return *state.DailyReward;
}

// --- video adverts ---

void Player::InitializeVideoAds() {
    videoAdPlacements.Clear();
    for (auto& entry : state.VideoAdPlacements)
        if (entry->Value) videoAdPlacements.Set(entry->Key, entry->Value); // the later one of a repeated key
}

void Player::SerializeVideoAds() {
    state.VideoAdPlacements.clear();
    // The record is keyed by the id inside the placement, not by the key of the map.
    for (auto& [key, placement] : videoAdPlacements)
        AddRecord(state.VideoAdPlacements, &Pb::Game::VideoAdMapEntry::Key, placement->Id.Get()).Value = placement;
}

Pb::Game::VideoAdPlacement& Player::VideoAdPlacement(const std::string& id) {
    // The lookup inserts an empty pointer for a new id, which is filled at once; the other methods
    // follow these pointers without checking them.
    auto& placement = videoAdPlacements[id];
    if (!placement) {
        placement = std::make_shared<Pb::Game::VideoAdPlacement>();
        placement->Id = id;
        placement->LastViewed = placement->LastReset = CreateTimestamp(0);
    }
    return *placement;
}

void Player::VideoAdPlacementViewed(const std::string& placement, int64_t time) {
    auto& viewed = VideoAdPlacement(placement);
    viewed.Views++;
    viewed.LastViewed = CreateTimestamp(time);
}

// Starts a new count but keeps LastViewed, so the time of the last advert survives the reset.
void Player::VideoAdResetViews(const std::string& placement, int64_t time) {
    auto& reset = VideoAdPlacement(placement);
    reset.Views = 0;
    reset.LastReset = CreateTimestamp(time);
}

int32_t Player::VideoAdViews(const std::string& placement) const {
    // Looks with Find instead of VideoAdPlacement, so that asking about an unknown placement does
    // not create one.
    auto* known = videoAdPlacements.Find(placement);
    return known ? (*known)->Views : 0;
}
int64_t Player::VideoAdLastViewed(const std::string& placement) const {
    auto* known = videoAdPlacements.Find(placement);
    return known ? TimeOf((*known)->LastViewed) : 0;
}
int64_t Player::VideoAdLastResetted(const std::string& placement) const {
    auto* known = videoAdPlacements.Find(placement);
    return known ? TimeOf((*known)->LastReset) : 0;
}

void Player::VideoAdResetAllPlacements() { videoAdPlacements.Clear(); }

void Player::VideoAdSkipTime(int32_t seconds) {
    // Moves the stored times back, as if that many seconds had gone by. Times are in milliseconds:
    // 90000 less 60 seconds is 30000, and less 120 seconds it stops at 0. The product is made in
    // 64 bits because 3000000 seconds would already overflow 32.
    auto earlier = [&](auto& time) { return CreateTimestamp(std::max<int64_t>(TimeOf(time) - seconds * int64_t(1000), 0)); };
    for (auto& [key, placement] : videoAdPlacements) {
        placement->LastViewed = earlier(placement->LastViewed);
        placement->LastReset = earlier(placement->LastReset);
    }
}

}
