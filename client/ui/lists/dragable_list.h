#pragma once

#include "client/ui/lists/snap_list.h"

namespace Qor::Client {

// Takes the cards that are dropped on it, in a row. A touch gives the last one back.
class DragTarget : public Platform::Component, public Platform::IPointerClick {
public:
    Ref<Object> PositionArea;                                               // where they stand; else on its own object
    bool CanAdd = true;
    Platform::Signal<Object&> OnAddItem;
    Platform::Signal<Object&, bool> OnAddItemResult;                        // false: it is refused
    Platform::Signal<Object&> OnRemoveItem;                                 // who listens decides, and calls RemoveItem

    void AddItem(Object& item);
    void RemoveItem(Object& item);
    void Clear();
    const std::vector<Ref<Object>>& GetItems() const { return items; }
    void OnPointerClick(PointerEvent&) override;
private:
    std::vector<Ref<Object>> items;
};

// Hero cards that can be pulled out of their list: a copy follows the finger from the list's edge on, to a place that takes it.
class DragableList : public SnapList {
public:
    bool CanDrag = true;
    Ref<Object> DragPanel;                                                  // where the copy is seen

    void Start() override;
    void OnDisable() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
private:
    void PullOut();
    void Drop(Ref<DragTarget> target);
    Ref<Object> candidate;                                                  // the item below the finger
    Ref<Object> copy;
};

// A drag that begins on it goes to nobody.
class DragIgnore : public Platform::Component, public Platform::IDrag {
public:
    void OnDrag(PointerEvent&) override {}
};

}
