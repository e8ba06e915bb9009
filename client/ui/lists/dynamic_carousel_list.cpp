/*
 * Adds each item once per round and lines the rounds up by shifted priorities, so that Update can
 * move the view by one round to where the same items stand again.
 */
#include "client/ui/lists/dynamic_carousel_list.h"

namespace Qor::Client {

static constexpr int32_t rounds = 4;
static constexpr int64_t roundStep = 10'000'000;                            // priorities of the items lie closer together
static constexpr size_t fewestItems = 3;                                    // fewer stay as they are

void DynamicCarouselList::RawAddItem(IItemClass& itemClass, std::any item, int64_t sortPriority, Value sortKey) {
    for (int64_t round = 0; round < rounds; round++)
        DynamicScrollList::RawAddItem(itemClass, item, sortPriority + (round - 1) * roundStep, sortKey);
}

// The copies of item n are added as 4n to 4n + 3, and + 1 picks the one whose priority isn't
// shifted: index 2 becomes 9.
void DynamicCarouselList::ScrollToIndex(int32_t index, bool instant) { DynamicScrollList::ScrollToIndex(index * rounds + 1, instant); }

void DynamicCarouselList::Update() {
    DynamicScrollList::Update();
    auto& elements = GetElements();
    if (elements.size() < fewestItems * rounds || !elements.back()->isSet()) return;
    int axis = ScrollRect().MainAxis();
    auto [length, view, start] = Seen();
    auto middle = [axis](const Element& element) { return element.rect().Center()[axis]; };
    auto isSeen = [&](const Element& element) { return start <= middle(element) && middle(element) <= start + view; };
    // Later elements stand lower on a vertical list, so the length of a round is negative there
    // and the same signs fit both axes.
    float round = middle(*elements[elements.size() / rounds]) - middle(*elements[0]), jump = 0;
    if (isSeen(*elements.back())) jump = -round;
    else if (isSeen(*elements.front())) jump = round;
    if (jump == 0 || length <= view) return;
    Vec2 target;
    target[axis] = (start + jump) / (length - view);
    ScrollRect().ResetPositionInstant(target);
}

}
