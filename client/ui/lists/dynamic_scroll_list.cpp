/*
 * Keeps a wish to scroll to an item or index and carries it out from Update as soon as the element
 * can be found among the placed ones. An instant wish is done in one step, a glide advances a
 * little with each update. Both end in HoldAt, which speaks to the scroll view in normalized
 * positions, while elements are measured in the content's units.
 */
#include "client/ui/lists/dynamic_scroll_list.h"

#include "platform/scene/world.h"

#include <cmath>

namespace Qor::Client {

void DynamicScrollList::Awake() {
    scrollRect = Get<WexlScrollRect>();
    if (!ViewportRect) ViewportRect = Owner();
    if (!Content && scrollRect && scrollRect->Content) Content = scrollRect->Content->Get<DynamicLayoutGroup>();
}

void DynamicScrollList::Update() {
    DynamicUiListBase2::Update();
    if (wish && scrollRect) Scroll();
}

void DynamicScrollList::ScrollToItem(std::any item, bool instant) { Ask(instant).Item = std::move(item); }
void DynamicScrollList::ScrollToIndex(int32_t index, bool instant) { Ask(instant).Index = index; }

DynamicScrollList::Wish& DynamicScrollList::Ask(bool instant) {
    if (!wish) wish = Wish{};
    wish->Instant = instant;
    wish->From = scrollRect ? std::clamp(scrollRect->NormalizedPosition(), 0.0f, 1.0f) : 0;        // a finger may have pulled it further
    wish->Progress = 0;
    return *wish;
}

const DynamicUiListBase2::Element* DynamicScrollList::Wished() const {
    if (auto* element = wish->Index >= 0 ? TryGetIndexElement(wish->Index) : nullptr) return element;
    // The types are compared first, so IsSame gets only items of the same type.
    for (auto& element : GetElements())
        if (element->isSet() && element->source.type() == wish->Item.type() && element->itemClass->IsSame(element->source, wish->Item))
            return element.get();
    return nullptr;
}

DynamicScrollList::Stretch DynamicScrollList::Seen() const {
    int axis = scrollRect->MainAxis();
    float length = RectContent().Size()[axis], view = ViewportRect->Size()[axis];
    // The position runs over the hidden part only: with a length of 1000, a view of 400 and
    // position 0.5, the view starts at 300.
    return {length, view, (length - view) * scrollRect->NormalizedPosition()};
}

void DynamicScrollList::Scroll() {
    auto* element = Wished();
    // Not placed yet: the wish stays and is tried again with the next update.
    if (!element) return;
    if (scrollRect->IsDragged()) return wish.reset();                       // a finger knows better
    int axis = scrollRect->MainAxis();
    auto [length, view, start] = Seen();
    float middle = element->rect().Min[axis] + element->rect().Size[axis] / 2;
    if (wish->Instant && start <= middle && middle <= start + view) return wish.reset();

    float hidden = length - view;
    // Puts the middle of the item in the middle of the view, as far as the ends allow: with a
    // length of 1000 and a view of 400, a middle at 700 gives 500 / 600. If next to nothing is
    // hidden, the division would be meaningless.
    float target = hidden > 0.01f ? std::clamp(middle - view / 2, 0.0f, hidden) / hidden : 0.5f;
    if (wish->Instant) {
        HoldAt(target);
        return wish.reset();
    }
    wish->Progress = std::min(wish->Progress + ScrollSpeed * Time().Delta, 1.0f);
    HoldAt(std::lerp(wish->From, target, wish->Progress));                  // the target moves while the layout settles
    if (wish->Progress == 1) wish.reset();
}

void DynamicScrollList::HoldAt(float position) {
    Vec2 target{0.5f, 0.5f};
    target[scrollRect->MainAxis()] = position;
    scrollRect->ResetPosition(target);
}

}
