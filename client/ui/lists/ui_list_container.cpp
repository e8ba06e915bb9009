/*
 * Lays out elements by their sizes alone and calls their initializers only for those to be shown,
 * which with EnableLazyInit means those in the viewport. Adding, removing and clearing just mark
 * the layout as changed; LateUpdate acts on that mark or on a new position of the list.
 * ForceUpdate then places the elements if needed, hides those out of view and shows the others.
 */
#include "client/ui/lists/ui_list_container.h"

namespace Qor::Client {

using namespace Platform;

void UiListContainer::Add(Object& row) {
    auto show = [row = Ref<Object>(row)]() -> Object& {
        row->SetActive(true);
        return *row;
    };
    if (EnableLazyInit) row.SetActive(false);
    // The flag is copied now: a row added with EnableLazyInit on is switched off whenever it is
    // hidden and can return, any other is destroyed. Changing the flag later doesn't alter rows
    // already added.
    Add(row.Size(), show, [isKept = EnableLazyInit](Object& shown) { isKept ? shown.SetActive(false) : shown.Destroy(); });
    elements.back().Instance = row;                                         // so it can be removed before it was ever in view
}

void UiListContainer::Add(Vec2 size, Initializer initializer, Hider hider) {
    elements.push_back({{{}, size}, std::move(initializer), std::move(hider), {}, false});
    changed = true;
}

void UiListContainer::Remove(const Object& row) {
    // An element added by size has no instance before it is first shown, so it can't be found
    // until then.
    auto found = std::ranges::find_if(elements, [&](auto& element) { return element.Instance == &row; });
    if (found == elements.end()) return;
    found->Hide(*found->Instance);
    elements.erase(found);
    changed = true;
}

void UiListContainer::Clear() {
    // Hiding comes first, because the hiders go with the elements.
    for (auto& element : elements) HideElement(element);
    elements.clear();
    changed = true;
}

std::vector<Ref<Object>> UiListContainer::ActiveElements() const {
    std::vector<Ref<Object>> active;
    for (auto& element : elements)
        if (element.IsShown && element.Instance) active.push_back(element.Instance);
    return active;
}

void UiListContainer::LateUpdate() {
    Vec2 position = Owner().LocalPosition().XY();
    if (changed || position != lastPosition) ForceUpdate();
}

void UiListContainer::ForceUpdate() {
    if (!ViewPortRect) return;
    bool isMoved = std::exchange(changed, false);
    if (isMoved) Place();
    Rect viewport = Viewport();
    auto overlaps = [&](const Rect& own, int axis) { return own.Max()[axis] > viewport.Min[axis] && own.Min[axis] < viewport.Max()[axis]; };
    auto isSeen = [&](const Element& element) { return !EnableLazyInit || (overlaps(element.Position, 0) && overlaps(element.Position, 1)); };
    for (auto& element : elements)
        if (!isSeen(element)) HideElement(element);
    float aside = std::max((ViewPortRect->Size().X - bounds.X) / 2, 0.0f);  // a narrow list stands in the middle
    // After a new layout the rows already shown must move too; after mere scrolling only those
    // coming into view need work.
    for (auto& element : elements)
        if ((isMoved || !element.IsShown) && isSeen(element)) ShowElement(element, aside);
    // Read last, so that a shift caused by Place itself doesn't start another pass in the next
    // frame.
    lastPosition = Owner().LocalPosition().XY();
}

// Lines of rows, one after the other; then its own size.
void UiListContainer::Place() {
    bool isVertical = Direction == UiListContainerDirection::Vertical;
    Vec2 line, next;                                                        // upper left corners
    int32_t inLine = 0;
    bounds = {};
    for (auto& element : elements) {
        auto& position = element.Position;
        Vec2 size = position.Size, right{size.X + Margin, 0}, down{0, -size.Y - Margin};
        position.Min = next - Vec2(0, size.Y);
        bounds = {std::max(bounds.X, position.Max().X), std::max(bounds.Y, -position.Min.Y)};
        // With InnerDimension 3, a vertical list, rows of 100 by 50 and a margin of 10, the
        // corners lie at x 0, 110 and 220; the third row ends the line and the next begins at y
        // -60. The step to a new line uses the size of the last row in the old one.
        if (++inLine < InnerDimension) next += isVertical ? right : down;
        else {
            next = line += isVertical ? down : right;
            inLine = 0;
        }
    }
    Owner().SetPivot({0, 1});
    Vec2 own = Owner().Size();
    if (FitBounds || !isVertical) own.X = std::max(bounds.X, ViewPortRect->Size().X);
    if (FitBounds || isVertical) own.Y = bounds.Y;
    Owner().SetSize(own);
}

Rect UiListContainer::Viewport() const {
    Rect own = ViewPortRect->Rect();
    Vec2 from = Owner().ToLocal(ViewPortRect->ToWorld(own.Min)).XY(), to = Owner().ToLocal(ViewPortRect->ToWorld(own.Max())).XY();
    return {from, to - from};
}

void UiListContainer::HideElement(Element& element) {
    // Clearing the flag first means a hider runs once for each showing.
    if (std::exchange(element.IsShown, false) && element.Instance) element.Hide(*element.Instance);
}

void UiListContainer::ShowElement(Element& element, float aside) {
    if (!std::exchange(element.IsShown, true)) element.Instance = element.Show();
    if (!element.Instance) return;                                          // somebody else has destroyed it
    auto& row = *element.Instance;
    if (row.Parent() != &Owner()) row.SetParent(Owner());
    // Min is the lower left corner, but a local position refers to the pivot: a row of 100 by 50
    // with its pivot in the middle and Min at (0, -50) goes to (50, -25).
    row.SetLocalPosition(element.Position.Min + Vec2(aside, 0) + row.Pivot() * row.Size());
}

}
