#pragma once

#include "client/ui/lists/snap_list.h"

namespace Qor::Client {

// Takes the cards that are dropped on it, in a row. A touch gives the last one back.
class DragTarget : public Platform::Component, public Platform::IPointerClick, public WayCurves {
public:
    Ref<Object> PositionArea;                                               // where they stand; else on its own object
    bool CanAdd = true;
    float Spacing = 0;                                                      // of a row on its own object: so much more with each card
    Platform::Signal<Object&> OnAddItem;
    Platform::Signal<Object&, bool> OnAddItemResult;                        // false: it is refused
    // Who listens to one of these decides, and calls RemoveItem.
    Platform::Signal<Object&> OnRemoveItem;
    Platform::Signal<Ref<Object>, bool> OnRemoveItemResult;                 // none, false: it is empty

    void AddItem(Object& item);
    void RemoveItem(size_t index);                                          // std::out_of_range
    void RemoveItem(const Object& item);
    void RemoveLastItem() { RemoveItem(items.size() - 1); }
    void Clear();
    const std::vector<Ref<Object>>& GetItems() const { return items; }
    void OnPointerClick(PointerEvent&) override;
    void LateUpdate() override { Shape(Area(), items, 0); }
private:
    Object& Area() const { return PositionArea ? *PositionArea : Owner(); }
    void RefreshSpacing();
    std::vector<Ref<Object>> items;
};

// Hero cards that can be pulled out of their list: a copy follows the finger from the list's edge on, to a place that takes it.
class DragableList : public SnapList {
public:
    bool CanDrag = true;
    Ref<Object> DragPanel;                                                  // where the copy is seen; on while the list is pressed

    void Update() override;
    void OnDisable() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
private:
    void PullOut();
    void Drop(Ref<DragTarget> target);
    Ref<Object> candidate;                                                  // the last item that was touched
    Ref<Object> copy;
};

// A drag that begins on it goes to nobody.
class DragIgnore : public Platform::Component, public Platform::IDrag {
public:
    void OnDrag(PointerEvent&) override {}
};

}
