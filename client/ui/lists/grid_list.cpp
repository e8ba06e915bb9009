#include "client/ui/lists/grid_list.h"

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
}

void GridList::Add(Object& item) {
    auto place = item.Place();
    if (UseScaleResize) place.Scale *= ItemSize.X / std::max(SizeOf(item, 0).Natural, 1.0f);
    else if (ItemSize != Vec2()) place.W = ItemSize.X, place.H = ItemSize.Y;
    item.SetPlace(place);
    UScrollList::Add(item);
}

void GridList::ResetPosition(Vec2 target) {
    DefaultResetPosition = target;
    UScrollList::ResetPosition(target);
}

}
