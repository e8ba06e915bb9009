#pragma once

#include "client/ui/lists/dynamic_ui_list.h"
#include "client/ui/lists/wexl_scroll_rect.h"

namespace Qor::Client {

// Base of the long lists: most override Populate only. It stands on the object of its scroll view, whose content it fills.
class DynamicScrollList : public DynamicUiListBase2 {
public:
    float ScrollSpeed = 0.5f;                                               // of a glide: the part of the way in a second

    // Once the layout has placed it; until then, or until the list is hidden, the wish is kept, and an index goes before an item.
    // Instantly means that the view jumps, and only when the middle of the item is out of view.
    void ScrollToItem(std::any item, bool instant);
    virtual void ScrollToIndex(int32_t index, bool instant);                // in the order of adding

    void Awake() override;
    void Update() override;
    void OnDisable() override { wish.reset(); }
protected:
    // Along the axis on which the view scrolls.
    struct Stretch { float Length, View, Start; };                          // of the content, what is seen of it, and from where
    Stretch Seen() const;
    WexlScrollRect& ScrollRect() const { return *scrollRect; }
private:
    struct Wish {
        int32_t Index = -1;
        std::any Item;
        bool Instant = true;
        float From = 0, Progress = 0;
    };
    Wish& Ask(bool instant);
    const Element* Wished() const;
    void Scroll();
    void HoldAt(float position);
    Ref<WexlScrollRect> scrollRect;
    std::optional<Wish> wish;
};

}
