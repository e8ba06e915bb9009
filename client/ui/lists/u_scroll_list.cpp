/*
 * Keeps rows under the content, finds the scroll position that brings one into view and switches
 * off the parts of rows out of view. GetItems lists direct children of the content, so an index
 * counts a group's header and its containers as items, but not the rows inside them. Culling
 * follows the base class's Update and ResetPosition, because it compares places as they stand
 * then; Update leaves it out while the list is hidden.
 */
#include "client/ui/lists/u_scroll_list.h"

#include "client/shell/client_signals.h"
#include "client/shell/scene_tools.h"
#include "platform/ui/screen.h"
#include "platform/ui/text.h"

#include <cmath>

namespace Qor::Client {

using namespace Platform;

void UScrollList::Awake() { visibilityGroup = Get<VisibilityGroup>(); }

void UScrollList::OnDisable() {
    pointerDown = false;                                                    // nobody tells a list that is off
    WexlScrollRect::OnDisable();
}

void UScrollList::OnPointerDown(PointerEvent&) {
    World().The<ClientSignals>().ProcessTouch();
    pointerDown = true;
}

void UScrollList::Update() {
    WexlScrollRect::Update();
    if (!Hidden) Cull();
}

void UScrollList::ResetPosition(Vec2 target) {
    WexlScrollRect::ResetPosition(target);
    Cull();
}

// --- rows and groups --------------------------------------------------------------------------------------------------------

void UScrollList::Adopt(Object& parent, Object& item) {
    item.SetParent(parent);
    item.SetLocalScale({1, 1, 1});
    item.SetDepth(0);
}

void UScrollList::Add(Object& item) { Adopt(*Content, item); }

void UScrollList::Replace(Object& old, Object& item) {
    Add(item);
    // The old row is still there at this point, since its index can't be asked for once it is
    // removed.
    item.SetSiblingIndex(old.SiblingIndex());
    Remove(old, true);
}

Object& UScrollList::MakeContainer(Object& groupObject) { return World().The<Templates>().Copy(groupObject, *Content); }

void UScrollList::AddGroupIfNew(const std::string& groupName, const std::string& headerTitle, Object& groupObject, Object& groupHeader,
                                int groupObjectIndex) {
    auto slot = size_t(groupObjectIndex);
    // A known group keeps its header and title, whatever is passed now; only a container still
    // lacking in this slot is made.
    if (auto* containers = groups.Find(groupName)) {
        if (!containers->at(slot)) containers->at(slot) = MakeContainer(groupObject);
        return;
    }
    auto& header = World().The<Templates>().Copy(groupHeader, *Content);
    if (auto title = header.InChildren<Text>(true)) title->SetText(headerTitle);
    headers.Set(groupName, header);
    // The new entry starts with two empty references; the other slot stays empty until a call asks
    // for it, so loops over the containers must check each.
    groups[groupName].at(slot) = MakeContainer(groupObject);
}

void UScrollList::AddWithGroupAndHeader(Object& item, const std::string& groupName, const std::string& headerTitle, Object& groupObject,
                                        Object& groupHeader, int groupObjectIndex) {
    AddGroupIfNew(groupName, headerTitle, groupObject, groupHeader, groupObjectIndex);
    Adopt(*groups.At(groupName).at(size_t(groupObjectIndex)), item);
}

void UScrollList::EnableGroup(const std::string& groupName) {
    auto* containers = groups.Find(groupName);
    if (!containers) return;
    for (auto& container : *containers)
        if (container) container->SetActive(container->ChildCount() > 0);
    if (auto header = headers.At(groupName)) header->SetActive(true);
}

void UScrollList::DisableGroup(const std::string& groupName) {
    auto* containers = groups.Find(groupName);
    if (!containers) return;
    for (auto& container : *containers)
        if (container) container->SetActive(false);
    if (auto header = headers.At(groupName)) header->SetActive(false);
}

void UScrollList::HideShowEmptyGroup(const std::string& name) {
    auto* containers = groups.Find(name);
    if (!containers) return;
    bool empty = std::ranges::none_of(*containers, [](auto& container) { return container && container->ChildCount() > 0; });
    empty ? DisableGroup(name) : EnableGroup(name);
}

void UScrollList::Remove(Ref<Object> item, bool destroyOrDespawn) {
    // A row inside a group has its container as parent, so it is left alone here.
    if (!item || item->Parent() != Content.Get()) return;
    if (!destroyOrDespawn) return item->SetParent(World().Workshop);        // until somebody puts it elsewhere
    if (auto* pooled = item->TryGet<PooledInstance>()) pooled->Despawn();
    else item->Destroy();
}

void UScrollList::Clear() {
    DespawnChildren(*Content);
    // The containers and headers stood under the content; with their names forgotten, the next
    // AddGroupIfNew makes new ones.
    groups.Clear();
    headers.Clear();
}

void UScrollList::Sort() {
    SortInternal();
    Cull();
}

// --- centring ---------------------------------------------------------------------------------------------------------------

void UScrollList::CenterToGroup(const std::string& groupname) {
    auto* header = headers.Find(groupname);
    // The sibling index serves as item index because both count the content's direct children.
    if (header && *header) CenterToItemInstant(int32_t((*header)->SiblingIndex()));
}

void UScrollList::CenterToItemInstant(int32_t itemIndex) {
    float position = GetItemPosition(itemIndex);
    ResetPosition({Horizontal ? position : 0, Vertical ? position : 0});
}

void UScrollList::ShowWholeItem(int32_t itemIndex) {
    auto rows = GetItems();
    if (itemIndex < 0 || itemIndex >= int32_t(rows.size())) return;
    auto& row = *rows[size_t(itemIndex)];
    int axis = MainAxis();
    // The far edge of the row counts: in a view of 400, a row of 100 lying 160 off the middle
    // reaches 210, beyond 200, so the list glides. At 140 it reaches 190 and nothing moves.
    if (std::abs(OffsetOf(row)) + GetTrueSize(row)[axis] / 2 > GetTrueSize(Owner())[axis] / 2) CenterToItem(itemIndex);
}

void UScrollList::CenterTo(const Object& part) {
    int axis = MainAxis();
    float hidden = Content->SizeDelta()[axis] - Owner().Size()[axis];
    if (hidden > 0) CenterToPosition(NormalizedPosition() + OffsetOf(part) / hidden);
}

float UScrollList::GetItemPosition(int32_t itemIndex) const {
    auto items = GetItems();
    int axis = MainAxis();
    float view = Owner().Size()[axis], hidden = Content->SizeDelta()[axis] - view;
    // The top is 1, but the left end is 0.
    auto normalized = [axis](float passed) { return axis ? 1 - passed : passed; };
    if (items.empty() || hidden <= 0) return normalized(0);                 // all of it is in view
    auto index = size_t(std::clamp(itemIndex, 0, int32_t(items.size()) - 1));
    float offset = 0, gap = 0;
    if (auto* layout = ContentLayout(axis ? ContainerKind::Column : ContainerKind::Row)) {
        offset = axis ? layout->Padding().Top : layout->Padding().Left;
        gap = layout->Spacing()[axis];
    }
    // Rows switched off add neither their size nor a gap.
    for (size_t i = 0; i < index; i++)
        if (items[i]->ActiveSelf()) offset += items[i]->SizeDelta()[axis] + gap;
    // Take a column with 1000 units of content, a view of 400, rows of 100, a gap of 10 and 20
    // above. Row 5 begins at 20 + 5 * 110 = 570, so the view must start at 570 + 50 - 200 = 420.
    // 420 / 600 = 0.7 is passed, and the result is 0.3. The clamp keeps rows near an end from
    // pulling the view past it.
    float start = offset + items[index]->SizeDelta()[axis] / 2 - view / 2;
    return normalized(std::clamp(start / hidden, 0.0f, 1.0f));
}

// --- rows out of view -------------------------------------------------------------------------------------------------------

void UScrollList::Cull() {
    if (CullItems && (!visibilityGroup || visibilityGroup->Alpha != 0)) CullRows();
}

float UScrollList::OffsetOf(const Object& part) const {
    int axis = MainAxis();
    // The division brings the distance to the units of GetTrueSize, with which callers compare it.
    return (part.Position().XY()[axis] - Owner().Position().XY()[axis]) / World().The<Screen>().Scale();
}

void UScrollList::CullRows() {
    int axis = MainAxis();
    float reach = GetTrueSize(Owner())[axis] / 2;
    for (auto& row : GetItems()) {
        // A row has left the view at half its size beyond the edge; waiting for its full size
        // leaves a margin. With a view of 400 and rows of 100, that is 300 instead of 250.
        bool outOfView = std::abs(OffsetOf(*row)) > reach + GetTrueSize(*row)[axis];
        // A row gets the component when it first leaves the view; from then on it must hear both
        // answers, or it would not come back.
        if (outOfView || row->TryGet<CulledRow>()) row->GetOrAdd<CulledRow>().Cull(outOfView);
    }
}

void UScrollList::HideItems() {
    HoldSize(*Content, true);                                               // so the list keeps its position
    for (auto& row : GetItems()) row->SetActive(false);
    Hidden = true;
}

void UScrollList::ShowItems() {
    for (auto& row : GetItems()) row->SetActive(true);
    // Released only after the rows are on again, so the content isn't measured without them.
    HoldSize(*Content, false);
    CullRows();
    Hidden = false;
}

void CulledRow::Cull(bool outOfView) {
    if (culled == outOfView) return;
    culled = outOfView;
    // The size is held before the parts go off and released after they are back, so the rows below
    // don't move.
    if (culled) HoldSize(Owner(), true);
    for (auto& part : culled ? Owner().Children() : std::exchange(hidden, {})) {
        // Going out of view, this passes over parts that are already off, so they are not
        // remembered and stay off later. Coming back, it passes over parts destroyed or switched
        // on meanwhile.
        if (!part || part->ActiveSelf() != culled) continue;
        if (culled) hidden.push_back(part);
        part->SetActive(!culled);
    }
    if (!culled) HoldSize(Owner(), false);
}

}
