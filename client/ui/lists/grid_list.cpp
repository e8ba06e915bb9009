/*
 * Fills a grid container with items of a common size, on top of the scrolling that UScrollList
 * provides. Awake sets up the container and records its padding; Add sizes an item before the base
 * class receives it. Update then shifts a short row to the middle and hides what exceeds the
 * configured rows, both from the current child count, so items may come and go between frames.
 */
#include "client/ui/lists/grid_list.h"

#include "core/log.h"

namespace Qor::Client {

using namespace Platform;

void GridList::Awake() {
    UScrollList::Awake();
    ResetPositionOnEnable = true;
    DefaultResetPosition = {0, 1};
    if (!Content) return;
    auto& grid = Content->GetOrAdd<Container>();
    grid.Kind = ContainerKind::Grid;
    grid.SetColumns(std::max(ColumnCount, 1));
    grid.SetSpacing(Spacing);
    padding = grid.Padding();
}

void GridList::OnEnable() {
    UScrollList::OnEnable();
    if (Content) Sort();
}

void GridList::Update() {
    UScrollList::Update();
    if (!Content) return;
    if (!FixedContentWidth) CenterFewItems(*Content->Get<Container>());
    if (RowCount > 0) HideItemsWithoutPlace();
}

void GridList::CenterFewItems(Container& grid) {
    auto columns = float(grid.Columns()), missing = std::max(columns - float(Content->ChildCount()), 0.0f);
    // Five columns, three items, room 540 and spacing 10: two steps of 110 are missing, so the
    // items move by 110. What the left padding gains the right one loses, which keeps the room
    // unchanged. The recorded padding is the base, or the shift would add up frame by frame.
    float room = Content->Size().X - padding.Left - padding.Right, aside = missing * (room + Spacing.X) / columns / 2;
    grid.SetPadding({padding.Left + aside, padding.Top, padding.Right - aside, padding.Bottom});
}

void GridList::HideItemsWithoutPlace() {
    size_t count = Content->ChildCount(), places = size_t(RowCount) * size_t(std::max(ColumnCount, 1));
    for (size_t i = 0; i < count; i++) Content->Child(i).SetShown(i < places);
    size_t over = count > places ? count - places : 0;
    // Warns when the number of surplus items changes, not in each frame; a return to zero is
    // recorded silently.
    if (std::exchange(left, over) == over || over == 0) return;
    ClientLog.Warning("Total grid + column count too low for added items in grid list! {0} items not aligned correctly!", int64_t(over));
}

void GridList::Add(Object& item) {
    auto place = item.Place();
    if (UseScaleResize && ItemSize.X > 0) {
        place.Scale *= ItemSize.X / std::max(SizeOf(item, 0).Natural, 1.0f);
        // Height is divided by the scale because it is scaled again when shown: 80 at scale 0.5 is
        // set as 160.
        if (!MaintainRatio) place.H = ItemSize.Y / place.Scale;
    }
    else if (ItemSize != Vec2()) place.W = ItemSize.X, place.H = ItemSize.Y;
    item.SetPlace(place);
    UScrollList::Add(item);
}

void GridList::ResetPosition(Vec2 target) {
    DefaultResetPosition = target;
    UScrollList::ResetPosition(target);
}

}
