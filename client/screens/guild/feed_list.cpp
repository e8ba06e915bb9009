/*
 * Keeps feed rows sorted by priority, then time, and holds the scroll position once the player has
 * dragged, until the list is enabled again.
 */
#include "client/screens/guild/feed_list.h"

#include "core/log.h"

namespace Qor::Client {

std::vector<Ref<FeedElement>> FeedList::GetFeedItems() const {
    std::vector<Ref<FeedElement>> rows;
    for (auto& child : Content->Children()) {
        // A child without a FeedElement gives a null entry, which callers must expect.
        rows.push_back(child->Get<FeedElement>());
        if (!rows.back()) ClientLog.Warning("Feed List has a child that is not a FeedElement! Child: {0}", child->Name);
    }
    return rows;
}

void FeedList::ResetPosition(Vec2 target) {
    if (!DraggedAfterLastView) UScrollList::ResetPosition(target);
}

void FeedList::SortInternal() {
    auto rows = GetFeedItems();
    std::erase(rows, nullptr);                                              // strangers stay in front
    std::ranges::stable_sort(rows, {}, [](auto& row) { return std::pair(row->Priority, row->TimeStamp); });
    const FeedElement* last = nullptr;
    for (auto& row : rows) {
        // Of consecutive chat messages from one player, the first alone keeps its header; any
        // other row between them brings it back.
        bool goesOn = last && last->Id == row->Id && last->PlayerId == row->PlayerId;
        if (auto header = row->Id == "ChatMessage" ? row->Owner().Search("Header") : Ref<Object>()) header->SetActive(!goesOn);
        // Moving each row to the end in sorted order leaves them all in that order.
        row->Owner().SetSiblingIndex(Content->ChildCount() - 1);
        last = row.Get();
    }
}

void FeedList::OnEnable() {
    DraggedAfterLastView = false;
    UScrollList::OnEnable();
}

void FeedList::OnBeginDrag(PointerEvent& event) {
    DraggedAfterLastView = true;
    UScrollList::OnBeginDrag(event);
}

}
